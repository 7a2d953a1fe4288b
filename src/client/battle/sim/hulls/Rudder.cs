/*
 * Turns each rudder a little per frame towards an angle derived from the ship's steering. The
 * player's own ship uses its throttle and turning input; other ships use the motion in their
 * canonical state. Without a ship among its parents the component switches itself off, and with no
 * map or in the hub it destroys itself.
 */
using System.Numerics;
using Zorth.Engine;

namespace Zorth.Client.Battle.Sim;

/// <summary>Turns the rudders of a ship's model by how the ship steers.</summary>
[UpdateOrder(UpdateOrders.Followers)]
public sealed class Rudder : Behaviour
{
    private const float ReverseVelocityThreshold = 0.05f;

    [Bound] private List<SceneObject> m_rudders = [];

    // Radians, and radians a second.
    [Bound] private float m_maxAngle = MathF.PI / 6;
    [Bound] private float m_turnSpeed = MathF.PI / 3;
    private Boat? m_boat;

    protected override void OnCreate()
    {
        if (PlayedMap.MapData == null || PlayedMap.IsHub)
            Destroy();
    }

    protected override void OnStart()
    {
        m_boat = GetInParents<Boat>();
        if (m_boat == null)
            Enabled = false;
    }

    protected override void OnUpdate()
    {
        if (!m_boat.IsAlive())
            return;
        var target = Target(m_boat!);
        foreach (var rudder in m_rudders)
        {
            var now = Maths.WrapAngle(rudder.Transform.LocalAngles.Y * MathF.PI / 180);
            var step = m_turnSpeed * GameTime.Delta;
            // The inner clamp limits the speed and the outer one the angle: with the default
            // values, a frame of 0.1 seconds turns the rudder by at most 6 degrees, and it stops
            // at 30.
            var angle = Math.Clamp(now + Math.Clamp(target - now, -step, step), -m_maxAngle, m_maxAngle);
            rudder.Transform.LocalRotation = Quaternion.CreateFromAxisAngle(Vector3.UnitY, angle);
        }
    }

    private static float Target(Boat boat)
    {
        if (boat is PlayerBoat own)
            return own.GetThrottle() >= 0 ? -own.GetTurning() : own.GetTurning();
        var state = boat.Canonical;
        // Near standstill the ship counts as going ahead, so tiny changes of velocity don't flip
        // the rudder.
        var isAhead = state.Velocity.Length() < ReverseVelocityThreshold || Vector3.Dot(state.MovementVector, state.Velocity) >= 0;
        return Maths.WrapAngle(isAhead ? -state.AngularVelocity : state.AngularVelocity);
    }
}
