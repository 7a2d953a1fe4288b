using System.Numerics;

namespace Zorth.Engine;

/// <summary>
/// Builds the land of a coast: sand, steps of rock with grass on top, and plants. The same coast always gives the same land.
/// </summary>
internal sealed class IslandBuilder
{
    private static readonly ModelPaint s_sand = LandPaint.Paint("#F5E2B6"), s_wet = LandPaint.Paint("#E3C894");
    private static readonly ModelPaint s_reef = LandPaint.Paint("#C9A58A");
    /// <summary>The highest level is a hill: how far inland its top begins, and its height, as shares of the land's width.</summary>
    private const float HillFoot = 0.38f, HillHeight = 0.16f;

    private const float BushDistance = 2.4f;

    /// <summary>The share of the highest steps that have no grass.</summary>
    private const float Pinnacles = 0.4f;

    private static readonly float[] s_heights = [0.34f, 0.5f, 0.75f];
    private static readonly float[] s_leans = [0.03f, 0.16f, 0.5f];

    /// <summary>The profile of a wall near the camera: for each row its height as a share of the wall's, its distance inwards, and its brightness.</summary>
    private static readonly (float High, float Inwards, float Tint)[] s_wall = [(0, 0, 1), (0.2f, 0.16f, 0.9f), (0.68f, 0.05f, 1), (1, 0.26f, 1.06f)];

    private static readonly (float High, float Inwards, float Tint)[] s_farWall = [(0, 0, 0.94f), (0.72f, 0.02f, 1), (1, 0.12f, 1.05f)];

    /// <summary>The profile of a mountain on the horizon: for each row its distance inland and its height, as shares of the mountain's width and height.</summary>
    private static readonly (float Inland, float High)[] s_slopes = [(0.14f, 0.26f), (0.44f, 0.5f), (0.74f, 0.78f)];

    /// <summary>A plant with its position.</summary>
    public readonly record struct Plant(string Model, Vector3 Place, float Turn, float Scale);

    private readonly MapCoast m_coast;
    private readonly LandPaint m_paint;
    private readonly bool m_near;

    private readonly float m_length;

    /// <summary>The distance between the vertices of a wall.</summary>
    private readonly float m_spacing;

    /// <summary>Whether it is land on the horizon, which is never seen from near.</summary>
    private readonly bool m_far;
    private readonly MapArea[] m_taken;

    /// <summary>Random numbers for what must be the same at all levels of detail, such as heights and plants. Otherwise land would change when the camera comes nearer.</summary>
    private readonly Random m_shape;

    private Random m_random;

    public List<ModelPart> Parts { get; } = [];
    public List<Plant> Plants { get; } = [];

    private IslandBuilder(MapCoast coast, LandPaint paint, bool near, bool far, MapArea[] taken)
    {
        var length = m_length = new GroundLine(coast.Points).Length;
        m_far = far;
        m_spacing = near && !far ? MathF.Max(1.15f, length / 70) : MathF.Max(2.2f, length / 32);
        m_coast = coast;
        m_paint = paint;
        m_near = near && !far;
        m_taken = taken;
        m_random = new(coast.Seed * 7919 + (int)(coast.Points[0].X * 10) * 31 + (int)(coast.Points[0].Y * 10));
        m_shape = new(m_random.Next());
    }

    /// <summary>Builds the land of a coast.</summary>
    /// <param name="near">Whether to build the detailed version.</param>
    /// <param name="far">Whether it is land on the horizon.</param>
    /// <param name="taken">Places with buildings, which stay flat.</param>
    public static IslandBuilder Build(MapCoast coast, LandPaint paint, bool near, bool far, MapArea[] taken)
    {
        var builder = new IslandBuilder(coast, paint, near, far, taken);
        switch (coast.Kind)
        {
            case CoastKind.Reef:
                builder.Reef();
                break;
            case CoastKind.Beach:
                builder.Beach();
                break;
            case CoastKind.Rock:
                builder.Stone(coast.Points, coast.Height);
                break;
            default:
                builder.Rock(coast.Points, -0.7f, coast.Height);
                break;
        }
        return builder;
    }

    private float Random(float from, float to) => from + (to - from) * m_random.NextSingle();

    private float Shape(float from, float to) => from + (to - from) * m_shape.NextSingle();

    private static Vector3 Up(Vector2 place, float height) => new(place.X, height, place.Y);

