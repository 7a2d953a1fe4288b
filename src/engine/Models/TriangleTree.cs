/*
 * Sorts triangles into nested boxes so that a ray can skip whole groups whose box it misses. The
 * constructor computes a box per triangle, and Split recursively reorders m_order and appends
 * nodes, with Part choosing where to divide. Afterwards the corners are copied in leaf order, so a
 * leaf is a plain range of m_corners. Blocks and Hit both walk the nodes through Seek, the one
 * stopping at any hit, the other going on to the nearest. Nothing is changed after construction,
 * so several threads can search at once.
 */
using System.Numerics;
using System.Runtime.CompilerServices;

namespace Zorth.Engine;

/// <summary>A bounding volume hierarchy of triangles, which finds hits of rays quickly.</summary>
internal sealed class TriangleTree
{
    private const int Leaf = 4;

    /// <summary>The number of positions that are tried for splitting a box.</summary>
    private const int Slices = 16;

    /// <summary>
    /// Limits the tree so that the stack of 64 in Seek suffices, which needs at most one entry more
    /// than the depth. With 1,048,576 triangles still together at depth 36, 18 halvings reach
    /// leaves of 4: depth 54, or 55 entries.
    /// </summary>
    private const int Deepest = 36;

    private readonly record struct Box(Vector3 Min, Vector3 Max)
    {
        public Box(Vector3 point) : this(point, point) { }

        /// <summary>
        /// An inside-out box, the neutral start for With: joined with any box, it gives that box.
        /// </summary>
        public static Box None => new(new(float.MaxValue), new(float.MinValue));

        public Vector3 Middle => (Min + Max) / 2;

        /// <summary>
        /// Half the surface of the box. It serves for comparing costs, where the factor doesn't
        /// matter.
        /// </summary>
        public float Surface => Max - Min is var size ? size.X * size.Y + size.Y * size.Z + size.Z * size.X : 0;

        public Box With(in Box other) => new(Vector3.MinNative(Min, other.Min), Vector3.MaxNative(Max, other.Max));
    }

    private struct Node
    {
        public Vector3 Min, Max;

        /// <summary>The first triangle of a leaf, else the right child; the left one follows its parent.</summary>
        public int First;
        /// <summary>
        /// The number of triangles of a leaf; 0 marks an inner node.
        /// </summary>
        public int Count;
    }

    private readonly Vector3[] m_corners;
    /// <summary>
    /// Triangle numbers, rearranged while splitting so that each node covers a continuous range.
    /// The boxes stay in the given order and are reached through it.
    /// </summary>
    private readonly int[] m_order;
    private readonly List<Node> m_nodes = [];

    /// <summary>Builds the tree for triangles, given as three vertices each.</summary>
    public TriangleTree(Vector3[] corners)
    {
        var count = corners.Length / 3;
        m_order = new int[count];
        if (count > 0)
        {
            var boxes = new Box[count];
            for (var i = 0; i < count; i++)
            {
                m_order[i] = i;
                boxes[i] = new Box(corners[3 * i]).With(new Box(corners[3 * i + 1])).With(new Box(corners[3 * i + 2]));
            }
            Split(boxes, 0, count, 0);
        }
        // Stored in the order of the leaves, as one vertex and two edges each.
        m_corners = new Vector3[3 * count];
        for (var i = 0; i < count; i++)
        {
            var triangle = 3 * m_order[i];
            m_corners[3 * i] = corners[triangle];
            m_corners[3 * i + 1] = corners[triangle + 1] - corners[triangle];
            m_corners[3 * i + 2] = corners[triangle + 2] - corners[triangle];
        }
    }

    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    private void Split(Box[] boxes, int from, int to, int depth)
    {
        var (all, middles) = (Box.None, Box.None);
        for (var i = from; i < to; i++)
        {
            ref readonly var box = ref boxes[m_order[i]];
            all = all.With(box);
            middles = middles.With(new Box(box.Middle));
        }
        var number = m_nodes.Count;
        // The node is added before its children, which puts the left child directly after it. It
        // starts as a leaf; where the right child begins is known only once the whole left branch
        // is written, so an inner node is replaced at the end.
        m_nodes.Add(new() { Min = all.Min, Max = all.Max, First = from, Count = to - from });
        if (to - from <= Leaf)
            return;
        // In very deep branches the triangles are simply halved, so that the depth is limited.
        var half = depth < Deepest ? Part(boxes, from, to, middles) : (from + to) / 2;
        Split(boxes, from, half, depth + 1);
        var right = m_nodes.Count;
        Split(boxes, half, to, depth + 1);
        m_nodes[number] = m_nodes[number] with { First = right, Count = 0 };
    }

