/*
 * Builds meshes by laying rings of vertices around an axis and joining each ring to the one
 * before. BuildLathe and BuildRod reduce their input to a profile, a list of radius and height
 * pairs, and hand it to Turn, which makes one ring per point; BuildBall and BuildRing compute
 * their own rings. Within a part the rings have equally many indices, even where a ring shrinks to
 * a single vertex. At coarse levels Turn first thins the profile with Coarser. No state outlives a
 * call.
 */
using System.Numerics;

namespace Zorth.Engine;

/// <summary>Builds shapes that are rotated around an axis: lathes, rods, balls and rings.</summary>
internal static class TurnedShape
{
    /// <summary>
    /// Paint colours the band that ends at this point, coming from the point before. The first
    /// point has no such band, so its paint only shows on the closing face at the start.
    /// </summary>
    private readonly record struct Point(float R, float H, ModelPaint Paint);

    /// <summary>An axis: a point, its direction, and two directions perpendicular to it.</summary>
    private readonly record struct Axis(Vector3 From, Vector3 Along, Vector3 Right, Vector3 Ahead)
    {
        public static Axis Of(Vector3 from, Vector3 along)
        {
            along = Vector3.Normalize(along);
            // Close to vertical, the cross product with UnitY shrinks towards zero and can't be
            // normalized, so fixed directions are used.
            if (MathF.Abs(along.Y) > 0.999f)
                return new(from, along, Vector3.UnitX, Vector3.UnitZ);
            var right = Vector3.Normalize(Vector3.Cross(Vector3.UnitY, along));
            return new(from, along, right, Vector3.Cross(along, right));
        }

        /// <summary>
        /// Angle 0 lies towards Ahead and a quarter turn towards Right; h counts from From along
        /// the axis.
        /// </summary>
        public Vector3 At(float r, float h, float angle)
        {
            var (sin, cos) = MathF.SinCos(angle);
            return From + h * Along + r * sin * Right + r * cos * Ahead;
        }
    }

    /// <summary>
    /// The result may have any length, since Axis.Of and Sizes normalize it. The triple 0,0,0
    /// equals default and is refused, as it has no direction to normalize.
    /// </summary>
    private static Vector3 Direction(ShapeLine line) => line.Line.Option("dir") switch
    {
        null or "y" => Vector3.UnitY,
        "x" => Vector3.UnitX,
        "z" => Vector3.UnitZ,
        var text => line.Line.ParseTriple(text) is var way && way != default ? way : throw line.Line.MakeError("no direction"),
    };

    /// <summary>The scales across and along a direction.</summary>
    private static (float Across, float Along) Sizes(ShapeLine line, Vector3 direction)
    {
        var d = Vector3.Abs(Vector3.Normalize(direction));
        var s = line.Size;
        var across = d.Y > 0.9f ? MathF.Max(s.X, s.Z) : d.X > 0.9f ? MathF.Max(s.Y, s.Z) : d.Z > 0.9f ? MathF.Max(s.X, s.Y) : line.Largest;
        // An average of the three scales, weighted by how far the direction leans to each axis:
        // size 2,1,1 with direction 1,1,0 gives 1.5.
        return (across, Vector3.Dot(d, s) / (d.X + d.Y + d.Z));
    }

    public static ModelPart BuildLathe(ShapeLine line)
    {
        if (line.Values.Length < 3)
            throw line.Line.MakeError("expected: lathe x,y,z colour r,h r,h …");
        var direction = Direction(line);
        var profile = new List<Point>();
        ModelPaint? paint = null;
        // Colours and points may alternate, and a colour holds for the points after it until the
        // next one. Points before the first colour take line.Paint.
        foreach (var value in line.Values.AsSpan(1))
        {
            if (!RecipeLine.IsNumber(value))
                paint = line.PaintOf(value);
            else
            {
                var place = line.Line.ParsePair(value);
                if (place.X < 0)
                    throw line.Line.MakeError("a radius below 0");
                profile.Add(new(place.X, place.Y, paint ?? line.Paint));
            }
        }
        if (profile.Count < 2 || paint == null)
            throw line.Line.MakeError("a lathe has a colour and two points at least");
        // The last colour named becomes the end face, even if no point follows it: "red 1,0 1,2
        // blue" gives red sides and a blue end.
        return Turn(line, profile, paint.Value, Axis.Of(default, direction), Sizes(line, direction), line.Crease(line.Has("smooth") ? 75 : 42));
    }