    private void Beach()
    {
        var line = new GroundLine(m_coast.Points);
        if (!m_near)
            line = line.Resample(m_spacing);
        var width = (float)MapGeometry.BeachWidth(m_coast);
        var sand = new ModelPart { Crease = 60 };
        int[] Ring(float inland, float height) => [.. Enumerable.Range(0, line.Points.Length).Select(i => sand.Add(Up(line.MoveInwards(i, inland), height)))];
        (float Inland, float Height, ModelPaint Paint)[] rows = m_near
            ? [(-1.2f, -0.7f, s_wet), (0, 0, s_wet), (0.3f * width, 0.1f, s_wet), (0.7f * width, 0.2f, s_sand), (1.3f * width, 0.26f, s_sand)]
            : [(-0.5f, -0.3f, s_wet), (0.3f * width, 0.1f, s_wet), (1.3f * width, 0.26f, s_sand)];
        var last = Ring(rows[0].Inland, rows[0].Height);
        foreach (var row in rows.AsSpan(1))
        {
            var next = Ring(row.Inland, row.Height);
            Wall(sand, last, next, _ => row.Paint);
            last = next;
        }
        Parts.Add(sand);

        if (MapGeometry.Shrink(m_coast.Points, width) is { } rock)
        {
            Along(line, m_length, m_coast.Palms, way => (way.Place + way.Inwards * width * Random(0.45f, 0.75f), "palm", 0.2f, Random(1.05f, 1.5f), way));
            Along(new(rock), null, m_coast.Bushes, way => (way.Place - way.Inwards * 0.1f, "bush", 0.2f, Random(0.7f, 1.15f), way));
            Rock(rock, 0.1f, m_coast.Height);
        }
        else
            Lid(m_coast.Points, 0.24f, s_sand);
    }

    /// <summary>Builds steps of rock, each about half as wide as the one below. Long land gets several such towers.</summary>
    private void Rock(Vector2[] outline, float ground, float height)
    {
        var wide = MapGeometry.CircleInside(outline).Radius;
        var steps = wide < 0.8f ? 1 : wide < 1.7f ? 2 : 3;
        Steps(outline, 0, steps, ground, 0, height / s_heights.Take(steps).Sum());
    }

    private void Steps(Vector2[] outline, int step, int steps, float from, float ground, float height)
    {
        var wide = MapGeometry.CircleInside(outline).Radius;
        var top = ground + height * s_heights[step];
        var inner = new List<Vector2[]>();
        if (step + 1 < steps && MapGeometry.Shrink(outline, 0.45f * wide, m_taken) is { } next)
            inner.AddRange(step == 0 && !m_far ? [next] : MapGeometry.Compact(next, step == 0 ? 5 : 1.9f, step == 0 ? 1.5f : 2.5f * wide));
        inner.RemoveAll(i => MapGeometry.CircleInside(i).Radius < 0.3f);
        Step(outline, from, top, s_leans[step] * wide, wide, inner);
        foreach (var child in inner)
        {
            if (m_far)
                Mountain(child, top, height * s_heights.Skip(1).Take(steps - 1).Sum() * Random(0.8f, 1.3f));
            else
                Rise(child, step + 1, steps, top, height * (inner.Count > 1 ? Shape(0.75f, 1.05f) : 1));
        }
    }

    /// <summary>Builds one step and those above it. Most have grass, some narrow ones are bare rock.</summary>
    private void Rise(Vector2[] outline, int step, int steps, float ground, float height)
    {
        var isBare = Shape(0, 1) < Pinnacles;
        if (isBare && step == 2 && MapGeometry.CircleInside(outline).Radius < 1.3f && !m_taken.Any(t => Outlines.Contains(outline, t.Place)))
            Stone(outline, height * s_heights[step] * 1.15f, ground);
        else
            Steps(outline, step, steps, ground, ground, height);
    }

