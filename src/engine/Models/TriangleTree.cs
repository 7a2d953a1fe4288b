using System.Numerics;
using System.Runtime.CompilerServices;

namespace Zorth.Engine;

/// <summary>A tree of boxes over triangles that tells whether anything stands in a short ray's way.</summary>
internal sealed class TriangleTree
{
    private const int LEAF = 4;

    private struct Node
    {
        public Vector3 Min, Max;

        /// <summary>The first triangle of a leaf, else the right child; the left one follows its parent.</summary>
        public int First;
        public int Count;
    }

    private readonly Vector3[] m_corners;
    private readonly int[] m_order;
    private readonly List<Node> m_nodes = [];

    /// <summary>Three corners a triangle.</summary>
    public TriangleTree(Vector3[] corners)
    {
        var count = corners.Length / 3;
        m_order = [.. Enumerable.Range(0, count)];
        if (count > 0)
        {
            var middles = new Vector3[count];
            for (var i = 0; i < count; i++)
                middles[i] = (corners[3 * i] + corners[3 * i + 1] + corners[3 * i + 2]) / 3;
            Split(corners, middles, 0, count);
        }
        // In the leaves' order, as corner and two edges.
        m_corners = new Vector3[3 * count];
        for (var i = 0; i < count; i++)
        {
            var triangle = 3 * m_order[i];
            m_corners[3 * i] = corners[triangle];
            m_corners[3 * i + 1] = corners[triangle + 1] - corners[triangle];
            m_corners[3 * i + 2] = corners[triangle + 2] - corners[triangle];
        }
    }

    private void Split(Vector3[] corners, Vector3[] middles, int from, int to)
    {
        var (min, max) = (new Vector3(float.MaxValue), new Vector3(float.MinValue));
        var (low, high) = (min, max);
        for (var i = from; i < to; i++)
        {
            for (var corner = 0; corner < 3; corner++)
            {
                min = Vector3.Min(min, corners[3 * m_order[i] + corner]);
                max = Vector3.Max(max, corners[3 * m_order[i] + corner]);
            }
            low = Vector3.Min(low, middles[m_order[i]]);
            high = Vector3.Max(high, middles[m_order[i]]);
        }
        var number = m_nodes.Count;
        m_nodes.Add(new() { Min = min, Max = max, First = from, Count = to - from });
        if (to - from <= LEAF)
            return;
        var size = high - low;
        var axis = size.X >= size.Y && size.X >= size.Z ? 0 : size.Y >= size.Z ? 1 : 2;
        Array.Sort(m_order, from, to - from, Comparer<int>.Create((a, b) => middles[a][axis].CompareTo(middles[b][axis])));
        var half = (from + to) / 2;
        Split(corners, middles, from, half);
        var right = m_nodes.Count;
        Split(corners, middles, half, to);
        m_nodes[number] = m_nodes[number] with { First = right, Count = 0 };
    }

    public bool Blocks(Vector3 from, Vector3 direction, float length) => Seek(from, direction, length, false) != null;

    /// <summary>The way to the nearest triangle and whether its front is met, or null.</summary>
    public (float Way, bool Front)? Hit(Vector3 from, Vector3 direction, float length) => Seek(from, direction, length, true);

    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    private (float Way, bool Front)? Seek(Vector3 from, Vector3 direction, float length, bool nearest)
    {
        (float, bool)? found = null;
        if (m_nodes.Count == 0)
            return found;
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
            var (near, far) = (Vector3.Min(a, b), Vector3.Max(a, b));
            if (MathF.Max(MathF.Max(near.X, near.Y), MathF.Max(near.Z, 0)) > MathF.Min(MathF.Min(far.X, far.Y), MathF.Min(far.Z, length)))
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
                if (MathF.Abs(det) < 1e-12f)
                    continue;
                var t = from - m_corners[i];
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
                found = (distance, det > 0);
                length = distance;
                if (!nearest)
                    return found;
            }
        }
        return found;
    }

    private static float Off(float x) => MathF.Abs(x) < 1e-9f ? 1e-9f : x;
}
