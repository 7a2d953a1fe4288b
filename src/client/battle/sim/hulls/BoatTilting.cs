using System.Numerics;
using Zorth.Engine;

namespace Zorth.Client.Battle.Sim;

/// <summary>Tilts a ship's hull in turns and by the recoil of shots, and rocks it a little. This changes only what is drawn.</summary>
public sealed class BoatTilting : Behaviour
{
    private const float ToDegrees = 57.29578f;

    [Bound] private float m_impulseTiltLimit = 45;
    [Bound] private float m_forwardSpring = 75;
    [Bound] private float m_forwardDampening = 15;
    [Bound] private float m_sideSpring = 25;
    [Bound] private float m_sideDampening = 10;
    [Bound] private float m_maxAngle = 15;
    [Bound] private float m_maxRockingAngle = 5;

    private Boat? m_boat;
    private float m_currentAngle, m_forwardAngularVelocity, m_sideAngularVelocity, m_forwardTilt, m_sideTilt;

    /// <summary>Tilts the hull forwards or backwards. This replaces the effect of an earlier impulse.</summary>
    /// <param name="impulse">Degrees a second.</param>
    public void AddForwardImpulse(float impulse) => m_forwardAngularVelocity = impulse;

    public void AddSidewaysImpulse(float impulse) => m_sideAngularVelocity = impulse;

    protected override void OnCreate()
    {
        if (PlayedMap.MapData == null || PlayedMap.IsHub)
            Destroy();
    }

    protected override void OnStart() => m_boat = GetInParents<Boat>();

    protected override void OnFixedUpdate()
    {
        if (m_boat == null)
            return;
        var step = GameTime.FixedDelta;
        var mass = MathF.Max(m_boat.ShipRow.Mass, 0.1f);
        m_sideTilt = Math.Clamp(m_sideTilt + m_sideAngularVelocity * step, -m_impulseTiltLimit, m_impulseTiltLimit);
        m_forwardTilt = Math.Clamp(m_forwardTilt + m_forwardAngularVelocity * step, -m_impulseTiltLimit, m_impulseTiltLimit);
        m_sideAngularVelocity -= (m_sideTilt * m_sideSpring + m_sideAngularVelocity * m_sideDampening) / mass * step;
        m_forwardAngularVelocity -= (m_forwardTilt * m_forwardSpring + m_forwardAngularVelocity * m_forwardDampening) / mass * step;
    }

    protected override void OnLateUpdate()
    {
        if (m_boat?.MeshRoot is not { } hull || GameTime.Delta <= 0)
            return;
        var state = m_boat.Predicted;
        m_currentAngle = m_currentAngle * MathF.Pow(0.35f, GameTime.Delta)
            + state.AngularVelocity * ToDegrees * state.Velocity.Length() * GameTime.Delta * 0.25f;
        var lean = Math.Clamp(m_currentAngle + m_maxRockingAngle * MathF.Sin(GameTime.SinceSceneLoad * 0.5f), -m_maxAngle, m_maxAngle);
        // Added to the rotation by the waves, which was set earlier in this frame.
        hull.Transform.LocalRotation *= Angles.ToQuaternion(new Vector3(m_forwardTilt, 0, lean + m_sideTilt));
    }
}
