/*
 * Builds a box by stacking horizontal rings from bottom to top, joining them and closing both
 * ends, and then adds windows as separate parts. Outline supplies the points of every ring, and
 * also the sections of BentShape's lofts. All heights pass through the local function Wall, so
 * windows follow the same taper and lean as the walls. Build is an iterator: its checks run, and
 * its errors appear, only when the result is enumerated.
 */
using System.Numerics;

namespace Zorth.Engine;

/// <summary>Builds boxes for houses, hatches and rails: vertical walls with rounded corners and a bevelled upper edge, optionally with windows.</summary>
internal static class BoxShape
{
    /// <summary>
    /// How far glass stands out from the wall, so that the two surfaces don't coincide.
    /// </summary>
    private const float Proud = 0.006f;

    public static IEnumerable<ModelPart> Build(ShapeLine line)
    {
        line.CheckMeasures(2, 2, "x,y,z width,height,depth colour");
        var size = line.Line.ParseTriple(line.Measures[1]);
        if (size.X <= 0 || size.Y <= 0 || size.Z <= 0)
            throw line.Line.MakeError("a box has three measures above 0");
        var least = MathF.Min(size.X, size.Z);
        var round = MathF.Min(line.Line.Option("round", 0), least / 2);
        // At most 35% of the smallest measure, so that a lower and an upper bevel together leave
        // some wall between them. A box 0.02 high gets 0.007 instead of the default 0.015.
        var bevel = MathF.Min(line.Line.Option("bevel", 0.015f), MathF.Min(least, size.Y) * 0.35f);
        var under = line.Line.Option("under", 0) > 0;
        var taper = line.Line.Option("taper") is { } text ? Taper(line.Line.ParseNumbers(text, 1, 2)) : Vector2.One;
        var lean = line.Line.Option("lean", 0);
        var top = line.PaintOption("top", line.Paint);
        var panes = line.Line.Option("panes") is { } windows ? line.Line.ParsePair(windows) : default;
        var pane = line.Line.Option("pane") is { } height ? line.Line.ParsePair(height) : new(0.28f, 0.78f);
        var crease = line.Crease(42);
        var rules = line.Rules;

        var corner = round * MathF.Max(line.Size.X, line.Size.Z);
        var pieces = corner < (rules.Level == ModelLevel.Far ? 0.08f : 0.012f) ? 0 : Math.Max(1, rules.Sides(corner, 100) / 4);
        // Without pieces the corners are square, so the radius must not shorten the room for
        // windows later.
        if (pieces == 0)
            round = 0;
        if (rules.Coarse || bevel * line.Size.Y < 0.002f)
            bevel = 0;

        // The wall's place at a share of the height: outline points are given from the middle.
        Vector3 Wall(float x, float z, float y)
        {
            // The base stays as given and the change grows with height. In a box 2 high with taper
            // 0.5 and lean 0.4, a point at height 1 is scaled by 0.75 and moved by 0.2 in z.
            var share = y / size.Y;
            return new(x * (1 + (taper.X - 1) * share), y, z * (1 + (taper.Y - 1) * share) + lean * share);
        }

        var part = new ModelPart { Crease = crease };
        // An inset ring also gets a smaller corner radius, but keeps 30% of it so that the corner
        // doesn't collapse. The number of pieces stays the same, as joining rings requires equal
        // counts.
        int[] Ring(float y, float inset) => part.Add(Outline(size.X / 2 - inset, size.Z / 2 - inset, MathF.Max(round - inset, round * 0.3f), pieces).Select(p => Wall(p.X, p.Y, y)));
        var rings = new List<int[]>();
        var steps = rules.Level == ModelLevel.Picture && bevel * line.Size.Y > 0.004f ? 3 : 1;
        if (under && bevel > 0)
        {
            // A quarter circle from the inset base at height 0 out to the full outline, which the
            // ring after the loop adds at the bevel's height.
            for (var i = 0; i < steps; i++)
            {
                var (sin, cos) = MathF.SinCos(MathF.PI / 2 * i / steps);
                rings.Add(Ring(bevel * (1 - cos), bevel * (1 - sin)));
            }
            rings.Add(Ring(bevel, 0));
        }
        else
            rings.Add(Ring(0, 0));
        if (bevel > 0)
        {
            // The same arc upwards: it starts at the full outline below the edge and ends at full
            // height, inset by the bevel.
            for (var i = 0; i <= steps; i++)
            {
                var (sin, cos) = MathF.SinCos(MathF.PI / 2 * i / steps);
                rings.Add(Ring(size.Y - bevel + bevel * sin, bevel * (1 - cos)));
            }
        }
        else
            rings.Add(Ring(size.Y, 0));
        // Only the topmost strip of a bevel takes the roof's paint. Without a bevel the last strip
        // is the whole wall and keeps the wall's paint.
        for (var i = 1; i < rings.Count; i++)
            part.JoinRings(rings[i - 1], rings[i], i == rings.Count - 1 && bevel > 0 ? top : line.Paint);
        part.CloseRing(rings[0], line.Paint, true);
        part.CloseRing(rings[^1], top, false);
        yield return part;

        if (panes == default)
            yield break;
        var glass = line.PaintOf("glass");
        // The pane limits are shares of the height: the defaults put windows on a wall 2.5 high
        // between 0.7 and 1.95.
        var (low, high) = (pane.X * size.Y, pane.Y * size.Y);
        if (rules.Coarse)
        {
            // At low levels of detail the windows are one dark band around the house.
            var band = new ModelPart();
            int[] Around(float y, float proud) => band.Add(Outline(size.X / 2 + proud, size.Z / 2 + proud, round, pieces).Select(p => Wall(p.X, p.Y, y)));
            var (lower, upper) = (Around(low + (high - low) * 0.1f, Proud), Around(high - (high - low) * 0.1f, Proud));
            band.Closed([lower, upper], glass);
            yield return band;
            yield break;
        }
        // Windows works along a wall without knowing its axis; the function maps its coordinates
        // to x and z. The first count is for the two walls that face along z, the second for those
        // along x.
        foreach (var window in Windows(size.X, size.Z, round, (int)panes.X, (s, y, o, side) => Wall(s, side * (size.Z / 2 + o), y), low, high, glass))
            yield return window;
        foreach (var window in Windows(size.Z, size.X, round, (int)panes.Y, (s, y, o, side) => Wall(side * (size.X / 2 + o), s, y), low, high, glass))
            yield return window;
    }

