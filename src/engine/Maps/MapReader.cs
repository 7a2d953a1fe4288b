/*
 * Builds a map from the text of its file. The static method checks that a single "map" stands at
 * the top and hands it to a new reader, which walks the lines below it. Groups are collected on
 * the way down, and a line within them is read once for each combination of their copies, with its
 * places and headings transformed. The results gather in the lists of the reader, which therefore
 * serves for one map only. At the end these lists, the field's edge and the geometry make the
 * finished map.
 */
using System.Numerics;

namespace Zorth.Engine;

/// <summary>Reads a map file line by line. Groups repeat the lines below them, rotated or mirrored.</summary>
public sealed class MapReader
{
    /// <summary>
    /// The length aimed at for the straight pieces of curved coasts and of the field's round
    /// corners.
    /// </summary>
    private const float Piece = 1.3f;
    private const float BuoyDistance = 6;
    private static readonly string[] s_modes = ["elimination", "deathmatch", "point", "flags", "alone"];

    private readonly List<MapCoast> m_coasts = [];
    /// <summary>
    /// Index 0 is the left side and 1 the right one. Each list holds one start at most, since a
    /// second one is refused.
    /// </summary>
    private readonly List<MapStart>[] m_starts = [[], []];
    private readonly List<MapArea>[] m_flags = [[], []];
    private readonly List<MapArea>[] m_returns = [[], []];
    private readonly List<MapSpawnPoint> m_alone = [];
    private readonly List<Vector2> m_last = [];
    private readonly List<MapArea> m_rings = [];
    private readonly List<Vector2> m_safe = [];
    private readonly List<MapModel> m_models = [];
    private readonly List<MapNode> m_nodes = [];
    /// <summary>
    /// Holds if the file has no "waves" line. A "waves" line without drift gets another drift, (0,
    /// 1.17).
    /// </summary>
    private MapWaves m_waves = new(0, 0.11f, new(1, 0.6f));
    private string m_light = "day", m_stone = LandPaint.Usual;

    /// <summary>The transformation of one copy in a group: first mirrored, then rotated clockwise.</summary>
    private readonly record struct Copy(double Cos, double Sin, bool Mirrored, float Turn)
    {
        public static readonly Copy None = new(1, 0, false, 0);

        /// <summary>
        /// Part 1 of 4 has cosine 0 and sine 1, so (0, 1) becomes (1, 0) and heading 0 becomes 90:
        /// clockwise from +z to +x.
        /// </summary>
        public static Copy Turned(int part, int parts)
        {
            var angle = 2 * Math.PI * part / parts;
            return new(Math.Cos(angle), Math.Sin(angle), false, 360f * part / parts);
        }

        /// <summary>
        /// Flips x only, so a copy lands on the other side and heading 30 becomes 330.
        /// </summary>
        public static readonly Copy Mirror = new(1, 0, true, 0);

        public (double X, double Z) Of(double x, double z)
        {
            if (Mirrored)
                x = -x;
            return (x * Cos + z * Sin, z * Cos - x * Sin);
        }

        /// <summary>
        /// The remainder keeps the sign of its left operand, so -30 stays -30 at first; adding 360
        /// and taking it again gives 330.
        /// </summary>
        public float Heading(float heading) => (((Mirrored ? -heading : heading) + Turn) % 360 + 360) % 360;
    }

    public static MapFile Read(string file, string text)
    {
        var lines = RecipeLine.Read(file, text);
        if (lines.Count != 1 || lines[0].Word != "map")
            throw new RecipeException(file, lines.Count > 1 ? lines[1].Number : 1, "a map file holds one \"map\", all else stands below it");
        return new MapReader().Read(lines[0]);
    }