    /// <summary>Builds a mountain with ridges and gullies, which is green where it is less steep.</summary>
    private void Mountain(Vector2[] outline, float ground, float height)
    {
        var middle = MapGeometry.CircleInside(outline);
        var line = new GroundLine(outline).Resample(MathF.Max(1.6f, 0.5f * middle.Radius));
        var slope = new ModelPart { Crease = 22 };
        var peak = middle.Place + new Vector2(Random(-0.25f, 0.25f), Random(-0.25f, 0.25f)) * middle.Radius;
        var ridges = line.Points.Select((_, i) => (i % 2 == 0 ? 1 : -1) * Random(0.08f, 0.2f)).ToArray();
        var last = line.Points.Select(p => slope.Add(Up(p, ground - 0.1f))).ToArray();
        foreach (var (inland, high) in s_slopes)
        {
            var next = line.Points.Select((p, i) => slope.Add(Up(Vector2.Lerp(p, peak, inland - 0.6f * ridges[i]), ground + height * (high + ridges[i] * (1.25f - high))))).ToArray();
            // Ridges are bare, gullies green.
            var paints = next.Select((_, i) => ridges[i] < 0 && high < 0.7f ? m_paint.Rim.Times(Random(0.95f, 1.1f)) : m_paint.Rocks[m_random.Next(2)].Times(Random(0.94f, 1.08f))).ToArray();
            Wall(slope, last, next, i => paints[i]);
            last = next;
        }
        var top = slope.Add(Up(peak, ground + height * 1.15f));
        Wall(slope, last, [.. Enumerable.Repeat(top, last.Length)], i => m_paint.Rocks[i % 2].Times(1.06f));
        Parts.Add(slope);
    }

    /// <summary>Builds a bare, uneven rock with a sloping top.</summary>
    private void Stone(Vector2[] outline, float height, float ground = 0)
    {
        var middle = MapGeometry.CircleInside(outline);
        var wide = middle.Radius;
        var line = new GroundLine(outline).Resample(m_near ? MathF.Max(0.8f, 0.45f * wide) : MathF.Max(1.2f, 0.75f * wide));
        var rock = new ModelPart { Crease = 16 };
        var (sin, cos) = MathF.SinCos(Shape(0, MathF.Tau));
        var slant = new Vector2(sin, cos) * Shape(0.08f, 0.16f) / wide;
        int[] Ring(float inland, float high, float uneven) => [.. Enumerable.Range(0, line.Points.Length).Select(i =>
        {
            var place = line.MoveInwards(i, (inland + Random(-0.08f, 0.08f)) * wide);
            return rock.Add(Up(place, ground + (high < 0 ? high : (high * (1 + Vector2.Dot(place - middle.Place, slant)) + Random(-uneven, uneven)) * height)));
        })];
        var last = Ring(0, ground > 0 ? -0.1f : -0.7f, 0);
        // Veins run from the foot to the top; stones of all colours side by side would be a chessboard.
        var veins = new ModelPaint[line.Points.Length];
        for (var (i, vein) = (0, m_paint.Rocks[0]); i < veins.Length; i++)
            veins[i] = vein = i % 2 == 0 ? m_paint.Rocks[m_random.Next(2)].Times(Random(0.95f, 1.05f)) : vein;
        foreach (var (inland, high, uneven, tint) in ((float, float, float, float)[])[(0.05f, 0.2f, 0.05f, 0.92f), (0.1f, 0.56f, 0.12f, 1), (0.26f, 0.88f, 0.08f, 1), (0.5f, 1, 0.03f, 1.06f)])
        {
            if (!m_near && high < 0.5f)
                continue;
            var next = Ring(inland, high, uneven);
            var tints = veins.Select(vein => vein.Times(Random(0.97f, 1.03f) * tint)).ToArray();
            Wall(rock, last, next, i => tints[i]);
            last = next;
        }
        var flat = last.Select(i => new Vector2(rock.Points[i].X, rock.Points[i].Z)).ToArray();
        // Anticlockwise from above is turned over: the lid looks up.
        rock.CloseFlatRing(last, flat, m_paint.Rocks[0].Times(1.08f), true);
        Parts.Add(rock);
    }

    /// <summary>How far the columns of a wall are moved in or out.</summary>
    private static float Rough(float wide) => MathF.Min(0.5f, 0.17f * wide);

