/*
 * Finds places on the water and ways across it. The constructor welds the corners, turns all
 * triangles the same way round, links neighbours across shared edges and sorts the triangles into
 * a grid; the later steps and the searches rely on that order and winding. FindRoute moves both
 * ends onto the water, searches from triangle to triangle, and hands the edges crossed to Pull,
 * which makes the corners of the way from them. In the 2D vectors, Y stands for the world's Z.
 */
using System.Numerics;

namespace Zorth.Engine;

/// <summary>The water on which ships sail, as triangles on the plane y = 0, and ways across it.</summary>
public sealed class NavigationMesh
{
    /// <summary>
    /// One entry for each edge, numbered by the place of its first corner in Indices: the triangle
    /// on the other side, or -1 at the shore.
    /// </summary>
    private readonly int[] m_neighbours;
    private readonly Vector2[] m_middles;
    /// <summary>
    /// The triangles whose bounding box touches a grid cell, so Find tests only those of one cell.
    /// </summary>
    private readonly Dictionary<(int, int), List<int>> m_cells = [];
    private const float CellSize = 8;

    public NavigationMesh(ReadOnlySpan<Vector2> points, ReadOnlySpan<int> indices)
    {
        // Corners that lie on each other are one, else neighbours don't know each other.
        var known = new Dictionary<(int, int), int>();
        var vertices = new List<Vector3>();
        var welded = new int[points.Length];
        for (var i = 0; i < points.Length; i++)
        {
            // Rounds to steps of 1/500: X values of 1.0004 and 1.0007 both give 500 and so can
            // share a vertex. The first point with a key sets the position.
            var key = ((int)MathF.Round(points[i].X * 500), (int)MathF.Round(points[i].Y * 500));
            if (!known.TryGetValue(key, out welded[i]))
            {
                known[key] = welded[i] = vertices.Count;
                vertices.Add(new Vector3(points[i].X, 0, points[i].Y));
            }
        }
        Vertices = [.. vertices];
        var triangles = new List<int>();
        for (var i = 0; i + 2 < indices.Length; i += 3)
        {
            var (a, b, c) = (welded[indices[i]], welded[indices[i + 1]], welded[indices[i + 2]]);
            // Welding can collapse a thin triangle; it would have an edge from a corner to itself.
            if (a == b || b == c || c == a)
                continue;
            // All fronts look up.
            triangles.AddRange(Side(At(a), At(b), At(c)) > 0 ? [a, c, b] : [a, b, c]);
        }
        Indices = [.. triangles];
        m_neighbours = new int[Indices.Length];
        Array.Fill(m_neighbours, -1);
        m_middles = new Vector2[Indices.Length / 3];
        var edges = new Dictionary<(int, int), int>();
        for (var i = 0; i < Indices.Length; i++)
        {
            // The third corner joins back to the first: for i = 5 the edge runs from corner 5 to
            // corner 3.
            var (a, b) = (Indices[i], Indices[i / 3 * 3 + (i + 1) % 3]);
            // With equal winding, two neighbours run along their shared edge in opposite
            // directions, hence the swapped key. If edges 2 and 4 meet, edge 4 gets triangle 0 and
            // edge 2 gets triangle 1.
            if (edges.Remove((b, a), out var other))
                (m_neighbours[i], m_neighbours[other]) = (other / 3, i / 3);
            else
                edges[(a, b)] = i;
        }
        for (var t = 0; t < m_middles.Length; t++)
        {
            var (a, b, c) = (At(Indices[t * 3]), At(Indices[t * 3 + 1]), At(Indices[t * 3 + 2]));
            m_middles[t] = (a + b + c) / 3;
            var (min, max) = (Vector2.Min(a, Vector2.Min(b, c)) / CellSize, Vector2.Max(a, Vector2.Max(b, c)) / CellSize);
            // Floor is needed below zero: -3 / 8 belongs to cell -1, but a plain cast would give
            // 0.
            for (var x = (int)MathF.Floor(min.X); x <= (int)MathF.Floor(max.X); x++)
            {
                for (var y = (int)MathF.Floor(min.Y); y <= (int)MathF.Floor(max.Y); y++)
                {
                    if (!m_cells.TryGetValue((x, y), out var cell))
                        m_cells[(x, y)] = cell = [];
                    cell.Add(t);
                }
            }
        }
    }

