/*
 * Measures closed outlines, in which the last point joins the first without being repeated, and
 * tests places against them or against single edges.
 */
using System.Numerics;

namespace Zorth.Engine;

/// <summary>Functions for closed lines of points on a plane.</summary>
internal static class Outlines
{
    /// <summary>The area of an outline; negative if it is clockwise.</summary>
    public static double Area(IReadOnlyList<Vector2> points)
    {
        double sum = 0;
        for (var i = 0; i < points.Count; i++)
        {
            var (a, b) = (points[i], points[(i + 1) % points.Count]);
            sum += (double)a.X * b.Y - (double)b.X * a.Y;
        }
        return sum / 2;
    }

    public static float Distance(Vector2 place, Vector2 a, Vector2 b)
    {
        var ab = b - a;
        var length = ab.LengthSquared();
        // Clamping keeps the nearest point between a and b. If both coincide, t is 0 and the
        // distance to a results.
        var t = length > 0 ? Math.Clamp(Vector2.Dot(place - a, ab) / length, 0, 1) : 0;
        return Vector2.Distance(place, a + t * ab);
    }

    public static bool Contains(Vector2[] outline, Vector2 place)
    {
        var inside = false;
        for (int i = 0, j = outline.Length - 1; i < outline.Length; j = i++)
        {
            var (a, b) = (outline[i], outline[j]);
            // Counts the edges crossed to the right of the place; an odd number means inside.
            // Comparing with > on both ends counts a shared corner once and skips level edges,
            // which would divide by zero.
            if (a.Y > place.Y != b.Y > place.Y && place.X < (b.X - a.X) * (place.Y - a.Y) / (b.Y - a.Y) + a.X)
                inside = !inside;
        }
        return inside;
    }
}
