using System.Numerics;

namespace Zorth;

/// <summary>Where a ship is and how it moves at one moment. Angles in radians; heading 0 looks along +z, π/2 along +x.</summary>
public struct PhysicsState
{
    public Vector3 Position;
    public float Orientation;
    public Vector3 Velocity;
    public float AngularVelocity;
    public float TurretOrientation;
    public float TurretAngularVelocity;
    public float TurretPitch;
    public float TurretPitchVelocity;
    public SyncedTime Time;

    /// <summary>The way along a wall that a ship still has to slide after a collision; the next step moves it so far and clears this.</summary>
    public Vector3? Contact;

    public readonly Quaternion Rotation => Quaternion.CreateFromAxisAngle(Vector3.UnitY, Orientation);

    /// <summary>The unit vector that the bow points along.</summary>
    public readonly Vector3 MovementVector
    {
        get
        {
            var (sin, cos) = MathF.SinCos(Orientation);
            return new Vector3(sin, 0, cos);
        }
    }

    /// <summary>The state after so many seconds, if speed and turning rate stay as they are.</summary>
    public readonly PhysicsState After(float seconds)
    {
        var way = Velocity * seconds;
        if (MathF.Abs(AngularVelocity * seconds) > 0.001f)
        {
            // The velocity turns with the bow, so the way is a part of a circle.
            var (sin, cos) = MathF.SinCos(AngularVelocity * seconds);
            var (along, aside) = (sin / AngularVelocity, (1 - cos) / AngularVelocity);
            way = new Vector3(Velocity.X * along + Velocity.Z * aside, 0, Velocity.Z * along - Velocity.X * aside);
        }
        return this with { Position = Position + way, Orientation = Maths.WrapAngle(Orientation + AngularVelocity * seconds), Time = Time + seconds };
    }
}
