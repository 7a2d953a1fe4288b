using System.Numerics;

namespace Zorth.Rules.Walls;

/// <summary>The coasts of a map: the edges of its sailable water, sorted into the cells of a square grid so that near ones are found quickly.</summary>
public sealed class NavMeshData
{
    /// <summary>Width of the tiles that maps are built from; their shared borders are no walls.</summary>
    private const float Tile = 7.68f;

    private const float SameLine = 0.0001f;

    private readonly CollisionEdge[]?[] m_buckets;

    public int GridWidth { get; }

    public PlaneVector Min { get; private set; }

    public PlaneVector Max { get; private set; }

    public PlaneVector InvDimensions { get; private set; }

    /// <summary>How many cells contain edges; 0 if there is no data.</summary>
    public int Occupied { get; private set; }

    /// <summary>The walls, each once.</summary>
    public IReadOnlyList<CollisionEdge> Edges { get; }

    private NavMeshData(int gridSize, List<CollisionEdge> edges)
    {
        GridWidth = gridSize;
        m_buckets = new CollisionEdge[gridSize * gridSize][];
        Edges = edges;
        if (edges.Count == 0)
            return;
        (Min, Max) = (edges[0].Start, edges[0].Start);
        foreach (var edge in edges)
        {
            Min = PlaneVector.Min(Min, PlaneVector.Min(edge.Start, edge.End));
            Max = PlaneVector.Max(Max, PlaneVector.Max(edge.Start, edge.End));
        }
        Max += PlaneVector.one;
        Min -= PlaneVector.one;
        InvDimensions = new PlaneVector(1 / (Max.x - Min.x), 1 / (Max.y - Min.y));
        var lists = new List<CollisionEdge>?[gridSize * gridSize];
        foreach (var edge in edges)
            File(edge, lists);
        for (var i = 0; i < lists.Length; i++)
        {
            m_buckets[i] = lists[i]?.ToArray();
            Occupied += lists[i] != null ? 1 : 0;
        }
    }

    /// <summary>The edges that may cross a cell of the grid.</summary>
    public ReadOnlySpan<CollisionEdge> Bucket(int x, int y) => m_buckets[x * GridWidth + y];

    public Coord CellOf(PlaneVector p) =>
        new((int)(InvDimensions.x * ((p.x - Min.x) * GridWidth)), (int)(InvDimensions.y * ((p.y - Min.y) * GridWidth)));

    /// <summary>Finds the coasts in the triangles of the sailable water: the edges that only one triangle has. Vertices may be moved a little to meet.</summary>
    public static NavMeshData CreateFromTriangulation(Vector3[] vertices, ReadOnlySpan<int> indices, int gridSize)
    {
        MeshUtil.FixDuplicates(vertices);
        var interior = new Dictionary<CollisionEdge, bool>(indices.Length);
        for (var i = 0; i + 2 < indices.Length; i += 3)
        {
            for (var side = 0; side < 3; side++)
            {
                var edge = CollisionEdge.Between(vertices[indices[i + side]], vertices[indices[i + (side + 1) % 3]]);
                interior[edge] = interior.ContainsKey(edge);
            }
        }
        FixHoles(interior);
        return new NavMeshData(gridSize, [.. interior.Where(e => !e.Value).Select(e => e.Key)]);
    }

    /// <summary>Marks edges where two tiles meet without shared vertices as interior: they are no coast.</summary>
    private static void FixHoles(Dictionary<CollisionEdge, bool> interior)
    {
        var alongZ = new List<CollisionEdge>();
        var alongX = new List<CollisionEdge>();
        foreach (var (edge, inside) in interior)
        {
            if (inside)
                continue;
            if (MathF.Abs(edge.Start.x - edge.End.x) < SameLine)
            {
                if (OnBorder(edge.Start.x))
                    alongZ.Add(edge);
            }
            else if (MathF.Abs(edge.Start.y - edge.End.y) < SameLine && OnBorder(edge.Start.y))
            {
                alongX.Add(edge);
            }
        }
        foreach (var a in alongZ)
        {
            foreach (var b in alongZ)
            {
                if (a != b && MathF.Abs(a.Start.x - b.Start.x) < SameLine && Overlap(a.Start.y, a.End.y, b.Start.y, b.End.y))
                    interior[a] = interior[b] = true;
            }
        }
        foreach (var a in alongX)
        {
            foreach (var b in alongX)
            {
                if (a != b && MathF.Abs(a.Start.y - b.Start.y) < SameLine && Overlap(a.Start.x, a.End.x, b.Start.x, b.End.x))
                    interior[a] = interior[b] = true;
            }
        }

        static bool OnBorder(float at) => MathF.Abs(at) % Tile is < 0.005f or > 7.675f;

        static bool Overlap(float a0, float a1, float b0, float b1) =>
            !(MathF.Max(a0, a1) < MathF.Min(b0, b1)) && !(MathF.Min(a0, a1) > MathF.Max(b0, b1));
    }

    /// <summary>Adds an edge to the cells along its line, with some cells to both sides so that a circle near it always finds it.</summary>
    private void File(in CollisionEdge edge, List<CollisionEdge>?[] lists)
    {
        var (x0, y0) = CellOf(edge.Start);
        var (x1, y1) = CellOf(edge.End);
        var (dx, dy) = (Math.Abs(x1 - x0), Math.Abs(y1 - y0));
        var (sx, sy) = (x0 < x1 ? 1 : -1, y0 < y1 ? 1 : -1);
        var err = dx - dy;
        var width = (dx + dy == 0 ? 1 : MathF.Sqrt((float)dx * dx + (float)dy * dy)) * 1.5f;
        while (true)
        {
            Add(edge, x0, y0);
            var (e2, x2) = (err, x0);
            if (2 * e2 >= -dx)
            {
                var e = e2 + dy;
                for (var y2 = y0; e < width && (y1 != y2 || dx > dy); e += dx)
                {
                    y2 += sy;
                    if (Inside(x0, y2))
                        Add(edge, x0, y2);
                }
                if (x0 == x1)
                    return;
                err -= dy;
                x0 += sx;
            }
            if (2 * e2 <= dy)
            {
                for (var e = dx - e2; e < width && (x1 != x2 || dx < dy); e += dy)
                {
                    x2 += sx;
                    if (Inside(x2, y0))
                        Add(edge, x2, y0);
                }
                if (y0 == y1)
                    return;
                err += dx;
                y0 += sy;
            }
        }

        bool Inside(int x, int y) => x >= 0 && x < GridWidth && y >= 1 && y < GridWidth;

        void Add(in CollisionEdge edge, int x, int y) => (lists[x * GridWidth + y] ??= []).Add(edge);
    }
}