    private MapFile Read(RecipeLine map)
    {
        if (map.Values.Length != 1)
            throw map.MakeError("a map has one name");
        var field = map.ParseNumbers(map.Option("field") ?? throw map.MakeError("the map has no field=half width,half height,corner"), 3, 3);
        // A corner may be as large as the smaller half of the field, where two arcs meet without a
        // straight line between them; 0 gives a plain rectangle.
        if (field[0] <= 0 || field[1] <= 0 || field[2] < 0 || field[2] > MathF.Min(field[0], field[1]))
            throw map.MakeError("the field's corners don't fit into it");
        var modes = map.Option("modes")?.Split(',') ?? [];
        foreach (var mode in modes)
        {
            if (!s_modes.Contains(mode))
                throw map.MakeError($"unknown mode \"{mode}\"");
        }
        // Comes after "field" and "modes" have been asked for, as these would otherwise count as
        // unread.
        map.CheckUnreadOptions();
        foreach (var line in map.Lines)
            ReadLine(line, []);

        var edge = EdgeOf(field[0], field[1], field[2]);
        MapCoast[] coasts = [.. m_coasts];
        // Places A, B become A, B, B. An empty list has no last place to repeat and stays empty.
        if (m_safe.Count > 0)
            m_safe.Add(m_safe[^1]);
        // The geometry gets the same array that the map keeps as its coasts, so their indices
        // agree. Coasts that cross themselves are reported here.
        return new(new MapGeometry(edge, coasts, map))
        {
            Name = map.Values[0],
            HalfWidth = field[0],
            HalfHeight = field[1],
            Corner = field[2],
            Modes = modes,
            Waves = m_waves,
            Light = m_light,
            Stone = m_stone,
            Coasts = coasts,
            Starts = [.. m_starts.Select(s => s.Count > 0 ? s[0] : (MapStart?)null)],
            Flags = [.. m_flags.Select(f => f.Count > 0 ? f[0] : (MapArea?)null)],
            RespawnAreas = [.. m_returns.Select(r => r.ToArray())],
            FreeForAllStarts = [.. m_alone],
            LastCircles = [.. m_last],
            Rings = [.. m_rings],
            Safe = [.. m_safe],
            Models = [.. m_models],
            Nodes = [.. m_nodes],
            Edge = edge,
            Buoys = [.. Along(edge, BuoyDistance).Where(b => !m_coasts.Exists(c => Outlines.Contains(c.Points, b)))],
        };
    }

    /// <summary>Reads one line for each copy that the groups above it make. The transformation of the inner group is applied first.</summary>
    private void ReadLine(RecipeLine line, Copy[][] groups)
    {
        if (line.Word == "group")
        {
            Copy[] copies;
            if (line.Values is ["mirror"] && line.Options.Count == 0)
                copies = [Copy.None, Copy.Mirror];
            else if (line.Values.Length == 0 && line.Options.Count == 1 && line.Options.ContainsKey("turn"))
            {
                // With turn=3 the copies stand at 0, 120 and 240 degrees; the first one is the
                // line as written.
                var parts = line.IntOption("turn", 1, 2, 100);
                copies = [.. Enumerable.Range(0, parts).Select(i => Copy.Turned(i, parts))];
            }
            else
                throw line.MakeError("a group has either turn=n or mirror");
            // The inner group is appended last, which is why the repetition starts at the end of
            // the array.
            foreach (var deeper in line.Lines)
                ReadLine(deeper, [.. groups, copies]);
            return;
        }
        line.CheckNoLinesBelow();
        Repeat(line, groups, groups.Length - 1, []);
        // Only after the copies have been read is it known which options were used.
        line.CheckUnreadOptions();
    }

    /// <summary>
    /// Goes from the innermost group outwards and appends one copy per level, so the copies end up
    /// in the order in which they are applied. A line within turn=4 within mirror is read 8 times;
    /// without groups the level starts at -1 and it is read once, with no copies.
    /// </summary>
    private void Repeat(RecipeLine line, Copy[][] groups, int level, Copy[] copies)
    {
        if (level < 0)
        {
            ReadCopy(line, copies);
            return;
        }
        foreach (var copy in groups[level])
            Repeat(line, groups, level - 1, [.. copies, copy]);
    }

    private static Vector2 Place(double x, double z, Copy[] copies)
    {
        foreach (var copy in copies)
            (x, z) = copy.Of(x, z);
        // Rounding waits until the last copy has been applied, so that errors don't add up over
        // nested groups.
        return new(Rounded(x), Rounded(z));
    }

