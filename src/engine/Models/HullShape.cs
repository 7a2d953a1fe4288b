/*
 * Computes the surface of a hull from a few formulas, and makes a mesh, a waterline and places on
 * the side from it. The constructor reads the measures and paints, which then stay fixed. Rail,
 * HalfBeam and Share feed HalfWidth and PositionAlong, which give the surface at a station u and
 * height y. Build, Waterline and FrameOnSide all rely on these two, so a change there moves the
 * mesh, the foam and the attached parts together.
 */
using System.Numerics;

namespace Zorth.Engine;

/// <summary>Builds a ship's hull from cross-sections between stern (u = -1) and bow (u = 1). Each is a closed line from the keel over the rail to the deck.</summary>
internal sealed class HullShape
{
    private readonly float m_length, m_beam, m_height, m_draught, m_flare, m_wall, m_deck, m_stripe;
    private readonly Vector2 m_bow, m_stern, m_rise, m_rake;
    private readonly ModelPaint m_keel, m_boot, m_side, m_rail, m_planks, m_team;
    private readonly ModelRules m_rules;

    public HullShape(ShapeLine line)
    {
        var l = line.Line;
        Vector2 Pair(string name, float x, float y) => l.Option(name) is { } text ? l.ParsePair(text) : new(x, y);
        m_rules = line.Rules;
        m_length = l.Option("length", 1.7f);
        m_beam = l.Option("beam", 0.72f);
        m_height = l.Option("height", 0.25f);
        m_draught = l.Option("draught", 0.16f);
        m_bow = Pair("bow", 2.4f, 1.15f);
        m_stern = Pair("stern", 5, 2);
        m_rise = Pair("rise", 0.12f, 0.03f);
        m_rake = Pair("rake", 0.16f, 0.05f);
        m_flare = l.Option("flare", 0.9f);
        m_wall = l.Option("wall", 0.035f);
        m_deck = l.Option("deck", 0.07f);
        m_stripe = l.Option("stripe", 0.095f) * line.Rules.Stripe;
        m_keel = line.PaintOption("keel", line.PaintOf("#8E2F35"));
        m_boot = line.PaintOption("boot", line.PaintOf("cream"));
        m_side = line.PaintOption("side", line.PaintOf("skin"));
        m_rail = line.PaintOption("rail", line.PaintOf("cream"));
        m_planks = line.PaintOption("planks", line.PaintOf("wood"));
        m_team = line.PaintOf("team");
        if (m_length <= 0 || m_beam <= 0 || m_height <= 0.05f || m_draught <= 0.02f)
            throw l.MakeError("a hull has a length, beam, height and draught above 0");
    }

    private float Rail(float u) => m_height + m_rise.X * MathF.Pow(MathF.Max(0, u), 2.2f) + m_rise.Y * MathF.Pow(MathF.Max(0, -u), 2);

    /// <summary>
    /// Half the width at the rail: m_beam / 2 at u = 0, and 0 at both ends. A larger X keeps the
    /// hull wide for longer. With the default measures it is 0.36 in the middle, and half way to
    /// the end still 0.35 at the stern but 0.30 at the bow.
    /// </summary>
    private float HalfBeam(float u)
    {
        var form = u > 0 ? m_bow : m_stern;
        return m_beam / 2 * MathF.Pow(MathF.Max(0, 1 - MathF.Pow(MathF.Abs(u), form.X)), 1 / form.Y);
    }

    private float Share(float u, float y) => Math.Clamp((y + m_draught) / (Rail(u) + m_draught), 0, 1);

    /// <summary>Half the width of the hull at a height.</summary>
    public float HalfWidth(float u, float y)
    {
        // This goes from 0 at the keel to 1 at the rail. The exponent below grows towards the bow,
        // up to 2.8 with the default flare, which narrows the lower hull there and leaves the rail
        // as it is.
        var full = MathF.Sqrt(MathF.Max(0, 1 - MathF.Pow(1 - Share(u, y), 2.6f)));
        return HalfBeam(u) * MathF.Pow(full, 1 + 2 * m_flare * MathF.Pow(MathF.Max(0, u), 2));
    }

    /// <summary>
    /// The rake draws the lower hull towards the middle, most strongly at the ends: with the
    /// default measures the bow lies at 0.85 at the rail, but at 0.714 at the keel.
    /// </summary>
    public float PositionAlong(float u, float y) => m_length / 2 * u * (1 - (1 - Share(u, y)) * (u > 0 ? m_rake.X : m_rake.Y) * u * u);

    /// <summary>A coordinate system on the outside of the hull at a height, with x pointing outwards; mirrored for the port side.</summary>
    public Matrix4x4 FrameOnSide(float u, float y, bool port)
    {
        const float STEP = 0.01f;
        // The y of the place stays 0, because the matrix that the caller multiplies with this
        // frame already holds the height.
        var place = new Vector3(HalfWidth(u, y), 0, PositionAlong(u, y));
        var (a, b) = (MathF.Max(-0.999f, u - STEP), MathF.Min(0.999f, u + STEP));
        var ahead = Vector3.Normalize(new Vector3(HalfWidth(b, y) - HalfWidth(a, y), 0, PositionAlong(b, y) - PositionAlong(a, y)));
        var frame = new Matrix4x4(ahead.Z, 0, -ahead.X, 0, 0, 1, 0, 0, ahead.X, 0, ahead.Z, 0, place.X, 0, place.Z, 1);
        return port ? frame * Matrix4x4.CreateScale(-1, 1, 1) : frame;
    }

