using System.Numerics;
using Zorth.Engine;

namespace Zorth.Client.Battle.Sim;

/// <summary>Turns a weapon to where its ship aims. It also has the point where the weapon's shots start.</summary>
public sealed class Turret : Behaviour
{
    private const float ToDegrees = 57.29578f;

    /// <summary>The greatest pitch of a barrel up or down, in degrees.</summary>
    private const float MaxPitch = 87;
    private const float KickLength = 0.12f;
    private const float KicksASecond = 3.5f;

    [Bound] public SceneObject? Barrel;
    [Bound] public SceneObject ShootingPos = null!;
    private Boat? m_boat;
    private Vector3 m_rest;

    /// <summary>The recoil of the last shot: 1 at the shot, 0 when it is over.</summary>
    private float m_kick;

    public SceneObject Base => Object;

    private Transform RecoilingPart => (Barrel ?? Object).Transform;

    /// <summary>Moves the barrel back for a moment, as the recoil of a shot.</summary>
    public void Kick() => m_kick = 1;

    protected override void OnStart()
    {
        m_rest = RecoilingPart.LocalPosition;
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
        RecoilingPart.LocalPosition = m_rest - Vector3.Transform(Vector3.UnitZ, RecoilingPart.LocalRotation) * (KickLength * m_kick * m_kick);
    }

    /// <summary>Turns base and barrel to angles in world space, in radians.</summary>
    public void Point(float orientation, float pitch)
    {
        Transform.LocalAngles = Transform.LocalAngles with { Y = orientation * ToDegrees - WorldAngles(Transform.Parent).Y };
        if (Barrel is { } barrel)
            barrel.Transform.LocalAngles = barrel.Transform.LocalAngles with { X = Pitch(-pitch * ToDegrees - WorldAngles(barrel.Transform.Parent).X) };
    }

    private static Vector3 WorldAngles(Transform? transform) => transform?.WorldAngles ?? Vector3.Zero;

    /// <summary>Limits a barrel's pitch. The result is from 0 to 360 degrees, where angles above 270 point up.</summary>
    internal static float Pitch(float degrees)
    {
        var pitch = Math.Clamp(degrees - MathF.Floor(degrees / 360) * 360, 0, 360);
        return pitch switch
        {
            > MaxPitch and < 180 => MaxPitch,
            >= 180 and < 360 - MaxPitch => 360 - MaxPitch,
            _ => pitch,
        };
    }
}
