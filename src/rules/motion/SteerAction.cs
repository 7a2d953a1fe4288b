using Zorth.Rules.Walls;

namespace Zorth.Rules.Motion;

/// <summary>A turn of a ship to a direction: along a wall that lies ahead, or towards the next point of a route.</summary>
public struct SteerAction
{
    /// <summary>First frame in which it steers.</summary>
    public uint effectiveFrom;

    /// <summary>The wall that the ship avoids; null if it follows a route.</summary>
    public CollisionEdge? edge;

    /// <summary>Where the bow is to point; length 1.</summary>
    public PlaneVector targetDir;

    /// <summary>Whether the ship turns the other way along the wall than the one nearer to its heading.</summary>
    public bool reverse;

    /// <summary>First frame in which the wall was no longer ahead.</summary>
    public uint? released;

    /// <summary>Turns the ship into a direction.</summary>
    public SteerAction(uint now, PlaneVector direction)
    {
        effectiveFrom = now;
        targetDir = direction.normalized;
    }

    /// <summary>Turns the ship along a wall, into the direction that is nearer to its heading.</summary>
    public SteerAction(uint now, in Sweeper.SweepResult contact, CollisionEdge wall, PlaneVector heading)
    {
        effectiveFrom = now;
        edge = wall;
        var n = contact.ImpactVector.normalized;
        targetDir = new PlaneVector(n.y, -n.x);
        if (targetDir.Dot(heading) < 0)
            targetDir = -targetDir;
    }

    /// <summary>Radians from a heading to the direction, positive to starboard.</summary>
    public readonly float GetAngleDifference(PlaneVector heading) => GetAngleDifference(heading, targetDir);

    public static float GetAngleDifference(PlaneVector heading, PlaneVector direction) =>
        -MathF.Atan2(heading.x * direction.y - heading.y * direction.x, heading.x * direction.x + heading.y * direction.y);

    /// <summary>Chooses the direction along the wall; see <see cref="reverse"/>.</summary>
    public void SetReverse(bool value)
    {
        if (reverse == value)
            return;
        reverse = value;
        targetDir = -targetDir;
    }

    /// <summary>Notes the frame in which the wall was no longer ahead, unless an earlier one is noted; null clears it.</summary>
    public void SetReleased(uint? frame)
    {
        if (released.HasValue != frame.HasValue)
            released = frame;
    }
}
