using System.Numerics;
using Zorth.Engine;

namespace Zorth.Rules.Motion;

/// <summary>A route that a ship follows point by point.</summary>
public sealed class AutoPilotPath
{
    /// <summary>The distance from which a point counts as reached.</summary>
    private const float AgentSize = 2;

    /// <summary>A route ends after this many frames, so that a new one is sought.</summary>
    private const int MaxAgeFrames = 300;

    private readonly List<Vector2> m_found = [];
    private PlaneVector[] m_data = new PlaneVector[128];
    private int m_length, m_index;
    private uint m_startFrame;
    private float m_lowestDistance;

    public bool IsActive => m_index != m_length;

    public PlaneVector Current => m_data[m_index];

    public void Reset() => m_length = m_index = 0;

    /// <summary>Starts a new route. If every point is reached already, returns false and keeps the old route.</summary>
    public bool SetPath(uint now, PlaneVector position, ReadOnlySpan<PlaneVector> points)
    {
        while (points.Length > 0 && (points[0] - position).magnitude < AgentSize)
            points = points[1..];
        if (points.Length == 0)
            return false;
        if (m_data.Length < points.Length)
            m_data = new PlaneVector[points.Length];
        points.CopyTo(m_data);
        (m_length, m_index, m_startFrame) = (points.Length, 0, now);
        m_lowestDistance = (points[0] - position).magnitude;
        return true;
    }

    /// <summary>Finds a way over the water and starts to follow it. If there is none, returns false and keeps the old route.</summary>
    public bool CalculateNavMeshPath(uint now, PlaneVector from, PlaneVector to, NavigationMesh? water)
    {
        if (water == null || !water.FindRoute(new Vector2(from.x, from.y), new Vector2(to.x, to.y), m_found))
            return false;
        Span<PlaneVector> corners = stackalloc PlaneVector[Math.Min(m_found.Count, 128)];
        for (var i = 0; i < corners.Length; i++)
            corners[i] = new PlaneVector(m_found[i].X, m_found[i].Y);
        return SetPath(now, from, corners);
    }

    /// <summary>Skips the points that have been reached or passed; returns false when none is left.</summary>
    public bool UpdatePath(uint now, PlaneVector position, PlaneVector heading)
    {
        if (IsActive && now - m_startFrame > MaxAgeFrames)
            m_index = m_length;
        while (IsActive)
        {
            var way = Current - position;
            var distance = way.magnitude;
            var stays = (heading.Dot(way) >= 0 || m_index == 0) && distance - 2 < m_lowestDistance && distance >= AgentSize;
            m_lowestDistance = MathF.Min(distance, m_lowestDistance);
            if (stays)
                return true;
            m_lowestDistance = float.PositiveInfinity;
            m_index++;
        }
        return false;
    }
}