    private void Step(Vector2[] outline, float from, float top, float lean, float wide, List<Vector2[]> inner)
    {
        var line = new GroundLine(outline).Resample(m_spacing);
        var count = line.Points.Length;
        var rock = new ModelPart { Crease = 24 };
        var rows = m_near ? s_wall : s_farWall;
        var rings = Array.ConvertAll(rows, _ => new List<int>());
        var paints = new List<ModelPaint>();
        var rough = Rough(wide);
        var rims = Enumerable.Range(0, count).Select(i => line.MoveInwards(i, lean)).ToArray();

        // Columns one to three pieces wide, each further in or out than its neighbour and with a tint of its own.
        for (var i = 0; i < count;)
        {
            var pieces = Math.Min(count - i, m_random.Next(1, 4));
            var shift = Random(-0.1f, 1) * rough;
            var paint = m_paint.Rocks[m_random.Next(2)].Times(Random(0.92f, 1.08f));
            for (var piece = 0; piece <= pieces; piece++)
            {
                var at = (i + piece) % count;
                for (var row = 0; row < rows.Length; row++)
                {
                    var high = rows[row].High;
                    // Ships and shells stop at the coast line itself: the foot keeps near it.
                    var inwards = row == 0 ? 0.4f * shift : shift + rows[row].Inwards * 2 * rough;
                    if (high is > 0 and < 1)
                        high += Random(-0.12f, 0.12f);
                    var place = Vector2.Lerp(line.Points[at], rims[at], high) + line.Inwards[at] * inwards;
                    rings[row].Add(rock.Add(Up(place, from + (top - from) * high)));
                }
                paints.Add(paint);
            }
            i += pieces;
        }
        for (var row = 1; row < rows.Length; row++)
        {
            var tint = rows[row].Tint;
            Wall(rock, [.. rings[row - 1]], [.. rings[row]], i => paints[i].Times(tint));
        }
        Parts.Add(rock);

        var rim = new GroundLine(rims);

        // The grass hangs over the edge of the rock, alternately a little and more.
        var lid = new ModelPart { Crease = 35 };
        var over = 0.06f + 0.03f * MathF.Min(wide, 3);
        var edge = Enumerable.Range(0, count).Select(i => rim.MoveInwards(i, -over)).ToArray();
        var upper = edge.Select(p => lid.Add(Up(p, top + 0.05f))).ToArray();
        var lower = edge.Select((p, i) => lid.Add(Up(p + rim.Inwards[i] * 0.03f, top - (!m_near ? 0.1f : i % 2 == 0 ? Random(0.02f, 0.1f) : Random(0.14f, 0.34f))))).ToArray();
        Wall(lid, lower, upper, _ => m_paint.Rim);
        Parts.Add(lid);
        var hill = inner.Count == 0 && !m_taken.Any(t => Outlines.Contains(outline, t.Place)) ? MathF.Min(wide, 3) : 0;
        Lid(edge, top + 0.05f, m_paint.Grass, inner, hill);
        var length = new GroundLine(outline).Length;
        float HeightAt(float inland) => top + 0.03f + (hill > 0 ? HillHeight * hill * MathF.Min(1, (inland + over) / (HillFoot * hill)) : 0);
        Along(rim, length, m_coast.Trees * (inner.Count == 0 ? 0.8f : 1), way =>
        {
            var inland = Random(0.25f, 0.45f);
            return (way.Place + way.Inwards * inland, "tree", HeightAt(inland), Random(0.85f, 1.35f), way);
        }, inner);
        // Wide areas of grass get bushes.
        Along(rim, length, m_coast.Trees > 0 && wide > 0.9f ? BushDistance : 0, way =>
        {
            var inland = Random(0.4f, 0.35f + 0.45f * MathF.Min(wide, 3));
            return (way.Place + way.Inwards * inland, "bush", HeightAt(inland), Random(0.5f, 1.05f), way);
        }, inner);
    }

    /// <summary>Builds flat or hilly ground on a step. It has vertices at the foot of the next step, so that its shading shows there.</summary>
    /// <param name="hill">The height of a hill, as a share of the land's width.</param>
    private void Lid(Vector2[] outline, float height, ModelPaint paint, List<Vector2[]>? inner = null, float hill = 0)
    {
        var ground = new ModelPart { Crease = 35 };
        var holes = (inner ?? []).Select(i =>
            MapGeometry.Shrink(new GroundLine(i).Resample(m_spacing * 1.4f).Points, 0.08 + 0.5 * Rough(MapGeometry.CircleInside(i).Radius))).OfType<Vector2[]>().ToList();
        void Add(MapTriangles triangles, Func<Vector2, float> rise)
        {
            var numbers = triangles.Points.Select(p => ground.Add(Up(p, height + rise(p)))).ToArray();
            for (var i = 0; i < triangles.Indices.Length; i += 3)
                ground.AddTriangle(numbers[triangles.Indices[i]], numbers[triangles.Indices[i + 1]], numbers[triangles.Indices[i + 2]], paint);
        }
        if (hill > 0 && MapGeometry.Shrink(outline, HillFoot * hill) is { } ring)
        {
            holes.Add(ring);
            Add(MapGeometry.Triangulate(ring, []), _ => HillHeight * hill);
            Add(MapGeometry.Triangulate(outline, holes), p => Array.Exists(ring, r => Vector2.DistanceSquared(p, r) < 1e-5f) ? HillHeight * hill : 0);
        }
        else
            Add(MapGeometry.Triangulate(outline, holes), _ => 0);
        Parts.Add(ground);
    }