    private static Vector2 Place(Vector2 place, Copy[] copies) => Place(place.X, place.Y, copies);

    /// <summary>
    /// Without copies the heading stays as written, so -90 is not turned into 270.
    /// </summary>
    private static float Heading(float heading, Copy[] copies)
    {
        foreach (var copy in copies)
            heading = copy.Heading(heading);
        return heading;
    }

    /// <summary>Rounds to a thousandth, so that all machines get the same result.</summary>
    private static float Rounded(double number) => (float)(Math.Round(number * 1000) / 1000 + 0.0);

    /// <summary>
    /// Runs once per copy and parses the line anew each time. A rule such as one start per side
    /// thus also counts the copies of a single line.
    /// </summary>
    private void ReadCopy(RecipeLine line, Copy[] copies)
    {
        var values = line.Values;
        void Expect(int count, string form)
        {
            if (values.Length != count)
                throw line.MakeError($"expected: {line.Word} {form}");
        }
        // Takes the place after its transformation, so that one line in a mirror group serves both
        // sides. At x = 0 no side can be chosen.
        int Side(Vector2 place) => place.X < 0 ? 0 : place.X > 0 ? 1 : throw line.MakeError("this belongs to a side, but lies in the middle");
        // The radius needs no transformation, since turning and mirroring keep lengths.
        MapArea Area(string form)
        {
            Expect(2, form);
            return new(Place(line.ParsePair(values[0]), copies), line.ParseNumber(values[1]));
        }

        switch (line.Word)
        {
            case "coast":
                ReadCoast(line, copies);
                break;
            case "isle":
                ReadIsle(line, copies);
                break;
            case "start":
                Expect(2, "x,z heading");
                var start = Place(line.ParsePair(values[0]), copies);
                var starts = m_starts[Side(start)];
                // A line in a mirror group fills both sides; a further copy or line for either of
                // them fails here.
                if (starts.Count > 0)
                    throw line.MakeError("this side has its start already");
                starts.Add(new(start, Heading(line.ParseNumber(values[1]), copies), line.Option("gap", 4.5f)));
                break;
            case "back":
                var back = Area("x,z r");
                m_returns[Side(back.Place)].Add(back);
                break;
            case "flag":
                var flag = Area("x,z r");
                var flags = m_flags[Side(flag.Place)];
                if (flags.Count > 0)
                    throw line.MakeError("this side has its flag already");
                flags.Add(flag);
                break;
            case "ring":
                m_rings.Add(Area("x,z r"));
                break;
            case "alone":
                Expect(2, "x,z heading");
                m_alone.Add(new(Place(line.ParsePair(values[0]), copies), Heading(line.ParseNumber(values[1]), copies)));
                break;
            case "last":
                Expect(1, "x,z");
                m_last.Add(Place(line.ParsePair(values[0]), copies));
                break;
            case "safe":
                Expect(1, "x,z");
                m_safe.Add(Place(line.ParsePair(values[0]), copies));
                break;
            case "waves":
                Expect(1, "height");
                m_waves = new(line.ParseNumber(values[0]), line.Option("scale", 0.11f), line.Option("drift") is { } drift ? line.ParsePair(drift) : new(0, 1.17f));
                break;
            case "light":
                Expect(1, "name");
                m_light = values[0];
                break;
            case "stone":
                Expect(1, "name");
                m_stone = LandPaint.Names.Contains(values[0]) ? values[0] : throw line.MakeError($"there is no stone \"{values[0]}\", only {string.Join(", ", LandPaint.Names)}");
                break;
            case "use":
                Expect(2, "model x,z");
                var scale = line.Option("scale") is { } size ? ModelScale.Read(line, size) : Vector3.One;
                var turn = Heading(line.Option("turn", 0), copies);
                // Whatever is neither scale nor turn counts as a colour. Asking for the values
                // through Option marks them as read for the check that follows the copies.
                var colours = line.Options.Where(o => o.Key is not "scale" and not "turn").Select(o => $"{o.Key}={line.Option(o.Key)}");
                m_models.Add(new(values[0], Place(line.ParsePair(values[1]), copies), turn, scale, string.Join(' ', colours)));
                break;
            case "node":
                Expect(3, "Name x,z,y heading");
                // The file gives x, z and then the height, so "3,8,2" becomes the vector (3, 2,
                // 8). The height is not changed by groups.
                var n = line.ParseTriple(values[1]);
                var place = Place(n.X, n.Y, copies);
                m_nodes.Add(new(values[0], new(place.X, n.Z, place.Y), Heading(line.ParseNumber(values[2]), copies)));
                break;
            default:
                throw line.MakeError($"a map knows no \"{line.Word}\"");
        }
    }