    public NavigationMesh(MapTriangles triangles) : this(triangles.Points, triangles.Indices) { }

    /// <summary>That of the loaded map.</summary>
    public static NavigationMesh? Current { get; set; }

    public Vector3[] Vertices { get; }

    public int[] Indices { get; }

    private Vector2 At(int vertex) => new(Vertices[vertex].X, Vertices[vertex].Z);

    /// <summary>
    /// Twice the signed area of a, b, p: positive if p lies left of the line from a to b, with X to
    /// the right and Y up. For (0,0), (1,0), (0,1) it is 1.
    /// </summary>
    private static float Side(Vector2 a, Vector2 b, Vector2 p) => (b.X - a.X) * (p.Y - a.Y) - (b.Y - a.Y) * (p.X - a.X);

    public bool Contains(Vector3 place) => Find(new Vector2(place.X, place.Z)) >= 0;

    private int Find(Vector2 place)
    {
        if (!m_cells.TryGetValue(((int)MathF.Floor(place.X / CellSize), (int)MathF.Floor(place.Y / CellSize)), out var cell))
            return -1;
        foreach (var t in cell)
        {
            var (a, b, c) = (At(Indices[t * 3]), At(Indices[t * 3 + 1]), At(Indices[t * 3 + 2]));
            // The inside is where no side is positive, because of the winding set in the
            // constructor. The tolerance lets places on an edge count.
            if (Side(a, b, place) <= 1e-4f && Side(b, c, place) <= 1e-4f && Side(c, a, place) <= 1e-4f)
                return t;
        }
        return -1;
    }

    /// <summary>The nearest place on the water within reach; null if there is none.</summary>
    public Vector3? Nearest(Vector3 place, float reach = 10)
    {
        var point = new Vector2(place.X, place.Z);
        return FindNear(ref point, reach) >= 0 ? new Vector3(point.X, 0, point.Y) : null;
    }

    /// <summary>
    /// Returns the triangle and moves place onto the shore if it lies outside. With nothing within
    /// reach it returns -1 and leaves place as it was.
    /// </summary>
    private int FindNear(ref Vector2 place, float reach)
    {
        if (Find(place) is >= 0 and var inside)
            return inside;
        var (found, best, nearest) = (-1, reach * reach, place);
        for (var i = 0; i < Indices.Length; i++)
        {
            // From outside, the nearest water lies on the shore, so inner edges can be skipped.
            if (m_neighbours[i] >= 0)
                continue;
            var (a, b) = (At(Indices[i]), At(Indices[i / 3 * 3 + (i + 1) % 3]));
            var along = b - a;
            var on = a + along * Math.Clamp(Vector2.Dot(place - a, along) / along.LengthSquared(), 0, 1);
            if (Vector2.DistanceSquared(on, place) is var distance && distance < best)
                (found, best, nearest) = (i / 3, distance, on);
        }
        place = nearest;
        return found;
    }