    /// <summary>Splits triangles into two groups, so that rays have to test as few as possible, and returns the start of the second one.</summary>
    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    private int Part(Box[] boxes, int from, int to, in Box middles)
    {
        var size = middles.Max - middles.Min;
        var axis = size.X >= size.Y && size.X >= size.Z ? 0 : size.Y >= size.Z ? 1 : 2;
        var half = (from + to) / 2;
        // All middles coincide, so no position can separate them, and the scale below would divide
        // by zero.
        if (size[axis] <= 0)
            return half;
        var (low, scale) = (middles.Min[axis], Slices / size[axis]);
        Span<Box> slices = stackalloc Box[Slices];
        Span<int> counts = stackalloc int[Slices];
        slices.Fill(Box.None);
        for (var i = from; i < to; i++)
        {
            ref readonly var box = ref boxes[m_order[i]];
            // A middle at the upper end would land in slice 16, hence the limit. With low 0 and
            // size 8 the scale is 2: a middle at 3 falls in slice 6, one at 8 in slice 15.
            var slice = Math.Min((int)((box.Middle[axis] - low) * scale), Slices - 1);
            slices[slice] = slices[slice].With(box);
            counts[slice]++;
        }
        Span<float> costs = stackalloc float[Slices];
        var (side, count) = (Box.None, 0);
        // A ray hits a box about in proportion to its surface, so a group costs its count times
        // its surface. This pass from the top stores the cost of slices i and up; the next one
        // adds that of the slices below i.
        for (var i = Slices - 1; i > 0; i--)
        {
            side = side.With(slices[i]);
            count += counts[i];
            costs[i] = count * side.Surface;
        }
        (side, count) = (Box.None, 0);
        var (least, best) = (float.MaxValue, 0);
        for (var i = 1; i < Slices; i++)
        {
            side = side.With(slices[i - 1]);
            count += counts[i - 1];
            var cost = costs[i] + count * side.Surface;
            // Splits that leave one side empty are no progress and are passed over.
            if (cost < least && count > 0 && count < to - from)
                (least, best) = (cost, i);
        }
        var next = from;
        for (var i = from; i < to; i++)
        {
            // Must compute the slice just as above, or the groups would differ from those whose
            // cost was measured. Triangles of lower slices are swapped to the front.
            if (Math.Min((int)((boxes[m_order[i]].Middle[axis] - low) * scale), Slices - 1) >= best)
                continue;
            (m_order[next], m_order[i]) = (m_order[i], m_order[next]);
            next++;
        }
        // If no split was found, halving ensures that both groups have triangles.
        return next > from && next < to ? next : half;
    }

    /// <summary>
    /// Whether anything lies on the ray nearer than the length, which is measured in multiples of
    /// the direction, as in Hit.
    /// </summary>
    public bool Blocks(Vector3 from, Vector3 direction, float length) => Seek(from, direction, length, false) != null;

    /// <summary>The distance to the nearest triangle that a ray hits, and whether it is the front; null if there is none.</summary>
    public (float Way, bool Front)? Hit(Vector3 from, Vector3 direction, float length) => Seek(from, direction, length, true);

    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    private (float Way, bool Front)? Seek(Vector3 from, Vector3 direction, float length, bool nearest)
    {
        (float, bool)? found = null;
        if (m_nodes.Count == 0)
            return found;
        // Dividing once here turns the box tests into multiplications. Off keeps the components
        // from 0, since 0 times infinity would give NaN.
        var inverse = new Vector3(1 / Off(direction.X), 1 / Off(direction.Y), 1 / Off(direction.Z));
        Span<int> open = stackalloc int[64];
        var depth = 0;
        open[depth++] = 0;
        var nodes = System.Runtime.InteropServices.CollectionsMarshal.AsSpan(m_nodes);
        while (depth > 0)
        {
            var number = open[--depth];
            ref readonly var node = ref nodes[number];
            var (a, b) = ((node.Min - from) * inverse, (node.Max - from) * inverse);
            var (near, far) = (Vector3.MinNative(a, b), Vector3.MaxNative(a, b));
            // The ray is inside the box between the last entry and the first exit over the three
            // axes. Limiting this to 0 and length drops boxes behind the start and, once a hit has
            // shortened length, those beyond it.
            if (float.MaxNative(float.MaxNative(near.X, near.Y), float.MaxNative(near.Z, 0)) > float.MinNative(float.MinNative(far.X, far.Y), float.MinNative(far.Z, length)))
                continue;
            if (node.Count == 0)
            {
                open[depth++] = node.First;
                open[depth++] = number + 1;
                continue;
            }
            for (var i = 3 * node.First; i < 3 * (node.First + node.Count); i += 3)
            {
                var (ab, ac) = (m_corners[i + 1], m_corners[i + 2]);
                var p = Vector3.Cross(direction, ac);
                var det = Vector3.Dot(ab, p);
                // The ray runs along the plane of the triangle, or the triangle has no area.
                if (MathF.Abs(det) < 1e-12f)
                    continue;
                var t = from - m_corners[i];
                // u and v are the shares of the two edges at the point of the hit. It lies in the
                // triangle if neither is negative and their sum is at most 1.
                var u = Vector3.Dot(t, p) / det;
                if (u is < 0 or > 1)
                    continue;
                var q = Vector3.Cross(t, ab);
                var v = Vector3.Dot(direction, q) / det;
                if (v < 0 || u + v > 1)
                    continue;
                var distance = Vector3.Dot(ac, q) / det;
                if (distance <= 0 || distance >= length)
                    continue;
                // A positive det means that the ray runs against the cross product of the edges.
                // With edges along x and y, a ray towards -z gives det = 1 and hits the front.
                found = (distance, det > 0);
                length = distance;
                if (!nearest)
                    return found;
            }
        }
        return found;
    }

    /// <summary>
    /// Tiny negative values become positive too, which hardly matters at this size.
    /// </summary>
    private static float Off(float x) => MathF.Abs(x) < 1e-9f ? 1e-9f : x;
}
