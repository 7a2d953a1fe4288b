/*
 * Keeps a triangle mesh ready for route queries and answers them in two stages. The constructor
 * links triangles across shared sides and sorts them into a grid. FindRoute uses that grid to move
 * both ends onto the mesh, Search then runs A* from triangle to triangle and leaves its chain in
 * m_way, and Pull turns that chain into gates and tightens the route through them. The search
 * arrays, queue and lists are reused by every call, which is why two calls must not overlap.
 */
using System.Numerics;

namespace Zorth.Engine;

/// <summary>Finds short routes over triangles that share their vertices. Not thread-safe.</summary>
public sealed class NavigationMesh
{
    /// <summary>
    /// Cells along each axis, whatever the size of the mesh, so the grid has 48 * 48 = 2304 cells.
    /// </summary>
    private const int Cells = 48;

    /// <summary>
    /// These are the caller's arrays, not copies. Changing them later would contradict the
    /// neighbours and the grid, which are computed only once.
    /// </summary>
    private readonly Vector2[] m_points;
    private readonly int[] m_indices;

    /// <summary>The neighbouring triangle at each side (from vertex i to i + 1); -1 for a coast.</summary>
    private readonly int[] m_beyond;

    /// <summary>
    /// The grid's lower corner and its cells per unit of length, which differ by axis because the
    /// grid is stretched over the mesh's bounds.
    /// </summary>
    private readonly Vector2 m_min, m_perCell;
    private readonly int[][] m_cells;

    // The data of a search are valid only where m_search has its number, so they needn't be cleared.
    private readonly int[] m_search, m_from;
    /// <summary>
    /// The length of the way up to m_entry, the point where that way enters the triangle. Both are
    /// indexed by triangle and must be written together.
    /// </summary>
    private readonly float[] m_cost;
    private readonly Vector2[] m_entry;
    private readonly PriorityQueue<int, float> m_open = new();
    private readonly List<int> m_way = [];
    private readonly List<(Vector2 Left, Vector2 Right)> m_gates = [];
    private int m_number;

    public NavigationMesh(MapTriangles triangles)
    {
        (m_points, m_indices) = (triangles.Points, triangles.Indices);
        // Side s belongs to triangle s / 3, so sides and triangles convert into each other without
        // a table.
        var count = m_indices.Length / 3;
        m_beyond = new int[m_indices.Length];
        Array.Fill(m_beyond, -1);
        var sides = new Dictionary<(int, int), int>(m_indices.Length);
        for (var side = 0; side < count * 3; side++)
        {
            var (a, b) = (m_indices[side], m_indices[Next(side)]);
            // Neighbours may run along a shared side in opposite directions, so the key puts the
            // smaller vertex first. The pairing expects at most two triangles at a side, and these
            // must use the same vertex indices, not just equal positions.
            var key = a < b ? (a, b) : (b, a);
            if (!sides.TryAdd(key, side))
            {
                m_beyond[side] = sides[key] / 3;
                m_beyond[sides[key]] = side / 3;
            }
        }
        (m_search, m_from, m_cost, m_entry) = (new int[count], new int[count], new float[count], new Vector2[count]);

        m_min = m_points.Length == 0 ? default : m_points.Aggregate(Vector2.Min);
        // The lower limit keeps the division below finite when all points lie on one line.
        var size = m_points.Length == 0 ? Vector2.One : Vector2.Max(m_points.Aggregate(Vector2.Max) - m_min, new Vector2(0.01f));
        m_perCell = new Vector2(Cells) / size;
        var cells = new List<int>[Cells * Cells];
        for (var i = 0; i < cells.Length; i++)
            cells[i] = [];
        for (var t = 0; t < count; t++)
        {
            var (a, b, c) = Corners(t);
            // A triangle is entered in each cell that its bounding box touches, even where the
            // triangle itself doesn't reach. That costs some extra tests, but Find measures the
            // real distance, so the result stays right.
            var (lowX, lowY) = Cell(Vector2.Min(a, Vector2.Min(b, c)));
            var (highX, highY) = Cell(Vector2.Max(a, Vector2.Max(b, c)));
            for (var y = lowY; y <= highY; y++)
            {
                for (var x = lowX; x <= highX; x++)
                    cells[x + Cells * y].Add(t);
            }
        }
        m_cells = [.. cells.Select(cell => cell.ToArray())];
    }

    /// <summary>
    /// The side after this one in the same triangle, which is also the index of this side's second
    /// vertex: 3 leads to 4, 4 to 5, and 5 back to 3.
    /// </summary>
    private static int Next(int side) => side % 3 == 2 ? side - 2 : side + 1;

    private (Vector2 A, Vector2 B, Vector2 C) Corners(int t) => (m_points[m_indices[t * 3]], m_points[m_indices[t * 3 + 1]], m_points[m_indices[t * 3 + 2]]);

