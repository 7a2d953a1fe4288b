/*
 * Builds each shape from lines through points that the Draw methods work out. Line turns one such
 * row of points into a temporary scene object with a LineRenderer. Measure gives arrows and
 * segments their length and direction, which size and turn the marks at their ends.
 */
using System.Numerics;
using Zorth.Engine;

namespace Zorth;

/// <summary>Draws lines in the world for developers. They vanish after the given seconds.</summary>
public static class DebugDraw
{
    private const float Width = 0.03f;

    private static void Line(Colour colour, float seconds, params ReadOnlySpan<Vector3> points)
    {
        var line = new SceneObject("Debug line");
        var renderer = line.AddComponent<LineRenderer>();
        foreach (var point in points)
            renderer.Points.Add(point);
        renderer.Colours.Add(new ColourKey(0, colour));
        renderer.StartWidth = renderer.EndWidth = Width;
        Scenes.Add(line);
        // Zero or negative seconds still give the line one fixed step to live.
        line.Destroy(MathF.Max(seconds, GameTime.FixedDelta));
    }

    private static (float Length, Vector3 Back) Measure(Vector3 from, Vector3 to)
    {
        var length = Vector3.Distance(from, to);
        // Points that nearly coincide give a zero vector instead of a division by zero, so the end
        // marks shrink to nothing.
        return (length, length > 1e-5f ? (from - to) / length : Vector3.Zero);
    }

    public static void DrawArrow(Vector3 from, Vector3 to, Colour colour, float seconds)
    {
        var (length, n) = Measure(from, to);
        var barb = 0.2f * length;
        Line(colour, seconds, from, to);
        // For an arrow from (0,0,0) to (10,0,0), n is (-1,0,0) and barb is 2, so the barbs start
        // at (9,0,-1) and (9,0,1).
        Line(colour, seconds, to + barb * new Vector3((n.X - n.Z) / 2, n.Y, (n.X + n.Z) / 2), to, to + barb * new Vector3((n.X + n.Z) / 2, 0, (n.Z - n.X) / 2));
    }

    public static void DrawSegment(Vector3 from, Vector3 to, Colour colour, float seconds)
    {
        var (length, n) = Measure(from, to);
        var tick = 0.1f * length * new Vector3(-n.Z, n.Y, n.X);
        Line(colour, seconds, from, to);
        Line(colour, seconds, to - tick, to + tick);
        Line(colour, seconds, from - tick, from + tick);
    }

    public static void DrawCircle(Vector3 centre, float radius, int segments, Colour colour, float seconds)
    {
        if (segments < 1)
            return;
        // The extra point repeats the first one to close the ring: 4 segments need 5 points.
        var points = new Vector3[segments + 1];
        for (var i = 0; i <= segments; i++)
        {
            var (sin, cos) = MathF.SinCos(MathF.Tau * i / segments);
            points[i] = centre + radius * new Vector3(sin, 0, cos);
        }
        Line(colour, seconds, points);
    }

    /// <summary>Blue if no colour is given.</summary>
    public static void DrawBoundingBox(Vector3 centre, Vector3 extents, Vector3 pos, Quaternion rot, float seconds, Colour? colour = null)
    {
        // The signs pick a corner; the centre is rotated together with the extents, and only then
        // is pos added.
        Vector3 Corner(float x, float y, float z) => Vector3.Transform(centre + extents * new Vector3(x, y, z), rot) + pos;
        foreach (var y in (float[])[-1, 1])
            Line(colour ?? new Colour(0, 0, 1), seconds, Corner(-1, y, -1), Corner(1, y, -1), Corner(1, y, 1), Corner(-1, y, 1), Corner(-1, y, -1));
        foreach (var (x, z) in ((float, float)[])[(-1, -1), (1, -1), (1, 1), (-1, 1)])
            Line(colour ?? new Colour(0, 0, 1), seconds, Corner(x, -1, z), Corner(x, 1, z));
    }
}