    private int Stations => m_beam < 0.2f ? Math.Max(4, m_rules.Stations / 2) : m_rules.Stations;

    /// <summary>
    /// The cosine sets stations closer together towards the ends: with 8 they begin at -1, -0.92
    /// and -0.71. The last is set to exactly 1, since Section closes the hull only where u reaches
    /// 1.
    /// </summary>
    private float Station(int i) => i == Stations ? 1 : -MathF.Cos(MathF.PI * i / Stations);

    /// <summary>The outline at the waterline, for foam.</summary>
    public Vector2[] Waterline()
    {
        const float WATER = 0.03f;
        var right = Enumerable.Range(0, Stations + 1).Select(i => new Vector2(HalfWidth(Station(i), WATER), PositionAlong(Station(i), WATER))).ToArray();
        return [.. right, .. right[1..^1].Reverse().Select(p => new Vector2(-p.X, p.Y))];
    }

    public ModelPart Build(float crease)
    {
        var part = new ModelPart { Crease = crease };
        int[]? last = null;
        ModelPaint[]? paints = null;
        for (var i = 0; i <= Stations; i++)
        {
            var half = Section(Station(i));
            // The colours of the first section serve for the whole hull, so Section must give the
            // same number and order of points for each u. On the mirrored way down, a part takes
            // the colour of its lower point; hence the skipped entry. The last colour, m_keel, is
            // for the part that closes the ring.
            paints ??= [.. half.Select(p => p.Paint), .. half.Select(p => p.Paint).Reverse().Skip(1), m_keel];
            var ring = part.Add([.. half.Select(p => p.Place), .. half.Select(p => p.Place * new Vector3(-1, 1, 1)).Reverse()]);
            if (last != null)
                part.JoinRings(last, ring, segment => paints[segment]);
            last = ring;
        }
        return part;
    }

    /// <summary>One half of a cross-section, from the keel upwards. Each point has the colour of the part after it.</summary>
    private List<(Vector3 Place, ModelPaint Paint)> Section(float u)
    {
        var (rail, half) = (Rail(u), HalfBeam(u));
        if (MathF.Abs(u) >= 1)
            half = 0;
        // At both ends the hull closes: details shrink with its width, and the inside is never wider than the outside.
        var t = Math.Clamp(half / 0.04f, 0, 1);
        var bulge = t * t * (3 - 2 * t);
        // With a wall of 0.035, a half width of 0.36 leaves 0.328 inside, close to the plain
        // difference of 0.325; a half width of 0 gives 0 and not a negative value.
        var inside = half * half / (half + m_wall);
        var points = new List<(Vector3, ModelPaint)>();
        void Outside(float y, ModelPaint paint, float off = 0) =>
            points.Add((new(half == 0 ? 0 : HalfWidth(u, y) + off * bulge, y, PositionAlong(u, y)), paint));
        void Inside(float share, float y, ModelPaint paint) =>
            points.Add((new(inside * share, y, PositionAlong(u, y) * (1 - 2 * m_wall / m_length)), paint));

        var stripe = rail - 0.02f - m_stripe;
        var inner = m_side.Times(0.85f);
        var narrow = m_beam < 0.2f;
        if (m_rules.Level == ModelLevel.Far)
        {
            // From far away the section starts just above y = 0 and leaves out the keel: a narrow
            // hull has three points, a wider one five.
            Outside(0.015f, narrow ? m_team : m_side);
            if (!narrow)
                Outside(stripe, m_team);
            Outside(rail, narrow ? m_planks : m_rail, 0.016f);
            if (!narrow)
                Inside(1, rail + 0.008f, m_planks);
            Inside(0, rail - m_deck, m_planks);
            return points;
        }
        if (m_rules.Coarse || narrow)
        {
            Outside(-m_draught, m_keel);
            Outside(0.015f, m_side);
            Outside(stripe, m_team);
            Outside(rail - 0.01f, m_rail, 0.016f);
            Inside(1, rail + 0.008f, inner);
            Inside(1, rail - m_deck, m_planks);
            Inside(0, rail - m_deck, m_planks);
            return points;
        }
        Outside(-m_draught, m_keel);
        Outside(-0.6f * m_draught, m_keel);
        Outside(-0.1f * m_draught, m_keel);
        Outside(0.015f, m_boot);
        Outside(0.05f, m_side);
        Outside((0.05f + stripe) / 2, m_side);
        Outside(stripe, m_team);
        // This point and the next have almost the same height, but only the next is moved
        // outwards, which makes a ledge under the rail.
        Outside(rail - 0.02f, m_rail);
        Outside(rail - 0.018f, m_rail, 0.014f);
        Outside(rail, m_rail, 0.018f);
        Outside(rail + 0.012f, m_rail, 0.006f);
        Inside(1, rail + 0.012f, inner);
        Inside(1, rail - m_deck, m_planks);
        Inside(0.75f, rail - m_deck, m_planks.Times(0.92f));
        Inside(0.5f, rail - m_deck, m_planks);
        Inside(0.25f, rail - m_deck, m_planks.Times(0.92f));
        Inside(0, rail - m_deck, m_planks);
        return points;
    }
}
