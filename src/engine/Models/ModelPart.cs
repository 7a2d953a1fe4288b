using System.Numerics;

namespace Zorth.Engine;

/// <summary>A closed shape of a model: vertices that its triangles share, and a colour for each triangle.</summary>
internal sealed class ModelPart
{
    private const float Grid = 1e5f;

    public readonly record struct Face(int A, int B, int C, ModelPaint Paint);

    private readonly Dictionary<(long, long, long), int> m_known = [];
    private readonly HashSet<(int, int)> m_edges = [];

    public List<Vector3> Points { get; } = [];
    public List<Face> Faces { get; } = [];

    /// <summary>The angle in degrees between neighbouring triangles below which their edge looks smooth.</summary>
    public float Crease { get; init; } = 42;

    /// <summary>Adds a vertex and returns its index. A vertex that exists at this position is used again, so that shapes are closed.</summary>
    public int Add(Vector3 point)
    {
        static long Cell(float x) => (long)MathF.Round(x * Grid);
        var key = (Cell(point.X), Cell(point.Y), Cell(point.Z));
        if (!m_known.TryGetValue(key, out var number))
        {
            m_known.Add(key, number = Points.Count);
            Points.Add(point);
        }
        return number;
    }

    public int[] Add(IEnumerable<Vector3> points) => [.. points.Select(Add)];

    public void AddTriangle(int a, int b, int c, ModelPaint paint)
    {
        if (a == b || b == c || c == a)
            return;
        Faces.Add(new(a, b, c, paint));
        m_edges.Add((a, b));
        m_edges.Add((b, c));
        m_edges.Add((c, a));
    }

    private bool IsUsed(int a, int b) => m_edges.Contains((a, b)) || m_edges.Contains((b, a));

    public void AddQuad(int a, int b, int c, int d, ModelPaint paint)
    {
        // Use the shorter diagonal, unless both sides of a shape that narrows to an edge would get the same one.
        var first = Vector3.DistanceSquared(Points[a], Points[c]) <= Vector3.DistanceSquared(Points[b], Points[d]) * 1.0001f;
        if (first ? IsUsed(a, c) : IsUsed(b, d))
            first = !first;
        if (first)
        {
            AddTriangle(a, b, c, paint);
            AddTriangle(a, c, d, paint);
        }
        else
        {
            AddTriangle(a, b, d, paint);
            AddTriangle(b, c, d, paint);
        }
    }

    /// <summary>Joins two closed rings of the same length.</summary>
    public void JoinRings(int[] first, int[] second, Func<int, ModelPaint> paint)
    {
        for (var i = 0; i < first.Length; i++)
        {
            var next = (i + 1) % first.Length;
            AddQuad(first[i], first[next], second[next], second[i], paint(i));
        }
    }

    public void JoinRings(int[] first, int[] second, ModelPaint paint) => JoinRings(first, second, _ => paint);

    /// <summary>Joins several rings into a closed shape.</summary>
    public void Closed(List<int[]> rings, ModelPaint paint)
    {
        CloseRing(rings[0], paint, true);
        for (var i = 1; i < rings.Count; i++)
            JoinRings(rings[i - 1], rings[i], paint);
        CloseRing(rings[^1], paint, false);
    }

    /// <summary>Closes a convex ring with a strip of triangles, which gets better shading than a fan.</summary>
    /// <param name="start">Whether the ring is the start of its shape and not the end.</param>
    public void CloseRing(int[] ring, ModelPaint paint, bool start)
    {
        var (low, high) = (0, ring.Length - 1);
        for (var turn = false; high - low > 1; turn = !turn)
        {
            var third = turn ? ring[high - 1] : ring[low + 1];
            Closing(ring[low], third, ring[high], paint, start);
            if (turn)
                high--;
            else
                low++;
        }
    }

