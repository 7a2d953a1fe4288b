/*
 * Expands a recipe into placed mesh parts, named nodes and the waterlines of hulls. Build makes a
 * new builder and calls Expand for each line in order. Expand calls itself for groups and used
 * models, handing down a matrix and a group key, and gives other lines to ExpandPart, which
 * collects their parts in m_groups. Copies turns one place into all places of a line. Choose runs
 * last, as it compares complete groups. The order of lines matters, because "along" needs a hull
 * from an earlier line.
 */
using System.Numerics;

namespace Zorth.Engine;

/// <summary>Builds the parts of a model at one level of detail, with its copies and the models that it uses.</summary>
internal sealed class ModelBuilder
{
    private const int Deepest = 12;
    /// <summary>
    /// These options place a used model as a whole. Expand keeps them out of the scope that it
    /// enters, since it and Copies apply them from outside.
    /// </summary>
    private static readonly string[] s_copies = ["turn", "scale", "row", "circle", "along", "mirror"];

    /// <summary>Parts that are kept or left out together at low levels of detail.</summary>
    private sealed class Group
    {
        public List<ModelPart> Parts { get; } = [];

        /// <summary>The priority: 2 for the hull, 1 for parts that the recipe marks to be kept, 0 for others.</summary>
        public int Rank { get; set; }
    }

    private readonly Func<string, ModelRecipe?> m_find;
    private readonly ModelRules m_rules;
    private readonly Dictionary<string, Group> m_groups = [];
    private readonly List<ModelNode> m_nodes = [];
    private readonly List<Vector2[]> m_feet = [];
    /// <summary>
    /// The first hull stays here for the whole build, even if it comes from a used model; later
    /// hulls do not replace it.
    /// </summary>
    private HullShape? m_hull;

    private ModelBuilder(Func<string, ModelRecipe?> find, ModelRules rules)
    {
        m_find = find;
        m_rules = rules;
    }

    public sealed record Result(List<ModelPart> Parts, ModelNode[] Nodes, Vector2[][] Feet);

    public static Result Build(ModelRecipe model, ModelScope scope, ModelLevel level, Func<string, ModelRecipe?> find)
    {
        var builder = new ModelBuilder(find, ModelRules.For(level));
        foreach (var line in model.Line.Lines)
            builder.Expand(line, scope, Matrix4x4.Identity, "", false, 0);
        return new(builder.Choose(), [.. builder.m_nodes], [.. builder.m_feet]);
    }

    private static Vector3 SizeOf(Matrix4x4 m) => new(
        new Vector3(m.M11, m.M12, m.M13).Length(), new Vector3(m.M21, m.M22, m.M23).Length(), new Vector3(m.M31, m.M32, m.M33).Length());

    private void Expand(RecipeLine line, ModelScope scope, Matrix4x4 parent, string group, bool whole, int depth)
    {
        // Groups and used models both add to the depth, and depth 12 is still accepted. Without
        // this limit, a model that uses itself would recurse until the stack overflows.
        if (depth > Deepest)
            throw line.MakeError("models that use each other without an end");
        // Each line adds itself to the key, so its parts are chosen separately from those of other
        // lines, but together with all their copies. Inside a model marked as whole the key no
        // longer grows, so its parts share the group of the line that uses it.
        if (!whole)
            group += $"{line.File}:{line.Number}/";
        var turns = line.Option("turn") is { } turn ? line.ParseTriple(turn) * (MathF.PI / 180) : default;
        // The left factor acts first: scale, then turn, then the line's place, its copies, and
        // last the parent.
        var shape = Matrix4x4.CreateScale(line.Option("scale") is { } scale ? ModelScale.Read(line, scale) : Vector3.One)
            * Matrix4x4.CreateFromYawPitchRoll(turns.Y, turns.X, turns.Z);

        switch (line.Word)
        {
            case "node":
                if (line.Values.Length != 2)
                    throw line.MakeError("expected: node Name x,z,y");
                foreach (var copy in Copies(line, shape * Matrix4x4.CreateTranslation(line.ParseTriple(line.Values[1]))))
                    m_nodes.Add(new(line.Values[0], WithoutSize(copy * parent)));
                break;
            case "group":
                var middle = Matrix4x4.CreateTranslation(line.ParseTriple(line.Values.FirstOrDefault() ?? throw line.MakeError("a group without a place")));
                foreach (var copy in Copies(line, shape * middle))
                {
                    foreach (var deeper in line.Lines)
                        Expand(deeper, scope, copy * parent, group, whole, depth + 1);
                }
                line.CheckUnreadOptions();
                return;
            case "use":
                if (line.Values.Length < 2)
                    throw line.MakeError("expected: use model x,y,z");
                var model = m_find(line.Values[0]) ?? throw line.MakeError($"unknown model \"{line.Values[0]}\"");
                var inner = scope.Enter(model, line, line.Options.Where(o => !s_copies.Contains(o.Key)));
                foreach (var copy in Copies(line, shape * Matrix4x4.CreateTranslation(line.ParseTriple(line.Values[1]))))
                {
                    foreach (var deeper in model.Line.Lines)
                        Expand(deeper, inner, copy * parent, group, whole || model.Whole, depth + 1);
                }
                break;
            default:
                ExpandPart(line, new(line, scope, m_rules, SizeOf(shape * parent)), shape, parent, group);
                line.CheckUnreadOptions();
                break;
        }
        line.CheckNoLinesBelow();
    }