    /// <summary>
    /// The shortest way from one place to another, the first corner being the start. Places beside the water count as the nearest on it.
    /// False if no water joins them; then the way leads as near as it gets.
    /// </summary>
    public bool FindRoute(Vector3 from, Vector3 to, List<Vector3> corners)
    {
        corners.Clear();
        var (start, end) = (new Vector2(from.X, from.Z), new Vector2(to.X, to.Z));
        var (first, last) = (FindNear(ref start, 10), FindNear(ref end, 10));
        // An end more than 10 from the water gives false with no corners at all.
        if (first < 0 || last < 0)
            return false;
        var cost = new Dictionary<int, float> { [first] = 0 };
        // How the search came into each triangle: from which one, through which of that one's
        // edges, and at which point. The costs are measured to this point.
        var entry = new Dictionary<int, (int From, int Edge, Vector2 At)> { [first] = (-1, -1, start) };
        var open = new PriorityQueue<int, float>();
        open.Enqueue(first, 0);
        var closed = new HashSet<int>();
        var nearest = first;
        while (open.TryDequeue(out var t, out _))
        {
            // A triangle is queued again whenever its cost falls; the later copies are dropped
            // here.
            if (!closed.Add(t))
                continue;
            if (t == last)
                break;
            // Remembers the triangle to head for if the last one can't be reached.
            if (Vector2.DistanceSquared(m_middles[t], end) < Vector2.DistanceSquared(m_middles[nearest], end))
                nearest = t;
            for (var e = t * 3; e < t * 3 + 3; e++)
            {
                var next = m_neighbours[e];
                if (next < 0 || closed.Contains(next))
                    continue;
                var (a, b) = (At(Indices[e]), At(Indices[t * 3 + (e + 1) % 3]));
                var at = entry[t].At;
                // The point of the door nearest to the straight way keeps detours through fat triangles small.
                var door = Vector2.Lerp(a, b, Math.Clamp(Crossing(a, b, at, end), 0.02f, 0.98f));
                var sum = cost[t] + Vector2.Distance(at, door);
                if (cost.TryGetValue(next, out var old) && old <= sum)
                    continue;
                cost[next] = sum;
                entry[next] = (t, e, door);
                // The straight distance still to go is added to the order only, not to the stored
                // cost, so triangles towards the goal come first.
                open.Enqueue(next, sum + Vector2.Distance(door, end));
            }
        }
        var reached = closed.Contains(last);
        if (!reached)
            (last, end) = (nearest, m_middles[nearest]);
        var doors = new List<(Vector2 Left, Vector2 Right)>();
        // Walks back from the goal; only the first triangle has no From. Each edge belongs to the
        // triangle being left, so its first corner is on the left when crossing it.
        for (var t = last; entry[t].From >= 0; t = entry[t].From)
        {
            var e = entry[t].Edge;
            doors.Add((At(Indices[e]), At(Indices[e / 3 * 3 + (e + 1) % 3])));
        }
        doors.Reverse();
        // The goal is a door without width, which also gives Pull at least one door when both ends
        // share a triangle.
        doors.Add((end, end));
        Pull(start, doors, corners);
        return reached;
    }

    private static float Crossing(Vector2 a, Vector2 b, Vector2 from, Vector2 to)
    {
        var (da, db) = (Side(from, to, a), Side(from, to, b));
        // If the line crosses the door, this is the share of the way from a to b: sides 3 and -1
        // give 3 / 4. Otherwise it picks the end nearer the line.
        return da * db < 0 ? da / (da - db) : MathF.Abs(da) < MathF.Abs(db) ? 0 : 1;
    }

    /// <summary>Pulls the way tight through its doors, so that it turns at corners only.</summary>
    private static void Pull(Vector2 start, List<(Vector2 Left, Vector2 Right)> doors, List<Vector3> corners)
    {
        corners.Add(new Vector3(start.X, 0, start.Y));
        // The funnel from apex to left and right holds the directions that pass straight through
        // the doors so far. Each door may only narrow it.
        var (apex, left, right) = (start, doors[0].Left, doors[0].Right);
        var (leftAt, rightAt) = (0, 0);
        for (var i = 1; i < doors.Count; i++)
        {
            var (newLeft, newRight) = doors[i];
            if (Side(apex, right, newRight) >= 0)
            {
                // Right after a turn the funnel has no width, so the next door's side is taken
                // untested. Otherwise a right side that crosses the left one means that the way
                // must bend round the left corner.
                if (apex == right || Side(apex, left, newRight) < 0)
                    (right, rightAt) = (newRight, i);
                else
                {
                    Turn(left, leftAt);
                    continue;
                }
            }
            if (Side(apex, left, newLeft) <= 0)
            {
                if (apex == left || Side(apex, right, newLeft) > 0)
                    (left, leftAt) = (newLeft, i);
                else
                    Turn(right, rightAt);
            }

            void Turn(Vector2 corner, int at)
            {
                if (corner != apex)
                    corners.Add(new Vector3(corner.X, 0, corner.Y));
                apex = left = right = corner;
                // Setting i resumes the loop at the door after the one that gave the corner, as
                // the doors passed since must be tested again from the new apex.
                leftAt = rightAt = i = at;
            }
        }
        var end = doors[^1].Left;
        var last = new Vector3(end.X, 0, end.Y);
        // Doesn't repeat a last corner that is already the goal, but a way that ends where it
        // starts still gets two corners.
        if (corners[^1] != last || corners.Count == 1)
            corners.Add(last);
    }
}