    public static ModelPart BuildRod(ShapeLine line)
    {
        line.CheckMeasures(3, 3, "x,y,z x,y,z radius,radius colour");
        var (a, b) = (line.Line.ParseTriple(line.Measures[0]), line.Line.ParseTriple(line.Measures[1]));
        var radii = line.Line.ParseNumbers(line.Measures[2], 1, 2);
        // Equal places would leave b - a without a direction. One of two radii may be 0, which
        // makes a cone.
        if (a == b || radii.Min() < 0 || radii.Max() == 0)
            throw line.Line.MakeError("a rod needs two places and a radius");
        var paint = line.Paint;
        List<Point> profile = [new(radii[0], 0, paint), new(radii[^1], Vector3.Distance(a, b), paint)];
        return Turn(line, profile, line.PaintOption("top", paint), Axis.Of(a, b - a), Sizes(line, b - a), line.Crease(42));
    }

    public static ModelPart BuildBall(ShapeLine line)
    {
        line.CheckMeasures(2, 2, "x,y,z radius colour");
        var n = line.Line.ParseNumbers(line.Measures[1], 1, 3);
        var radii = n.Length switch { 1 => new Vector3(n[0]), 2 => new(n[0], n[1], n[0]), _ => new(n[0], n[1], n[2]) };
        var rough = line.Line.Option("rough", 0);
        var seed = line.Line.IntOption("seed", 1);
        var from = line.Line.Option("from", -1);
        var paint = line.Paint;
        var size = radii * line.Size;
        var sides = line.Sides(MathF.Max(size.X, MathF.Max(size.Y, size.Z)));
        // The option is the height of the cut on a ball of radius 1, turned into a latitude: -1
        // starts at the lower pole, 0 at the equator. The limit of 0.99 keeps some height between
        // the cut and the upper pole.
        var start = MathF.Asin(Math.Clamp(from, -1, 0.99f));
        // Rows get about the same angle as sides: with 16 sides a full ball has 8 rows and a half
        // ball 4.
        var rows = Math.Max(2, (int)MathF.Round(sides * (MathF.PI / 2 - start) / MathF.Tau));

        var part = new ModelPart { Crease = line.Crease(rough > 0 ? 15 : 75) };
        // Counts the vertices made so far and feeds the noise. The look of a rough ball therefore
        // depends on the order in which vertices are made; an extra call of At changes all later
        // ones.
        var number = 0;
        Vector3 At(float height, float angle)
        {
            var (up, across) = MathF.SinCos(height);
            var (sin, cos) = MathF.SinCos(angle);
            var point = new Vector3(across * sin, up, across * cos);
            if (rough > 0)
                point += rough * new Vector3(Noise(seed, number, 0), Noise(seed, number, 1), Noise(seed, number, 2));
            number++;
            return point * radii;
        }
        int[] Row(int row)
        {
            var height = start + (MathF.PI / 2 - start) * row / rows;
            // A pole is one vertex, repeated so that its row is as long as its neighbour and can
            // be joined to it.
            if (row == rows || row == 0 && from <= -1)
                return [.. Enumerable.Repeat(part.Add(At(height, 0)), sides)];
            // On rough balls every second row is shifted by half a step, so that no regular pattern is visible.
            var shift = rough > 0 && row % 2 == 1 ? 1f : 0.5f;
            return part.Add(Enumerable.Range(0, sides).Select(i => At(height, MathF.Tau * (i + shift) / sides)));
        }
        var below = Row(0);
        if (from > -1)
            part.CloseRing(below, paint, true);
        for (var row = 1; row <= rows; row++)
        {
            var above = Row(row);
            part.JoinRings(below, above, paint);
            below = above;
        }
        return part;
    }

