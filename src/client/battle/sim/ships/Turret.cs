using System.Numerics;
using Zorth.Engine;

namespace Zorth.Client.Battle.Sim;

/// <summary>Turns a weapon where its ship aims, and tells where its shots start.</summary>
public sealed class Turret : Behaviour
{
    private const float ToDegrees = 57.29578f;

    /// <summary>Degrees that a barrel may leave the level.</summary>
    private const float Steepest = 87;
    private const float KickLength = 0.12f;
    private const float KicksASecond = 3.5f;

    [Bound] public SceneObject? Barrel;
    [Bound] public SceneObject ShootingPos = null!;
    private Boat? m_boat;
    private Vector3 m_rest;

    /// <summary>How far a shot has thrown it back: 1 at the shot, 0 at rest.</summary>
    private float m_kick;

    public SceneObject Base => Object;

    private Transform Kicked => (Barrel ?? Object).Transform;

    /// <summary>A shot throws the gun back for a moment.</summary>
    public void Kick() => m_kick = 1;

    protected override void OnStart()
    {
        m_rest = Kicked.LocalPosition;
        m_boat = GetInParents<Boat>();
        if (m_boat == null)
            Enabled = false;
    }

    protected override void OnLateUpdate()
    {
        if (!m_boat.IsAlive() || PlayedMap.IsHub)
            return;
        var state = m_boat!.Predicted;
        Point(state.TurretOrientation, state.TurretPitch);
        if (m_kick <= 0)
            return;
        m_kick = MathF.Max(m_kick - GameTime.Delta * KicksASecond, 0);
        Kicked.LocalPosition = m_rest - Vector3.Transform(Vector3.UnitZ, Kicked.LocalRotation) * (KickLength * m_kick * m_kick);
    }

    /// <summary>Turns base and barrel to these angles in the world, in radians.</summary>
    public void Point(float orientation, float pitch)
    {
        Transform.LocalAngles = Transform.LocalAngles with { Y = orientation * ToDegrees - WorldAngles(Transform.Parent).Y };
        if (Barrel is { } barrel)
            barrel.Transform.LocalAngles = barrel.Transform.LocalAngles with { X = Pitch(-pitch * ToDegrees - WorldAngles(barrel.Transform.Parent).X) };
    }

    private static Vector3 WorldAngles(Transform? transform) => transform?.WorldAngles ?? Vector3.Zero;

    /// <summary>Degrees from 0 to 360; up is past 270.</summary>
    internal static float Pitch(float degrees)
    {
        var pitch = Math.Clamp(degrees - MathF.Floor(degrees / 360) * 360, 0, 360);
        return pitch switch
        {
            > Steepest and < 180 => Steepest,
            >= 180 and < 360 - Steepest => 360 - Steepest,
            _ => pitch,
        };
    }
}