    private void ExpandPart(RecipeLine line, ShapeLine part, Matrix4x4 shape, Matrix4x4 parent, string group)
    {
        var rank = part.Has("keep") ? 1 : 0;
        // The points of these shapes are given in the group's coordinates, so they rotate about its origin; other shapes rotate about their own position.
        var turnsAboutGroup = line.Word is "rod" or "tube" or "cloth" or "hull";
        ModelPart[] shapes;
        switch (line.Word)
        {
            case "box":
                shapes = [.. BoxShape.Build(part)];
                break;
            case "lathe":
                shapes = [TurnedShape.BuildLathe(part)];
                break;
            case "rod":
                shapes = [TurnedShape.BuildRod(part)];
                break;
            case "ball":
                shapes = [TurnedShape.BuildBall(part)];
                break;
            case "ring":
                shapes = [TurnedShape.BuildRing(part)];
                break;
            case "tube":
                shapes = [BentShape.BuildTube(part)];
                break;
            case "loft":
                shapes = [BentShape.BuildLoft(part)];
                break;
            case "plate":
                shapes = [FlatShape.BuildPlate(part)];
                break;
            case "cloth":
                shapes = [FlatShape.BuildCloth(part)];
                break;
            case "hull":
                var hull = new HullShape(part);
                shapes = [hull.Build(part.Crease(50))];
                m_hull ??= hull;
                rank = 2;
                // Each copy of the hull adds its own waterline in the model's coordinates. The
                // height 0.03 must match the one at which Waterline measures.
                foreach (var copy in Copies(line, shape))
                    m_feet.Add([.. hull.Waterline().Select(p => Vector3.Transform(new(p.X, 0.03f, p.Y), copy * parent)).Select(p => new Vector2(p.X, p.Z))]);
                break;
            default:
                throw line.MakeError($"a model knows no \"{line.Word}\"");
        }
        // One coordinate that is NaN or infinite is enough to make the sum so, for instance after
        // an edge of length 0 was normalized.
        if (shapes.Any(s => s.Points.Exists(p => !float.IsFinite(p.X + p.Y + p.Z))))
            throw line.MakeError("these measures make no shape");
        if (!m_groups.TryGetValue(group, out var parts))
            m_groups.Add(group, parts = new());
        parts.Rank = Math.Max(parts.Rank, rank);
        var place = turnsAboutGroup ? shape : shape * Matrix4x4.CreateTranslation(line.ParseTriple(part.Measures[0]));
        foreach (var copy in Copies(line, place))
        {
            foreach (var one in shapes)
            {
                var placed = one.Copy(copy * parent);
                // Mirroring reverses the sense of the faces, so they can be turned only after the
                // copy has its final matrix.
                placed.TurnOutwards();
                parts.Parts.Add(placed);
            }
        }
    }

    private static Matrix4x4 WithoutSize(Matrix4x4 m)
    {
        // This keeps the direction of z, makes y perpendicular to it and derives x from both.
        // Mirroring is therefore lost along with the size: a node mirrored in x keeps its
        // directions, and one mirrored in z is turned half round.
        var ahead = Vector3.Normalize(new(m.M31, m.M32, m.M33));
        var up = new Vector3(m.M21, m.M22, m.M23);
        up = Vector3.Normalize(up - ahead * Vector3.Dot(up, ahead));
        var right = Vector3.Cross(up, ahead);
        return new(right.X, right.Y, right.Z, 0, up.X, up.Y, up.Z, 0, ahead.X, ahead.Y, ahead.Z, 0, m.M41, m.M42, m.M43, 1);
    }