    private static CoastKind Kind(RecipeLine line) => line.Values.Length == 0 ? throw line.MakeError("what kind of coast?") : line.Values[0] switch
    {
        "cliff" => CoastKind.Cliff,
        "beach" => CoastKind.Beach,
        "rock" => CoastKind.Rock,
        "reef" => CoastKind.Reef,
        var other => throw line.MakeError($"unknown kind of coast \"{other}\""),
    };

    /// <summary>
    /// Curved coasts and isles both end here, where their points are transformed, rounded and put
    /// into the form that the geometry expects.
    /// </summary>
    private void AddCoast(RecipeLine line, IEnumerable<(double X, double Z)> points, Copy[] copies)
    {
        var kind = Kind(line);
        var corners = new List<Vector2>();
        foreach (var (x, z) in points)
        {
            var corner = Place(x, z, copies);
            // Points may coincide after rounding. One that equals its predecessor or the first
            // corner is dropped, as the line closes by itself.
            if (corners.Count == 0 || corner != corners[^1] && corner != corners[0])
                corners.Add(corner);
        }
        if (corners.Count < 3)
            throw line.MakeError("a coast has three corners at least");
        // Mirroring reverses the direction of a line, and files may draw it either way, so the
        // anticlockwise order is made here, after the copies.
        if (Outlines.Area(corners) < 0)
            corners.Reverse();
        var height = line.Option("height", kind switch { CoastKind.Cliff => 4.5f, CoastKind.Beach => 4, CoastKind.Rock => 2.2f, _ => 0.15f });
        m_coasts.Add(new(kind, [.. corners], height, line.IntOption("seed", 1), line.Option("palms", 5), line.Option("bushes", 3), line.Option("trees", 4)));
    }

    /// <summary>
    /// Draws a smooth closed curve through the given points. The first value is the kind of coast,
    /// so the points begin at the second one.
    /// </summary>
    private void ReadCoast(RecipeLine line, Copy[] copies)
    {
        var through = line.Values.Skip(1).Select(line.ParsePair).ToArray();
        if (through.Length < 3)
            throw line.MakeError("expected: coast kind x,z x,z x,z …");
        var points = new List<(double, double)>();
        for (var i = 0; i < through.Length; i++)
        {
            // Wraps around at both ends: with 5 points, -1 is the last one and 5 the first, which
            // closes the curve smoothly.
            Vector2 At(int number) => through[(number + through.Length) % through.Length];
            var (a, b, c, d) = (At(i - 1), At(i), At(i + 1), At(i + 2));
            // Points 4 units apart give 4 pieces, with t at 0, 0.25, 0.5 and 0.75. The end is left
            // out, since the next stretch begins with it.
            var pieces = Math.Max(1, (int)Math.Ceiling(Vector2.Distance(b, c) / Piece));
            for (var piece = 0; piece < pieces; piece++)
            {
                var t = (double)piece / pieces;
                points.Add((Curve(a.X, b.X, c.X, d.X, t), Curve(a.Y, b.Y, c.Y, d.Y, t)));
            }
        }
        AddCoast(line, points, copies);
    }

    /// <summary>
    /// A Catmull-Rom curve, which is b at t = 0 and c at t = 1; a and d only shape the bend. For 0,
    /// 1, 2, 3 the middle is 1.5.
    /// </summary>
    private static double Curve(double a, double b, double c, double d, double t) =>
        0.5 * (2 * b + (c - a) * t + (2 * a - 5 * b + 4 * c - d) * t * t + (3 * b - a - 3 * c + d) * t * t * t);

