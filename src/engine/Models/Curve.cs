using System.Numerics;

namespace Zorth.Engine;

/// <summary>Computes Catmull-Rom curves through points.</summary>
internal static class Curve
{
    public static Vector4 At(Vector4 a, Vector4 b, Vector4 c, Vector4 d, float t) =>
        0.5f * (2 * b + (c - a) * t + (2 * a - 5 * b + 4 * c - d) * (t * t) + (3 * b - a - 3 * c + d) * (t * t * t));

    /// <summary>Adds points between the given ones, so that they form a curve. The function returns the number of pieces between two points.</summary>
    public static List<Vector4> Through(IReadOnlyList<Vector4> points, bool closed, Func<Vector4, Vector4, int> pieces)
    {
        var count = points.Count;
        Vector4 Point(int i) => closed ? points[(i + count) % count]
            : i < 0 ? 2 * points[0] - points[1]
            : i >= count ? 2 * points[count - 1] - points[count - 2]
            : points[i];
        var result = new List<Vector4>();
        for (var i = 0; i < (closed ? count : count - 1); i++)
        {
            var n = pieces(Point(i), Point(i + 1));
            for (var piece = 0; piece < n; piece++)
                result.Add(At(Point(i - 1), Point(i), Point(i + 1), Point(i + 2), (float)piece / n));
        }
        if (!closed)
            result.Add(points[^1]);
        return result;
    }
}
