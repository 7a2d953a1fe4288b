using System.Numerics;
using Zorth.Engine;

namespace Zorth.Practice;

/// <summary>Finds land that stops shells and sight.</summary>
public sealed class Cover
{
    private readonly (MapPrism Prism, Vector2 Min, Vector2 Max)[] m_prisms;

    public Cover(MapFile map) =>
        m_prisms = [.. map.Cover.Select(prism => (prism, prism.Points.Aggregate(Vector2.Min), prism.Points.Aggregate(Vector2.Max)))];

    /// <summary>The share of the way between two points at which it meets land; null if it doesn't.</summary>
    public float? Hit(Vector3 from, Vector3 to)
    {
        var (a, b) = (new Vector2(from.X, from.Z), new Vector2(to.X, to.Z));
        var (min, max) = (Vector2.Min(a, b), Vector2.Max(a, b));
        var low = MathF.Min(from.Y, to.Y);
        float? first = null;
        foreach (var (prism, least, most) in m_prisms)
        {
            if (max.X < least.X || max.Y < least.Y || min.X > most.X || min.Y > most.Y || low > prism.Height)
                continue;
            if (Hit(prism, a, b, from.Y, to.Y) is { } share && !(share >= first))
                first = share;
        }
        return first;
    }

    private static float? Hit(MapPrism prism, Vector2 a, Vector2 b, float from, float to)
    {
        float? first = null;
        var way = b - a;
        var points = prism.Points;
        for (var i = 0; i < points.Length; i++)
        {
            var start = points[i];
            var side = points[(i + 1) % points.Length] - start;
            var turn = Cross(way, side);
            if (turn == 0)
                continue;
            var share = Cross(start - a, side) / turn;
            var along = Cross(start - a, way) / turn;
            if (share is >= 0 and <= 1 && along is >= 0 and <= 1 && from + (to - from) * share <= prism.Height && !(share >= first))
                first = share;
        }
        // From above, through the roof.
        if (first == null && from > prism.Height && to <= prism.Height)
        {
            var share = (from - prism.Height) / (from - to);
            if (Contains(points, a + way * share))
                return share;
        }
        return first;
    }

    private static float Cross(Vector2 a, Vector2 b) => a.X * b.Y - a.Y * b.X;

    private static bool Contains(Vector2[] points, Vector2 p)
    {
        var inside = false;
        for (int i = 0, j = points.Length - 1; i < points.Length; j = i++)
        {
            var (a, b) = (points[i], points[j]);
            if (a.Y > p.Y != b.Y > p.Y && p.X < (b.X - a.X) * (p.Y - a.Y) / (b.Y - a.Y) + a.X)
                inside = !inside;
        }
        return inside;
    }
}
