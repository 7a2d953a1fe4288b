using Zorth.Rules.Walls;

namespace Zorth.Rules.Motion;

/// <summary>Keeps a ship on its route and off the coasts. The own ship's assistant steers with it, and so do bots.</summary>
public sealed class Steersman(ShipCollider? collider)
{
    private const int Second = Frames.PerSecond;
    private const float QuarterTurnAndMore = 1.0995574f;

    private SteerAction? m_steer;
    private SteerAction? m_lastCompleted;

    public AutoPilotPath Path { get; } = new();

    public SteerAction? Action => m_steer;

    /// <summary>What the helm was put to by the last step; null where it was left alone.</summary>
    public float? Turning { get; private set; }

    public void Drop() => m_steer = null;

    public void DropWall()
    {
        if (m_steer?.edge != null)
            m_steer = null;
    }

    /// <summary>Goes on along the route, looking out for walls.</summary>
    public void FollowPath(uint now, in PhysicsState ship, float radius)
    {
        var heading = ship.MovementVector.ToPlane();
        var position = ship.Position.ToPlane();
        if (Path.UpdatePath(now, position, heading) && m_steer == null)
        {
            var way = (Path.Current - position).normalized;
            if (MathF.Abs(SteerAction.GetAngleDifference(heading, way)) > 0.1f)
                m_steer = new SteerAction(now, way);
        }
        if (m_steer is not { } current)
        {
            m_steer = FindCollisions(null, now, ship, radius);
        }
        else if (FindCollisions(current, now, ship, radius) is { } found)
        {
            // A wall takes over only if that is no sharp turn from the present course.
            var difference = MathF.Abs(found.GetAngleDifference(heading) - current.GetAngleDifference(heading));
            if (MathF.Min(difference, Maths.Tau - difference) < QuarterTurnAndMore)
                m_steer = found;
        }
    }

    /// <summary>Looks out for walls only.</summary>
    public void AvoidWalls(uint now, in PhysicsState ship, float radius) => m_steer = FindCollisions(m_steer, now, ship, radius);

    /// <summary>Puts the helm over for the action under way; false if there is none.</summary>
    public bool Steer(uint now, in PhysicsState ship)
    {
        Turning = null;
        if (m_steer is not { } action || (int)(now - action.effectiveFrom) < 0)
            return false;
        var difference = action.GetAngleDifference(ship.MovementVector.ToPlane());
        var expired = now - action.released > Second;
        if (MathF.Abs(difference) < 0.05f || expired)
        {
            m_lastCompleted = expired ? null : action;
            m_steer = null;
            Turning = 0;
            return true;
        }
        var force = Math.Clamp(ship.Velocity.ToPlane().magnitude / 2, 1, 3);
        var turning = MathF.Min(MathF.Max(MathF.Abs(difference) * 4 / MathF.PI, 0.025f) * force, 1);
        Turning = difference >= 0 ? turning : -turning;
        return true;
    }

    private SteerAction? FindCollisions(SteerAction? current, uint now, in PhysicsState ship, float radius)
    {
        if (collider == null)
            return null;
        var speed = ship.Velocity.ToPlane().magnitude;
        var ahead = speed <= 2 ? 3 : 3 - 2 * MathF.Min((speed - 2) * 0.3f, 1);
        var heading = ship.MovementVector.ToPlane();
        if (collider.Sweep(radius, ship, (int)(ahead * Second), out var wall) is not { } contact)
        {
            if (current is not { edge: not null } avoided)
                return null;
            avoided.SetReleased(now);
            return avoided;
        }
        if (current is { } same && same.edge == wall)
        {
            same.SetReleased(null);
            return same;
        }
        var found = new SteerAction(now, contact, wall, heading);
        if (found.targetDir.IsNaN)
            return current;
        // A slow ship keeps turning the way it turned, or it would swing to and fro in a corner.
        var before = current is { edge: not null } ? current
            : m_lastCompleted is { } completed && now - completed.effectiveFrom < Second ? completed
            : (SteerAction?)null;
        if (before is { } last && speed < 2.5f && last.GetAngleDifference(heading) >= 0 != found.GetAngleDifference(heading) >= 0)
            found.SetReverse(true);
        return found;
    }
}
