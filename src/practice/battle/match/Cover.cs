/*
 * Tests a straight line against prisms, which are polygons on the X-Z plane with a flat top at
 * Height. The constructor works out the bounding box of a prism once; the public Hit skips prisms
 * by these boxes, has the private Hit find where the line enters the others, and keeps the
 * smallest share.
 */
using System.Numerics;
using Zorth.Engine;

namespace Zorth.Practice;

/// <summary>Finds land that stops shells and sight.</summary>
public sealed class Cover
{
    private readonly (MapPrism Prism, Vector2 Min, Vector2 Max)[] m_prisms;

    /// <summary>
    /// Aggregate without a seed throws on an empty sequence, so a prism needs at least one point.
    /// </summary>
    public Cover(MapFile map) =>
        m_prisms = [.. map.Cover.Select(prism => (prism, prism.Points.Aggregate(Vector2.Min), prism.Points.Aggregate(Vector2.Max)))];

    /// <summary>Returns how far along the line between two points it meets land, from 0 to 1; null if it doesn't.</summary>
    public float? Hit(Vector3 from, Vector3 to)
    {
        var (a, b) = (new Vector2(from.X, from.Z), new Vector2(to.X, to.Z));
        var (min, max) = (Vector2.Min(a, b), Vector2.Max(a, b));
        var lowest = MathF.Min(from.Y, to.Y);
        float? first = null;
        foreach (var (prism, prismMin, prismMax) in m_prisms)
        {
            if (max.X < prismMin.X || max.Y < prismMin.Y || min.X > prismMax.X || min.Y > prismMax.Y || lowest > prism.Height)
                continue;
            // A comparison with null is false, so the first hit found passes the negated test.
            if (Hit(prism, a, b, from.Y, to.Y) is { } share && !(share >= first))
                first = share;
        }
        return first;
    }

    private static float? Hit(MapPrism prism, Vector2 a, Vector2 b, float fromHeight, float toHeight)
    {
        float? first = null;
        var line = b - a;
        var points = prism.Points;
        for (var i = 0; i < points.Length; i++)
        {
            var start = points[i];
            var side = points[(i + 1) % points.Length] - start;
            var cross = Cross(line, side);
            // A parallel edge would divide by zero below.
            if (cross == 0)
                continue;
            // With a line from (0,0) to (10,0) and an edge from (4,-1) to (4,1), cross is 20,
            // share 8 / 20 = 0.4 and along 10 / 20 = 0.5.
            var share = Cross(start - a, side) / cross;
            var along = Cross(start - a, line) / cross;
            if (share is >= 0 and <= 1 && along is >= 0 and <= 1 && fromHeight + (toHeight - fromHeight) * share <= prism.Height && !(share >= first))
                first = share;
        }
        // The line may also come from above, through the top of the prism.
        if (first == null && fromHeight > prism.Height && toHeight <= prism.Height)
        {
            // Falling from 10 to 0 over a height of 4 gives 6 / 10 = 0.6.
            var share = (fromHeight - prism.Height) / (fromHeight - toHeight);
            if (Contains(points, a + line * share))
                return share;
        }
        return first;
    }

    private static float Cross(Vector2 a, Vector2 b) => a.X * b.Y - a.Y * b.X;

    /// <summary>
    /// Counts edges to the right of the point: an odd number means inside. The test on Y also rules
    /// out level edges, which would divide by zero.
    /// </summary>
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