    private void ReadIsle(RecipeLine line, Copy[] copies)
    {
        if (line.Values.Length != 3)
            throw line.MakeError("expected: isle kind x,z r");
        var middle = line.ParsePair(line.Values[1]);
        var radius = line.ParseNumber(line.Values[2]);
        if (radius is <= 0 or > 100)
            throw line.MakeError("an isle's radius lies between 0 and 100");
        // The root splits the stretch between both axes: long=4 doubles the length and halves the
        // width, so the ratio is 4 and the area stays the same.
        double rough = line.Option("rough", 0.15f), seed = line.IntOption("seed", 1), stretch = Math.Sqrt(line.Option("long", 1));
        var (sin, cos) = Math.SinCos(line.Option("turn", 0) * Math.PI / 180);
        // A radius of 3 gives 15 corners, about 1.26 apart; small isles still get 9.
        var count = Math.Max(9, (int)Math.Round(5 * radius));
        AddCoast(line, Enumerable.Range(0, count).Select(i =>
        {
            var angle = 2 * Math.PI * i / count;
            // The waves fit 2, 3 and 5 times into the circle, so the outline closes without a
            // jump. The seed only shifts them, and the sum stays below 1.1, so rough=0.15 changes
            // the radius by less than 17 percent.
            var r = radius * (1 + rough * (0.5 * Math.Sin(2 * angle + seed) + 0.35 * Math.Sin(3 * angle + 2.1 * seed) + 0.25 * Math.Sin(5 * angle + 3.7 * seed)));
            var (ahead, right) = (r * Math.Cos(angle) * stretch, r * Math.Sin(angle) / stretch);
            // Ahead is +z at turn 0 and right is +x, so the corners run clockwise; AddCoast
            // reverses them.
            return (middle.X + ahead * sin + right * cos, middle.Y + ahead * cos - right * sin);
        }), copies);
    }

    /// <summary>The points of the field's edge: a rectangle with round corners, anticlockwise.</summary>
    private static Vector2[] EdgeOf(float width, float height, float corner)
    {
        var points = new List<Vector2>();
        // A corner of 4 has an arc of 6.28 and gets 5 pieces. A corner of 0 still gets one, whose
        // two equal points are merged below.
        var pieces = Math.Max(1, (int)Math.Ceiling(corner * Math.PI / 2 / Piece));
        for (var quarter = 0; quarter < 4; quarter++)
        {
            // The signs choose the middle of the arc for each quarter, in the order (+,+), (-,+),
            // (-,-), (+,-), which keeps the edge anticlockwise.
            var (right, up) = (quarter is 0 or 3 ? 1 : -1, quarter is 0 or 1 ? 1 : -1);
            for (var piece = 0; piece <= pieces; piece++)
            {
                var (sin, cos) = Math.SinCos((quarter + (double)piece / pieces) * Math.PI / 2);
                var point = new Vector2(Rounded(right * (width - corner) + corner * cos), Rounded(up * (height - corner) + corner * sin));
                if (points.Count == 0 || point != points[^1] && point != points[0])
                    points.Add(point);
            }
        }
        return [.. points];
    }

    /// <summary>Points that are evenly spread along a closed line, about so far apart.</summary>
    private static IEnumerable<Vector2> Along(Vector2[] line, float distance)
    {
        var length = line.Select((p, i) => Vector2.Distance(p, line[(i + 1) % line.Length])).Sum();
        // Fits a whole number of steps into the line: a length of 100 at distance 6 gives 17 steps
        // of 5.88, so no odd gap remains where the line closes.
        var step = length / MathF.Max(1, MathF.Round(length / distance));
        var left = step / 2;
        for (var i = 0; i < line.Length; i++)
        {
            var (a, b) = (line[i], line[(i + 1) % line.Length]);
            var piece = Vector2.Distance(a, b);
            // What is left of a step carries over to the next edge, so the spacing also holds
            // around corners. An edge without length yields nothing, which avoids a division by
            // zero.
            for (; left < piece; left += step)
                yield return Vector2.Lerp(a, b, left / piece);
            left -= piece;
        }
    }
}