    /// <summary>Closes a ring of any outline, which is given in two dimensions.</summary>
    public void CloseFlatRing(int[] ring, IReadOnlyList<Vector2> outline, ModelPaint paint, bool start)
    {
        foreach (var (a, b, c) in EarClipping.Cut(outline))
            Closing(ring[a], ring[b], ring[c], paint, start);
    }

    private void Closing(int a, int b, int c, ModelPaint paint, bool start)
    {
        if (start)
            AddTriangle(a, c, b, paint);
        else
            AddTriangle(a, b, c, paint);
    }

    public void Place(Matrix4x4 matrix)
    {
        for (var i = 0; i < Points.Count; i++)
            Points[i] = Vector3.Transform(Points[i], matrix);
    }

    public ModelPart Copy(Matrix4x4 matrix)
    {
        var copy = new ModelPart { Crease = Crease };
        copy.Points.AddRange(Points);
        copy.Faces.AddRange(Faces);
        copy.Place(matrix);
        return copy;
    }

    /// <summary>Splits triangles until no edge is longer than this. Each edge is split in the same way for both of its triangles, so no gaps appear.</summary>
    public ModelPart Cut(float longest)
    {
        var cut = new ModelPart { Crease = Crease };
        cut.Points.AddRange(Points);
        var middles = new Dictionary<(int, int), int>();
        int? Middle(int a, int b)
        {
            if (Vector3.DistanceSquared(cut.Points[a], cut.Points[b]) <= longest * longest)
                return null;
            var key = (Math.Min(a, b), Math.Max(a, b));
            if (!middles.TryGetValue(key, out var middle))
            {
                middles.Add(key, middle = cut.Points.Count);
                cut.Points.Add((cut.Points[a] + cut.Points[b]) / 2);
            }
            return middle;
        }
        var left = new Stack<Face>(Faces);
        while (left.TryPop(out var face))
        {
            // Split the longest edge first, so that the triangles keep good proportions.
            var (a, b, c) = (face.A, face.B, face.C);
            var (ab, bc, ca) = (Vector3.DistanceSquared(cut.Points[a], cut.Points[b]), Vector3.DistanceSquared(cut.Points[b], cut.Points[c]), Vector3.DistanceSquared(cut.Points[c], cut.Points[a]));
            if (bc > ab && bc >= ca)
                (a, b, c) = (b, c, a);
            else if (ca > ab && ca > bc)
                (a, b, c) = (c, a, b);
            if (Middle(a, b) is { } middle)
            {
                left.Push(face with { A = a, B = middle, C = c });
                left.Push(face with { A = middle, B = b, C = c });
            }
            else
                cut.Faces.Add(face);
        }
        return cut;
    }

    /// <summary>Makes all triangles face outwards.</summary>
    public void TurnOutwards()
    {
        double volume = 0;
        var origin = Points.Count > 0 ? Points[0] : default;
        foreach (var face in Faces)
            volume += Vector3.Dot(Points[face.A] - origin, Vector3.Cross(Points[face.B] - origin, Points[face.C] - origin));
        if (volume >= 0)
            return;
        for (var i = 0; i < Faces.Count; i++)
            Faces[i] = Faces[i] with { B = Faces[i].C, C = Faces[i].B };
    }

    public float Area => Faces.Sum(f => Vector3.Cross(Points[f.B] - Points[f.A], Points[f.C] - Points[f.A]).Length() / 2);

    /// <summary>How visible the part is: its mean area on the screen, seen from all sides and a little above. Team colours count one and a half times.</summary>
    public float ComputeVisibility()
    {
        float worth = 0;
        foreach (var face in Faces)
        {
            var v = Vector3.Cross(Points[face.B] - Points[face.A], Points[face.C] - Points[face.A]);
            var seen = (MathF.Abs(0.42f * v.Y + 0.9f * v.X) + MathF.Abs(0.42f * v.Y + 0.9f * v.Z)) / 8;
            worth += face.Paint.Team ? 1.5f * seen : seen;
        }
        return worth;
    }
}