    /// <summary>All positions of a line's copies: in rows, in circles, along the hull, and mirrored.</summary>
    private IEnumerable<Matrix4x4> Copies(RecipeLine line, Matrix4x4 place)
    {
        // Each option multiplies the places found so far, in the order below: a row of 3, a circle
        // of 4 and a mirror make 24. The steps act after the line's own place, so rows follow the
        // axes of the parent, and circles and mirrors work about its origin.
        IEnumerable<Matrix4x4> places = [place];
        if (line.Option("row") is { } row)
        {
            var n = line.ParseNumbers(row, 4, 4);
            places = places.SelectMany(_ => Enumerable.Range(0, Count(line, n[0])), (p, i) => p * Matrix4x4.CreateTranslation(i * new Vector3(n[1], n[2], n[3])));
        }
        if (line.Option("circle") is { } circle)
        {
            var n = line.ParseNumbers(circle, 1, 2);
            var start = n.Length > 1 ? n[1] : 0;
            // The angles are in degrees and leave out the full turn, which would repeat the first
            // copy: 4 copies stand at 0, 90, 180 and 270 from the start.
            places = places.SelectMany(_ => Enumerable.Range(0, Count(line, n[0])), (p, i) => p * Matrix4x4.CreateRotationY((start + 360 * i / n[0]) * MathF.PI / 180));
        }
        if (line.Option("along") is { } along)
        {
            var n = line.ParseNumbers(along, 3, 3);
            var hull = m_hull ?? throw line.MakeError("\"along\" needs a hull above it");
            var count = Count(line, n[2]);
            // Copies come in pairs, one for each side, as i / 2 is an integer division: 3 copies
            // from -0.5 to 0.5 get u = -0.5, -0.5, 0, 0, 0.5, 0.5. A single copy stands at n[0],
            // where Max prevents a division by 0. M42 is the height that the place already has.
            places = places.SelectMany(_ => Enumerable.Range(0, 2 * count), (p, i) =>
                p * hull.FrameOnSide(n[0] + (n[1] - n[0]) * (i / 2) / Math.Max(1, count - 1), p.M42, i % 2 == 1));
        }
        var mirror = line.Values.Contains("mirror") ? "x" : line.Option("mirror");
        if (mirror is not (null or "x" or "z" or "xz"))
            throw line.MakeError("mirror is left and right, =z or =xz");
        if (mirror?.Contains('x') == true)
            places = places.SelectMany(_ => (float[])[1, -1], (p, side) => p * Matrix4x4.CreateScale(side, 1, 1));
        if (mirror?.Contains('z') == true)
            places = places.SelectMany(_ => (float[])[1, -1], (p, side) => p * Matrix4x4.CreateScale(1, 1, side));
        return places;
    }

    /// <summary>
    /// A fraction such as 2.5 is an error and is not rounded, as is anything outside 1 to 200.
    /// </summary>
    private static int Count(RecipeLine line, float n) =>
        n is >= 1 and <= 200 && n == MathF.Floor(n) ? (int)n : throw line.MakeError($"{n} copies");

    /// <summary>Chooses the parts to draw. Near the camera these are all; further away the hull, marked parts, and then those that are most visible for their number of triangles.</summary>
    private List<ModelPart> Choose()
    {
        if (!m_rules.Coarse)
            return [.. m_groups.Values.SelectMany(g => g.Parts)];
        var left = m_rules.Limit(m_nodes.Exists(n => n.Name == "Muzzle"));
        var chosen = new HashSet<Group>();
        var groups = m_groups.Values.Select(group =>
        {
            var triangles = group.Parts.Sum(p => p.Faces.Count);
            return (Group: group, Triangles: triangles, Worth: group.Parts.Sum(p => p.ComputeVisibility()));
        });
        // Dividing by the square root favours cheap groups without ruling out large ones: a
        // visibility of 4 with 100 triangles counts as 0.4, but 3 with 25 as 0.6.
        foreach (var (group, triangles, worth) in groups.OrderByDescending(g => g.Group.Rank).ThenByDescending(g => g.Worth / MathF.Sqrt(g.Triangles)))
        {
            // A model that has only small parts keeps at least one.
            if (chosen.Count > 0 && (triangles > left || worth < m_rules.MinVisibility && group.Rank == 0))
                continue;
            // A group that does not fit is passed over, and smaller ones after it may still be
            // taken. The first is taken at any size; if that brings the rest below 0, no other
            // group follows.
            left -= triangles;
            chosen.Add(group);
        }
        // Going through m_groups again returns the parts in the order of that dictionary and not
        // in the order of choice.
        return [.. m_groups.Values.Where(chosen.Contains).SelectMany(g => g.Parts)];
    }
}
