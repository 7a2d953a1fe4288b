using Zorth.Rules.Walls;

namespace Zorth.Rules.Motion;

/// <summary>Steers a ship along its route and away from coasts, for the player's co-pilot and for bots.</summary>
public sealed class Steersman(ShipCollider? collider)
{
    private const int FramesPerSecond = Frames.PerSecond;
    /// <summary>The largest change of course, in radians, by which a wall replaces the present action.</summary>
    private const float MaxTurnForWall = 1.0995574f;

    private SteerAction? m_steer;
    private SteerAction? m_lastCompleted;

    public AutoPilotPath Path { get; } = new();

    public SteerAction? Action => m_steer;

    /// <summary>The turning input, -1 to 1, that the last call of <see cref="Steer"/> chose; null if it chose none.</summary>
    public float? Turning { get; private set; }

    /// <summary>Ends the present action.</summary>
    public void CancelAction() => m_steer = null;

    /// <summary>Ends the present action if it avoids a wall.</summary>
    public void CancelWallAvoidance()
    {
        if (m_steer?.edge != null)
            m_steer = null;
    }

    /// <summary>Chooses the next action: towards the next point of the route, or away from a wall that lies ahead.</summary>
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
            // Avoiding a wall replaces the present action only if that is no sharp change of course.
            var difference = MathF.Abs(found.GetAngleDifference(heading) - current.GetAngleDifference(heading));
            if (MathF.Min(difference, Maths.Tau - difference) < MaxTurnForWall)
                m_steer = found;
        }
    }

    /// <summary>Chooses the next action without a route: only walls that lie ahead are avoided.</summary>
    public void AvoidWalls(uint now, in PhysicsState ship, float radius) => m_steer = FindCollisions(m_steer, now, ship, radius);

    /// <summary>Sets <see cref="Turning"/> for the present action; returns false if there is none.</summary>
    public bool Steer(uint now, in PhysicsState ship)
    {
        Turning = null;
        if (m_steer is not { } action || (int)(now - action.effectiveFrom) < 0)
            return false;
        var difference = action.GetAngleDifference(ship.MovementVector.ToPlane());
        var expired = now - action.released > FramesPerSecond;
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

    /// <summary>The action that avoids the next wall ahead; null if there is none and the current action avoids none either.</summary>
    private SteerAction? FindCollisions(SteerAction? current, uint now, in PhysicsState ship, float radius)
    {
        if (collider == null)
            return null;
        var speed = ship.Velocity.ToPlane().magnitude;
        var ahead = speed <= 2 ? 3 : 3 - 2 * MathF.Min((speed - 2) * 0.3f, 1);
        var heading = ship.MovementVector.ToPlane();
        if (collider.Sweep(radius, ship, (int)(ahead * FramesPerSecond), out var wall) is not { } contact)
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
            : m_lastCompleted is { } completed && now - completed.effectiveFrom < FramesPerSecond ? completed
            : (SteerAction?)null;
        if (before is { } last && speed < 2.5f && last.GetAngleDifference(heading) >= 0 != found.GetAngleDifference(heading) >= 0)
            found.SetReverse(true);
        return found;
    }
}
