/*
 * Builds the mesh of a thin solid from the measures and options of one recipe line. A plate is a
 * stack of rings with equal numbers of points, joined along the sides and closed by two flat
 * faces. A cloth is two grids of points with the same layout, joined by a rim around the border.
 * No state is kept between calls.
 */
using System.Numerics;

namespace Zorth.Engine;

/// <summary>Builds thin shapes: plates with a given outline, and cloth.</summary>
internal static class FlatShape
{
    /// <summary>
    /// The first measure is the place and not part of the outline, so four measures are the least
    /// that give a triangle.
    /// </summary>
    public static ModelPart BuildPlate(ShapeLine line)
    {
        line.CheckMeasures(4, 200, "x,y,z thick=… colour x,y x,y x,y …");
        var thick = line.Line.Option("thick", 0.02f);
        // Both bevels together take at most 96% of the thickness, so the middle rings cannot swap
        // places: 0.02 allows 0.0096.
        var bevel = MathF.Min(line.Line.Option("bevel", 0), thick * 0.48f);
        var face = line.PaintOption("face", line.Paint);
        var side = line.Has("side");
        var outline = line.Measures.Skip(1).Select(m => line.Line.ParsePair(m)).ToList();
        if (line.Has("smooth"))
        {
            outline = Curve.Through(outline.ConvertAll(p => new Vector4(p, 0, 0)), true, (a, b) => line.Pieces(Vector4.Distance(a, b)))
                .ConvertAll(p => new Vector2(p.X, p.Y));
        }
        // Inset shifts each point to the left of its direction of travel, so the inside must lie
        // on the left.
        if (Outlines.Area(outline) < 0)
            outline.Reverse();
        if (line.Rules.Coarse)
            bevel = 0;

        var part = new ModelPart { Crease = line.Crease(30) };
        int[] Ring(List<Vector2> points, float off) => part.Add(points.Select(p => side ? new Vector3(off, p.Y, p.X) : new Vector3(p.X, p.Y, off)));
        var inner = bevel > 0 ? Inset(outline, bevel) : outline;
        var rings = new List<int[]>();
        if (bevel > 0)
            rings.AddRange([Ring(inner, -thick / 2), Ring(outline, -thick / 2 + bevel), Ring(outline, thick / 2 - bevel), Ring(inner, thick / 2)]);
        else
            rings.AddRange([Ring(outline, -thick / 2), Ring(outline, thick / 2)]);
        for (var i = 1; i < rings.Count; i++)
            part.JoinRings(rings[i - 1], rings[i], line.Paint);
        part.CloseFlatRing(rings[0], inner, face, true);
        part.CloseFlatRing(rings[^1], inner, face, false);
        return part;
    }

    /// <summary>Shrinks an outline by a distance; sharp corners move further.</summary>
    public static List<Vector2> Inset(List<Vector2> outline, float distance)
    {
        var result = new List<Vector2>();
        for (var i = 0; i < outline.Count; i++)
        {
            var (a, b, c) = (outline[(i + outline.Count - 1) % outline.Count], outline[i], outline[(i + 1) % outline.Count]);
            var (before, after) = (Vector2.Normalize(b - a), Vector2.Normalize(c - b));
            var (left, next) = (new Vector2(-before.Y, before.X), new Vector2(-after.Y, after.X));
            // The factor 2 / length moves both edges by exactly the distance: on a straight line
            // length is 4 and the point moves 1 distance, at a right angle length is 2 and it
            // moves 1.41. The second limit stops sharp corners at 4 distances. Where the outline
            // nearly turns back, the normals cancel out, so the point moves back along its first
            // edge.
            var middle = left + next;
            var length = middle.LengthSquared();
            result.Add(length < 0.02f ? b + before * -distance : b + middle * (distance * MathF.Min(2 / length, 4 / MathF.Sqrt(length))));
        }
        return result;
    }

    public static ModelPart BuildCloth(ShapeLine line)
    {
        line.CheckMeasures(4, 4, "x,y,z x,y,z x,y,z x,y,z colour");
        var corners = line.Measures.Select(m => line.Line.ParseTriple(m)).ToArray();
        var (a, b, c, d) = (corners[0], corners[1], corners[2], corners[3]);
        var wave = line.Line.Option("wave", 0);
        var bulge = line.Line.Option("bulge", 0);
        var thick = line.Line.Option("thick", 0.012f);
        var stripes = line.Line.IntOption("stripes", 1, 1, 100);
        _ = line.Paint;
        var push = Vector3.Normalize(Vector3.Cross(b - a, d - a));

        var width = MathF.Max(Vector3.Distance(a, b), Vector3.Distance(d, c));
        var height = MathF.Max(Vector3.Distance(a, d), Vector3.Distance(b, c));
        int Pieces(float length) => line.Rules.Level == ModelLevel.Far ? 1 : Math.Min(10, line.Rules.Pieces(length * line.Largest));
        // Wave and bulge both bend the cloth along s and need several columns; only the bulge also
        // varies along t, so it alone adds rows.
        var columns = wave != 0 || bulge != 0 ? Math.Max(Pieces(width), line.Rules.Level == ModelLevel.Far ? 2 : 3) : 1;
        var rows = bulge != 0 ? Pieces(height) : 1;
        // Rounding up to a multiple of the stripes puts each border between stripes on a column: 3
        // columns with 2 stripes become 4.
        columns = (columns + stripes - 1) / stripes * stripes;

        var part = new ModelPart { Crease = line.Crease(60) };
        int[] Sheet(float off)
        {
            var points = new List<int>();
            for (var row = 0; row <= rows; row++)
            {
                for (var column = 0; column <= columns; column++)
                {
                    var (s, t) = ((float)column / columns, (float)row / rows);
                    var flat = Vector3.Lerp(Vector3.Lerp(a, b, s), Vector3.Lerp(d, c, s), t);
                    // The wave is 0 on the edge from a to d and swings wider towards b and c. The
                    // bulge is 0 on both of these edges, but keeps 0.31 of its strength in the
                    // first and last rows.
                    var pushed = wave * s * MathF.Sin(6 * s) + bulge * MathF.Sin(MathF.PI * s) * MathF.Sin(MathF.PI * (0.1f + 0.8f * t));
                    points.Add(part.Add(flat + push * (pushed + off)));
                }
            }
            return [.. points];
        }
        var (back, front) = (Sheet(-thick / 2), Sheet(thick / 2));
        int At(int column, int row) => row * (columns + 1) + column;
        ModelPaint Stripe(int column) => line.Paints[column * stripes / columns % line.Paints.Length];
        for (var row = 0; row < rows; row++)
        {
            for (var column = 0; column < columns; column++)
            {
                var (p, q, r, s) = (At(column, row), At(column + 1, row), At(column + 1, row + 1), At(column, row + 1));
                part.AddQuad(front[p], front[q], front[r], front[s], Stripe(column));
                part.AddQuad(back[s], back[r], back[q], back[p], Stripe(column));
            }
        }
        // The calls below follow the border in the direction of the front faces; a rim face takes
        // the shared edge the other way round, so that the faces agree in their sense.
        void Rim(int p, int q, int column) => part.AddQuad(front[q], front[p], back[p], back[q], Stripe(column));
        for (var column = 0; column < columns; column++)
        {
            Rim(At(column, 0), At(column + 1, 0), column);
            Rim(At(column + 1, rows), At(column, rows), column);
        }
        for (var row = 0; row < rows; row++)
        {
            Rim(At(columns, row), At(columns, row + 1), columns - 1);
            Rim(At(0, row + 1), At(0, row), 0);
        }
        return part;
    }
}
