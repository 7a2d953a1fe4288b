/*
 * Turns a parsed shape line into one closed part by placing rings of points along a path and
 * joining them in order. BuildTube sweeps a circle along points in space and turns each ring with
 * the path, whereas BuildLoft keeps its sections parallel and varies their size. Both can smooth
 * their input with Curve.Through, and all rings of a part have the same number of points, so that
 * neighbouring rings match point by point. Bad input is reported through the line's own error.
 */
using System.Numerics;

namespace Zorth.Engine;

/// <summary>Builds tubes and lofts: cross-sections that are joined along a line.</summary>
internal static class BentShape
{
    public static ModelPart BuildTube(ShapeLine line)
    {
        line.CheckMeasures(2, 100, "x,y,z x,y,z … r=.04 colour");
        var radii = line.Line.ParseNumbers(line.Line.Option("r") ?? throw line.Line.MakeError("a tube without r="), 1, 2);
        var points = line.Measures.Select(m => new Vector4(line.Line.ParseTriple(m), 0)).ToList();
        // Two points only make a straight line, so there is nothing to smooth.
        if (!line.Has("hard") && points.Count > 2)
            points = Curve.Through(points, false, (a, b) => line.Pieces(Vector4.Distance(a, b)));
        var path = points.ConvertAll(p => new Vector3(p.X, p.Y, p.Z));
        var length = path.Zip(path.Skip(1), Vector3.Distance).Sum();
        // The length is a divisor for the radius below.
        if (length <= 0)
            throw line.Line.MakeError("a tube without a length");
        var sides = line.Sides(radii.Max() * line.Largest);
        var part = new ModelPart { Crease = line.Crease(42) };

        // Any direction that isn't nearly parallel to the path will do as a start; a steep path
        // therefore uses the x axis instead of y.
        var across = Vector3.Normalize(path[1] - path[0]) is var first && MathF.Abs(first.Y) < 0.9f ? Vector3.UnitY : Vector3.UnitX;
        var lastAlong = Vector3.Zero;
        var done = 0f;
        var rings = new List<int[]>();
        for (var i = 0; i < path.Count; i++)
        {
            // At both ends the two directions are the same segment, so the end sections are cut
            // square.
            var before = Vector3.Normalize(path[Math.Max(i, 1)] - path[Math.Max(i, 1) - 1]);
            var after = Vector3.Normalize(path[Math.Min(i, path.Count - 2) + 1] - path[Math.Min(i, path.Count - 2)]);
            var along = Vector3.Normalize(before + after);
            // Each section is rotated from the last one by the smallest angle, so that the shape isn't twisted.
            if (i > 0 && Vector3.Dot(lastAlong, along) > -0.999f)
                across -= Vector3.Dot(across, along) / (1 + Vector3.Dot(lastAlong, along)) * (lastAlong + along);
            // This makes the starting axis perpendicular for the first ring. Later it removes
            // rounding errors, and it is the only adjustment where the path nearly reverses and
            // the rotation above is skipped to avoid dividing by almost 0.
            across = Vector3.Normalize(across - along * Vector3.Dot(across, along));
            lastAlong = along;
            var third = Vector3.Cross(along, across);
            // In a bend the section is cut at an angle, so it must be longer in that direction.
            var bend = after - before;
            // The dot product is the cosine of half the bend. A right angle gives 1 / 0.707 - 1 =
            // 0.41, so the ring is 41% longer in the bend's direction; the limit of 2 keeps sharp
            // bends from growing spikes.
            var slant = bend.Length() > 1e-3f ? MathF.Min(2, 1 / MathF.Max(0.1f, Vector3.Dot(along, before))) - 1 : 0;
            if (slant > 0)
                bend = Vector3.Normalize(bend);
            if (i > 0)
                done += Vector3.Distance(path[i - 1], path[i]);
            // The radius follows the length covered, not the number of points: .04 and .02 give
            // .03 halfway. With a single number both ends are the same element.
            var radius = radii[0] + (radii[^1] - radii[0]) * done / length;
            rings.Add(part.Add(Enumerable.Range(0, sides).Select(j =>
            {
                // The half step turns flat sides, not edges, towards the axes when there are four
                // sides.
                var (sin, cos) = MathF.SinCos(MathF.Tau * (j + 0.5f) / sides);
                var off = radius * (cos * across + sin * third);
                return path[i] + off + bend * (slant * Vector3.Dot(off, bend));
            })));
        }
        part.Closed(rings, line.Paint);
        return part;
    }

    public static ModelPart BuildLoft(ShapeLine line)
    {
        line.CheckMeasures(3, 100, "x,y,z z,y,width,height z,y,width,height … colour");
        var up = line.Has("up");
        var round = Math.Clamp(line.Line.Option("round", 0.5f), 0, 1);
        // A section holds its position along the loft, its offset, its width and its height, in
        // that order. The first measure is skipped because it isn't a section.
        var sections = line.Measures.Skip(1).Select(m =>
        {
            var n = line.Line.ParseNumbers(m, 4, 4);
            return new Vector4(n[0], n[1], n[2], n[3]);
        }).ToList();
        if (line.Has("smooth"))
            sections = Curve.Through(sections, false, (a, b) => line.Pieces(new Vector2(b.X - a.X, b.Y - a.Y).Length()));
        // The smaller measure of each section limits its rounding, and the largest of these sets
        // the detail for all rings, since they need equal point counts.
        var least = sections.Max(s => MathF.Min(s.Z, s.W)) * line.Largest;
        var pieces = round == 0 || line.Rules.Level == ModelLevel.Far ? 0 : Math.Max(1, line.Rules.Sides(least / 2 * round, 100) / 4);
        var part = new ModelPart { Crease = line.Crease(42) };
        var rings = new List<int[]>();
        foreach (var section in sections)
        {
            // The lower limit lets a loft end in a tip without its points falling together.
            // Scaling a unit outline makes the rounding a share of each section, so round = 1
            // gives ellipses.
            var (w, h) = (MathF.Max(section.Z, 1e-3f) / 2, MathF.Max(section.W, 1e-3f) / 2);
            rings.Add(part.Add(BoxShape.Outline(1, 1, round, pieces).Select(p => up
                ? new Vector3(p.X * w, section.X, section.Y + p.Y * h)
                : new Vector3(p.X * w, section.Y + p.Y * h, section.X))));
        }
        part.Closed(rings, line.Paint);
        return part;
    }
}