    /// <summary>Joins two anticlockwise rings by a wall that faces outwards and up; the outer or lower ring comes first.</summary>
    private static void Wall(ModelPart part, int[] outer, int[] inner, Func<int, ModelPaint> paint)
    {
        for (var i = 0; i < outer.Length; i++)
        {
            var next = (i + 1) % outer.Length;
            part.AddQuad(outer[next], outer[i], inner[i], inner[next], paint(i));
        }
    }

    /// <summary>Puts plants along a line.</summary>
    /// <param name="length">The length of the line before it was simplified, so that each level of detail has the same plants at the same places.</param>
    private void Along(GroundLine line, float? length, float distance, Func<(Vector2 Place, Vector2 Inwards),
        (Vector2 Place, string Model, float Height, float Scale, (Vector2 Place, Vector2 Inwards) Way)> plant, List<Vector2[]>? inner = null)
    {
        var (dice, places) = (m_random, new Random(m_shape.Next()));
        if (distance <= 0)
            return;
        distance *= m_far ? 2.5f : MathF.Max(1, m_length / 45);
        var whole = length ?? line.Length;
        for (var way = distance * places.NextSingle(); way < whole - distance * 0.3f; way += distance * (0.5f + places.NextSingle()))
        {
            m_random = new(places.Next());
            var (place, model, height, scale, at) = plant(line.At(way / whole * line.Length));
            // Palms lean out over the water; the model leans to the right.
            var turn = model == "palm" ? MathF.Atan2(at.Inwards.Y, -at.Inwards.X) * 180 / MathF.PI + Random(-25, 25) : Random(0, 360);
            var crowded = m_taken.Any(t => Vector2.Distance(t.Place, place) < t.Radius + 0.2f)
                || inner != null && inner.Exists(next => Outlines.Contains(next, place) || next.Select((p, i) => Outlines.Distance(place, p, next[(i + 1) % next.Length])).Min() < 0.3f)
                || Plants.Exists(p => Vector2.Distance(new(p.Place.X, p.Place.Z), place) < 0.45f);
            if (!crowded)
                Plants.Add(new(model, Up(place, height), turn, scale));
        }
        m_random = dice;
    }

    /// <summary>Builds a reef: low stones that are hardly above the water.</summary>
    private void Reef()
    {
        var (min, max) = (m_coast.Points.Aggregate(Vector2.Min), m_coast.Points.Aggregate(Vector2.Max));
        var step = m_near ? 1.05f : 1.5f;
        for (var x = min.X; x <= max.X; x += step)
        {
            for (var z = min.Y; z <= max.Y; z += step)
            {
                var place = new Vector2(x + Random(-0.45f, 0.45f) * step, z + Random(-0.45f, 0.45f) * step);
                var (radius, high, turn) = (Random(0.22f, 0.5f), Random(0.3f, 1) * m_coast.Height, Random(0, 2));
                if (!Outlines.Contains(m_coast.Points, place))
                    continue;
                var stone = new ModelPart { Crease = 15 };
                var sides = m_near ? 6 : 4;
                int[] Ring(float share, float height, float shift) => [.. Enumerable.Range(0, sides).Select(i =>
                {
                    var (sin, cos) = MathF.SinCos(turn + MathF.Tau * (i + shift) / sides);
                    var r = radius * share * (0.8f + 0.4f * ((i * 7 + (int)(turn * 10)) % 5 / 4f));
                    return stone.Add(Up(place + new Vector2(cos, sin) * r, height));
                })];
                var (low, middle) = (Ring(1.15f, -0.25f, 0), Ring(0.75f, high * 0.75f, 0));
                var tint = s_reef.Times(Random(0.85f, 1.12f));
                Wall(stone, low, middle, _ => tint);
                var top = stone.Add(Up(place, high));
                Wall(stone, middle, [.. Enumerable.Repeat(top, sides)], _ => tint.Times(1.08f));
                Parts.Add(stone);
            }
        }
    }
}
