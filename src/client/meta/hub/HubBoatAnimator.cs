/*
 * Steers a ship by damped steps in OnUpdate. Init takes the ship's current position and angle as
 * its berth, puts it at the entry and lets it sail in; near the berth it also turns to its final
 * angle. Remove switches to leaving: the ship first turns towards the exit, then moves, and
 * destroys its object on arrival.
 */
using System.Numerics;
using Zorth.Client.Battle.Sim;
using Zorth.Engine;

namespace Zorth.Client.Meta.Hub;

/// <summary>Moves another player's ship to its place in the harbour, and out of it when the player leaves.</summary>
public sealed class HubBoatAnimator : Behaviour
{
    private Vector3 m_target;
    private Vector3 m_exit;
    private Vector3 m_currentVelocity;
    private float m_targetAngle;
    private float m_currentAngleVelocity;
    private float m_speed;
    private bool m_remove;

    /// <summary>
    /// Angle in degrees from 0 up to 360, measured from the Z axis towards X: direction (1, 0, 0)
    /// gives 90 and (-1, 0, 0) gives 270.
    /// </summary>
    private static float HeadingOf(Vector3 direction) => (MathF.Atan2(direction.X, direction.Z) * 180 / MathF.PI + 360) % 360;

    public void Init(Boat ship, Vector3 entry, Vector3 exit)
    {
        // The berth is read from the transform, so the ship has to stand there, at its final
        // angle, before Init moves it.
        m_target = Transform.Position with { Y = 0 };
        entry.Y = 0;
        m_exit = exit with { Y = 0 };
        m_targetAngle = Transform.WorldAngles.Y;
        Transform.Position = entry;
        // Without a distance to cover there is no direction to face, and the ship keeps its angle.
        if (m_target != entry)
            Turn(HeadingOf(m_target - entry));
        // Up to 0.3 is taken off at random, so that equal ships don't move in step.
        m_speed = ship.ShipRow.Speed - 0.3f * Chance.Dice.NextSingle();
    }

    public void Remove()
    {
        m_target = m_exit;
        m_remove = true;
        m_targetAngle = HeadingOf(m_exit - Transform.Position);
    }

    private void Turn(float heading) => Transform.WorldAngles = Transform.WorldAngles with { Y = heading };

    private void TurnSlowly() => Turn(SmoothDamp.StepAngle(Transform.WorldAngles.Y, m_targetAngle, ref m_currentAngleVelocity, 1, GameTime.Delta));

    private void Move() => Transform.Position = SmoothDamp.Step(Transform.Position, m_target, ref m_currentVelocity, 1, GameTime.Delta, m_speed);

    protected override void OnUpdate()
    {
        if (!m_remove)
        {
            var isNear = Vector3.Distance(Transform.Position, m_target) < 0.3f;
            Move();
            if (isNear)
                TurnSlowly();
            return;
        }
        TurnSlowly();
        // The ship waits until it is within 10 degrees of the exit's heading, so it doesn't drift
        // out sideways.
        if (Math.Abs(Maths.WrapAngleDeg(m_targetAngle - Transform.WorldAngles.Y)) <= 10)
            Move();
        if (Vector3.Distance(Transform.Position, m_exit) < 0.01f)
            Object.Destroy();
    }
}