    /// <summary>
    /// Points outside the bounds get the closest cell at the border, so the result is always a
    /// valid index.
    /// </summary>
    private (int X, int Y) Cell(Vector2 p)
    {
        var at = (p - m_min) * m_perCell;
        return (Math.Clamp((int)at.X, 0, Cells - 1), Math.Clamp((int)at.Y, 0, Cells - 1));
    }

    /// <summary>
    /// Positive if b points to the left of a, with x to the right and y up; 0 if they are parallel.
    /// The tests for sides and turns below depend on this sign.
    /// </summary>
    private static float Cross(Vector2 a, Vector2 b) => a.X * b.Y - a.Y * b.X;

    /// <summary>Finds the triangle at a point. If there is none, moves the point to the nearest one.</summary>
    private int Find(ref Vector2 p)
    {
        var (x, y) = Cell(p);
        var (best, nearest, least) = (-1, p, float.MaxValue);
        // Searches rings of cells until no nearer triangle is possible.
        for (var ring = 0; ring < Cells; ring++)
        {
            // Cells in this ring are at least ring - 1 whole cells away, measured by the shorter
            // cell side. With cells of 0.5 by 0.8, ring 4 can't hold anything nearer than 1.5, so
            // the loop ends there if the best squared distance is below 2.25. The check for reach
            // > 0 is needed since ring 0 gives a negative reach, whose square would be positive.
            var reach = (ring - 1) / MathF.Max(m_perCell.X, m_perCell.Y);
            if (best >= 0 && reach > 0 && reach * reach > least)
                break;
            for (var j = Math.Max(y - ring, 0); j <= Math.Min(y + ring, Cells - 1); j++)
            {
                for (var i = Math.Max(x - ring, 0); i <= Math.Min(x + ring, Cells - 1); i++)
                {
                    // The loops cover the whole square, but its inner cells were searched in
                    // earlier rings.
                    if (Math.Max(Math.Abs(i - x), Math.Abs(j - y)) != ring)
                        continue;
                    foreach (var t in m_cells[i + Cells * j])
                    {
                        var on = Nearest(t, p);
                        var distance = Vector2.DistanceSquared(on, p);
                        if (distance < least)
                            (best, nearest, least) = (t, on, distance);
                        // The point lies on this triangle, so it stays unchanged.
                        if (distance == 0)
                            return t;
                    }
                }
            }
        }
        p = nearest;
        return best;
    }

    private Vector2 Nearest(int t, Vector2 p)
    {
        var (a, b, c) = Corners(t);
        // The sign of the area makes the three tests work for either winding. Points on a side
        // count as inside.
        var turn = MathF.Sign(Cross(b - a, c - a));
        if (turn * Cross(b - a, p - a) >= 0 && turn * Cross(c - b, p - b) >= 0 && turn * Cross(a - c, p - c) >= 0)
            return p;
        var (ab, bc, ca) = (OnSide(a, b, p), OnSide(b, c, p), OnSide(c, a, p));
        var (x, y, z) = (Vector2.DistanceSquared(ab, p), Vector2.DistanceSquared(bc, p), Vector2.DistanceSquared(ca, p));
        return x <= y && x <= z ? ab : y <= z ? bc : ca;
    }

    /// <summary>
    /// Projects p onto the side and clamps to its ends; a side without length gives its only point.
    /// </summary>
    private static Vector2 OnSide(Vector2 a, Vector2 b, Vector2 p)
    {
        var ab = b - a;
        var length = ab.LengthSquared();
        return length == 0 ? a : a + ab * Math.Clamp(Vector2.Dot(p - a, ab) / length, 0, 1);
    }

    /// <summary>Writes the corners of a route into the list, with start and end. Returns false and doesn't change the list if there is no route.</summary>
    public bool FindRoute(Vector2 from, Vector2 to, List<Vector2> corners)
    {
        // A NaN or an infinity in any coordinate makes the sum non-finite, so one test covers all
        // four.
        if (!float.IsFinite(from.X + from.Y + to.X + to.Y) || m_indices.Length == 0)
            return false;
        var (start, end) = (from, to);
        var first = Find(ref start);
        var last = Find(ref end);
        if (!Search(first, last, start, end))
            return false;
        corners.Clear();
        // The list begins with the caller's own point, even if the search started from a moved
        // one, but ends with the moved end.
        corners.Add(from);
        Pull(start, end, corners);
        if (corners[^1] != end)
            corners.Add(end);
        return true;
    }