    private static Vector2 Taper(float[] n) => n.Length == 1 ? new(n[0]) : new(n[0], n[1]);

    private static IEnumerable<ModelPart> Windows(float width, float depth, float round, int count, Func<float, float, float, int, Vector3> wall, float low, float high, ModelPaint glass)
    {
        if (count <= 0)
            yield break;
        var room = width - 1.2f * round;
        var step = room / count;
        // Windows stand a little apart; a single one leaves more wall at its sides.
        var half = MathF.Min(step * 0.36f, (high - low) * 0.75f);
        for (var i = 0; i < count; i++)
        {
            // Centres the row on the wall: three windows are at -step, 0 and step, two at half a
            // step either side.
            var middle = (i - (count - 1) / 2f) * step;
            foreach (var side in (int[])[1, -1])
            {
                var part = new ModelPart();
                int[] Ring(float o) => part.Add([
                    wall(middle - half, low, o, side), wall(middle + half, low, o, side),
                    wall(middle + half, high, o, side), wall(middle - half, high, o, side)]);
                // The inner ring lies inside the wall, so no gap shows behind the glass.
                var (inner, outer) = (Ring(-0.01f), Ring(Proud));
                part.Closed([inner, outer], glass);
                yield return part;
            }
        }
    }

    /// <summary>The points of a rectangle with rounded corners, seen from above.</summary>
    public static IEnumerable<Vector2> Outline(float x, float z, float round, int pieces)
    {
        (x, z) = (MathF.Max(x, 1e-4f), MathF.Max(z, 1e-4f));
        // A larger radius would push the arcs of neighbouring corners past each other.
        round = MathF.Min(round, MathF.Min(x, z));
        // The corners follow each other around the rectangle, starting at positive x and z. Each
        // gives pieces + 1 points, or a single one without pieces, so 2 pieces make 12 points in
        // all.
        for (var quarter = 0; quarter < 4; quarter++)
        {
            var (right, ahead) = (quarter is 0 or 3 ? 1 : -1, quarter is 0 or 1 ? 1 : -1);
            for (var piece = 0; piece <= pieces; piece++)
            {
                if (pieces == 0)
                {
                    yield return new(right * x, ahead * z);
                    break;
                }
                // Each arc continues at the angle where the previous corner's ended, which keeps
                // the points in order around the outline.
                var (sin, cos) = MathF.SinCos((quarter + (float)piece / pieces) * MathF.PI / 2);
                yield return new(right * (x - round) + round * cos, ahead * (z - round) + round * sin);
            }
        }
    }
}