    /// <summary>A pseudo-random number from -1 to 1, the same on every machine.</summary>
    private static float Noise(int seed, int number, int axis)
    {
        // The products here and below rely on wrapping around on overflow; in a checked context
        // they could throw.
        var x = (uint)(seed * 73856093 ^ number * 19349663 ^ axis * 83492791);
        x = (x ^ x >> 16) * 0x7feb352d;
        x = (x ^ x >> 15) * 0x846ca68b;
        // The low 16 bits run from 0 to 65535, so the result reaches from -1 to exactly 1.
        return ((x ^ x >> 16) & 0xffff) / 32767.5f - 1;
    }

    public static ModelPart BuildRing(ShapeLine line)
    {
        line.CheckMeasures(2, 2, "x,y,z radius,thickness colour");
        var radii = line.Line.ParsePair(line.Measures[1]);
        var direction = Direction(line);
        var axis = Axis.Of(default, direction);
        var (across, _) = Sizes(line, direction);
        var around = line.Sides((radii.X + radii.Y) * across);
        // Paints are dealt out over eight equal sectors, so the number of sections is rounded to a
        // multiple of 8 and colours change exactly at a section: 11 becomes 8, 13 becomes 16.
        if (line.Paints.Length > 1)
            around = Math.Max(8, (around + 4) / 8 * 8);
        var sides = Math.Max(line.Rules.Coarse ? 4 : 5, line.Rules.Sides(radii.Y * across, 16) * 4 / 5);
        _ = line.Paint;
        var part = new ModelPart { Crease = line.Crease(75) };
        int[] Section(int i)
        {
            var angle = MathF.Tau * (i + 0.5f) / around;
            return part.Add(Enumerable.Range(0, sides).Select(j =>
            {
                var (sin, cos) = MathF.SinCos(MathF.Tau * (j + 0.5f) / sides);
                // The cosine moves the point away from or towards the axis and the sine along it,
                // so radii.Y is the radius of the tube, not its full width.
                return axis.At(radii.X + radii.Y * cos, radii.Y * sin, angle);
            }));
        }
        var first = Section(0);
        var last = first;
        for (var i = 1; i <= around; i++)
        {
            // The last step reuses the first section's vertices, which closes the ring without a
            // second set at the seam.
            var next = i == around ? first : Section(i);
            // With 16 sections and two paints, steps 1 and 2 get the first paint, steps 3 and 4
            // the second, and so on.
            part.JoinRings(last, next, line.Paints[(i - 1) * 8 / around % line.Paints.Length]);
            last = next;
        }
        return part;
    }

    private static ModelPart Turn(ShapeLine line, List<Point> profile, ModelPaint lid, Axis axis, (float Across, float Along) size, float crease)
    {
        // This must come before the sides are counted and the rings made, since both use the
        // thinned profile.
        if (line.Rules.Coarse)
            profile = Coarser(profile, line.Rules.Level == ModelLevel.Far ? 0.36f : 0.1f, size);
        var sides = line.Sides(profile.Max(p => p.R) * size.Across);
        var part = new ModelPart { Crease = crease };
        int[] Row(Point point) => point.R < 1e-5f
            ? [.. Enumerable.Repeat(part.Add(axis.At(0, point.H, 0)), sides)]
            : part.Add(Enumerable.Range(0, sides).Select(i => axis.At(point.R, point.H, MathF.Tau * (i + 0.5f) / sides)));
        var rows = profile.ConvertAll(Row);
        // A profile that starts on the axis is already closed by its single vertex; the same holds
        // for its end.
        if (profile[0].R >= 1e-5f)
            part.CloseRing(rows[0], profile[0].Paint, true);
        for (var i = 1; i < rows.Count; i++)
            part.JoinRings(rows[i - 1], rows[i], profile[i].Paint);
        if (profile[^1].R >= 1e-5f)
            part.CloseRing(rows[^1], lid, false);
        return part;
    }

