using System.Numerics;

namespace Zorth.Engine;

/// <summary>Triangulates an outline, which may be concave, by cutting off ears. It gives two triangles less than the outline has points.</summary>
internal static class EarClipping
{
    public static List<(int A, int B, int C)> Cut(IReadOnlyList<Vector2> outline)
    {
        var triangles = new List<(int, int, int)>();
        var left = Enumerable.Range(0, outline.Count).ToList();
        var sense = MathF.Sign((float)Outlines.Area(outline));
        while (left.Count > 3)
        {
            // Cut the ear with the best proportions, since narrow triangles have poor shading. An outline that crosses itself may have no ears.
            var best = 0;
            var bestShape = float.MinValue;
            for (var i = 0; i < left.Count; i++)
            {
                var (ia, ib, ic) = (left[(i + left.Count - 1) % left.Count], left[i], left[(i + 1) % left.Count]);
                var (a, b, c) = (outline[ia], outline[ib], outline[ic]);
                var area = sense * Cross(b - a, c - a);
                if (area <= 0)
                    continue;
                var full = area / (Vector2.DistanceSquared(a, b) + Vector2.DistanceSquared(b, c) + Vector2.DistanceSquared(c, a));
                if (full > bestShape && !left.Exists(p => p != ia && p != ib && p != ic && Inside(outline[p], a, b, c, sense)))
                    (best, bestShape) = (i, full);
            }
            triangles.Add((left[(best + left.Count - 1) % left.Count], left[best], left[(best + 1) % left.Count]));
            left.RemoveAt(best);
        }
        triangles.Add((left[0], left[1], left[2]));
        return triangles;
    }

    private static float Cross(Vector2 a, Vector2 b) => a.X * b.Y - a.Y * b.X;

    private static bool Inside(Vector2 p, Vector2 a, Vector2 b, Vector2 c, float sense) =>
        sense * Cross(b - a, p - a) >= 0 && sense * Cross(c - b, p - b) >= 0 && sense * Cross(a - c, p - c) >= 0;
}