    /// <summary>
    /// A* over triangles, with the straight distance to the end as the estimate. The cost runs
    /// through one chosen point for each side, so the chain is a good one but not provably the
    /// shortest.
    /// </summary>
    private bool Search(int first, int last, Vector2 start, Vector2 end)
    {
        // A new number makes all entries of earlier searches count as unvisited. The first search
        // has number 1, so the zeros in a new array are never taken for valid.
        m_number++;
        m_open.Clear();
        (m_search[first], m_from[first], m_cost[first], m_entry[first]) = (m_number, -1, 0, start);
        m_open.Enqueue(first, 0);
        while (m_open.TryDequeue(out var t, out var priority))
        {
            if (t == last)
            {
                m_way.Clear();
                // The links lead from the last triangle back to the first, whose -1 ends the loop,
                // so the list must be reversed.
                for (; t >= 0; t = m_from[t])
                    m_way.Add(t);
                m_way.Reverse();
                return true;
            }
            // The queue can't lower a priority, so a triangle is queued again when a cheaper way
            // is found. Its older entries are dropped here; the margin keeps rounding from
            // dropping a valid one.
            if (priority > m_cost[t] + Vector2.Distance(m_entry[t], end) + 0.001f)
                continue;
            for (var side = t * 3; side < t * 3 + 3; side++)
            {
                var next = m_beyond[side];
                if (next < 0)
                    continue;
                // The route enters the next triangle at the point of the side that is nearest to the direct way.
                var gate = Through(m_points[m_indices[side]], m_points[m_indices[Next(side)]], m_entry[t], end);
                var cost = m_cost[t] + Vector2.Distance(m_entry[t], gate);
                if (m_search[next] == m_number && cost >= m_cost[next])
                    continue;
                (m_search[next], m_from[next], m_cost[next], m_entry[next]) = (m_number, t, cost, gate);
                m_open.Enqueue(next, cost + Vector2.Distance(gate, end));
            }
        }
        return false;
    }

    /// <summary>
    /// Cuts the side with the line from one point to the other and clamps the result to the side.
    /// For a side from (0,0) to (4,0) and a start at (1,-1), the target (1,1) gives the share 0.25
    /// and so (1,0), while (9,1) gives 1.25, which becomes the end (4,0).
    /// </summary>
    private static Vector2 Through(Vector2 a, Vector2 b, Vector2 from, Vector2 to)
    {
        var way = to - from;
        var side = b - a;
        var turn = Cross(way, side);
        // The way runs along the side, so there is no single crossing to compute.
        if (MathF.Abs(turn) < 1e-9f)
            return (a + b) / 2;
        return a + side * Math.Clamp(Cross(a - from, way) / turn, 0, 1);
    }

    /// <summary>Shortens the route through the triangles like a string that is pulled tight, and writes its corners.</summary>
    private void Pull(Vector2 start, Vector2 end, List<Vector2> corners)
    {
        m_gates.Clear();
        for (var i = 0; i + 1 < m_way.Count; i++)
        {
            var side = m_way[i] * 3;
            // The search passed through one of this triangle's sides to reach the next, so the
            // loop ends within its three sides.
            while (m_beyond[side] != m_way[i + 1])
                side++;
            var (a, b) = (m_points[m_indices[side]], m_points[m_indices[Next(side)]]);
            var (x, y, z) = Corners(m_way[i]);
            // The triangle's middle lies behind the traveller, which tells left from right. With a
            // = (0,0), b = (1,0) and the middle at (0.5,1), the way leads towards negative y, so b
            // is on the left.
            m_gates.Add(Cross(b - a, (x + y + z) / 3 - a) > 0 ? (b, a) : (a, b));
        }
        // A last gate without width makes the end pass the same tests as any corner.
        m_gates.Add((end, end));
        var apex = start;
        var (left, right) = (start, start);
        var (leftAt, rightAt) = (-1, -1);
        for (var i = 0; i < m_gates.Count; i++)
        {
            var (newLeft, newRight) = m_gates[i];
            // The right edge may only move inwards. If it would cross the left edge, the string
            // bends around the left corner, which becomes the new apex. The left edge is treated
            // as its mirror image below.
            if (Cross(right - apex, newRight - apex) >= 0)
            {
                if (apex == right || Cross(left - apex, newRight - apex) < 0)
                {
                    (right, rightAt) = (newRight, i);
                }
                else
                {
                    Turn(left, leftAt, ref i);
                    continue;
                }
            }
            if (Cross(left - apex, newLeft - apex) <= 0)
            {
                if (apex == left || Cross(right - apex, newLeft - apex) > 0)
                {
                    (left, leftAt) = (newLeft, i);
                }
                else
                {
                    Turn(right, rightAt, ref i);
                }
            }
        }

        void Turn(Vector2 corner, int at, ref int i)
        {
            if (corners[^1] != corner)
                corners.Add(corner);
            // Both edges collapse onto the new apex, and the loop goes back to the gate of that
            // corner, since later gates were judged from the old apex.
            apex = left = right = corner;
            leftAt = rightAt = i = at;
        }
    }
}