    /// <summary>Simplifies a profile for low levels of detail: without the inside and points that are hardly visible, but with all borders of the team's colour.</summary>
    private static List<Point> Coarser(List<Point> profile, float share, (float Across, float Along) size)
    {
        var start = profile[0].H;
        var far = profile.Max(p => MathF.Abs(p.H - start));
        // Cuts the profile after the last point farthest in height from the start. Heights 0, 3,
        // 3, 1 lose the final point, the way back down into a hollow shape.
        var end = profile.FindLastIndex(p => MathF.Abs(p.H - start) >= far - 1e-4f);
        if (end > 0)
            profile = profile[..(end + 1)];

        Vector2 Drawn(int i) => new(profile[i].R * size.Across, profile[i].H * size.Along);
        // Keeps the stripes of a lighthouse: alternating colours that differ much, each at least as high as the shape is wide there.
        bool IsBoldBorder(int i)
        {
            if (Vector3.Distance(profile[i].Paint.Rgb, profile[i + 1].Paint.Rgb) < 0.5f)
                return false;
            // Finds the whole stripe on each side of the border, from first to i and from i + 1 to
            // last. Index 0 is left out because its paint belongs to no band.
            var (first, last) = (i, i + 1);
            while (first > 1 && profile[first - 1].Paint == profile[i].Paint)
                first--;
            while (last < profile.Count - 1 && profile[last + 1].Paint == profile[i + 1].Paint)
                last++;
            // Colours take turns if the band beyond either stripe has the other stripe's colour.
            var takesTurns = first > 1 && profile[first - 1].Paint == profile[i + 1].Paint || last < profile.Count - 1 && profile[last + 1].Paint == profile[i].Paint;
            if (!takesTurns)
                return false;
            var wide = Drawn(i).X;
            // Each stripe, measured from end to end, must be longer than the scaled radius at the
            // border.
            return Vector2.Distance(Drawn(first - 1), Drawn(i)) > wide && Vector2.Distance(Drawn(i), Drawn(last)) > wide;
        }

        var kept = new SortedSet<int> { 0, profile.Count - 1 };
        for (var i = 1; i < profile.Count - 1; i++)
        {
            if (profile[i].Paint.Team != profile[i + 1].Paint.Team || IsBoldBorder(i))
                kept.Add(i);
        }
        void Split(int from, int to)
        {
            var (worst, most) = (0, 0f);
            for (var i = from + 1; i < to; i++)
            {
                // The distance from the straight line is measured against the point's own radius:
                // 0.3 off at radius 2 is 0.15, which stays at a share of 0.1 but goes at 0.36. The
                // lower limit avoids dividing by 0 on the axis.
                var off = Outlines.Distance(Drawn(i), Drawn(from), Drawn(to)) / MathF.Max(1e-5f, profile[i].R * size.Across);
                if (off > most)
                    (worst, most) = (i, off);
            }
            if (most <= share)
                return;
            kept.Add(worst);
            Split(from, worst);
            Split(worst, to);
        }
        // A copy, because Split adds to the set, which must not change while it is enumerated.
        var fixedOnes = kept.ToArray();
        for (var i = 1; i < fixedOnes.Length; i++)
            Split(fixedOnes[i - 1], fixedOnes[i]);

        var result = new List<Point>();
        var last = 0;
        foreach (var i in kept)
        {
            // The colour that covers most of this part is used for all of it.
            var paint = Enumerable.Range(last + 1, i - last).DefaultIfEmpty(i)
                .GroupBy(j => profile[j].Paint, j => j == 0 ? 0 : Vector2.Distance(Drawn(j - 1), Drawn(j)))
                .MaxBy(g => g.Sum())!.Key;
            // The paint is weighed by the drawn length of the merged bands: red 1, blue 3, red 1
            // becomes blue. Point 0 merges nothing and keeps its own paint.
            result.Add(profile[i] with { Paint = paint });
            last = i;
        }
        return result;
    }
}
