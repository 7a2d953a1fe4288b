/*
 * Answers ray tests against a mesh from its own copy of the triangles' corners. Setting Mesh
 * copies the corners, puts a box round each run of 16 triangles and only then reports the change
 * of shape. FindHit passes over groups whose box the ray misses and keeps the nearest front hit
 * among the triangles of the others.
 */
using System.Numerics;

namespace Zorth.Engine;

/// <summary>A collider in the shape of a mesh. Rays hit only the front of its triangles. The mesh can be replaced at any time.</summary>
public sealed class MeshCollider : Collider
{
    private Mesh? m_mesh;
    private Vector3[] m_corners = [];
    private Bounds[] m_groups = [];
    private const int GroupSize = 16;

    public Mesh? Mesh
    {
        get => m_mesh;
        set
        {
            m_mesh = value;
            Prepare();
            ShapeChanged();
        }
    }

    public override Bounds LocalBounds => m_mesh == null ? default : Bounds.Of(m_mesh.Positions);

    /// <summary>Groups neighbouring triangles in boxes, so that a ray needs to test only few of them.</summary>
    private void Prepare()
    {
        var indices = m_mesh?.Triangles ?? [];
        m_corners = [.. indices.Select(i => m_mesh!.Positions[i])];
        // Rounds up, so that a last group that isn't full gets a box too: 33 triangles give (33 +
        // 15) / 16 = 3 boxes.
        m_groups = new Bounds[(m_corners.Length / 3 + GroupSize - 1) / GroupSize];
        for (var i = 0; i < m_groups.Length; i++)
        {
            var from = i * GroupSize * 3;
            m_groups[i] = Bounds.Of(m_corners.AsSpan(from, Math.Min(GroupSize * 3, m_corners.Length - from)));
        }
    }

    internal override bool FindHit(Vector3 origin, Vector3 direction, float length, out float at, out Vector3 normal)
    {
        (at, normal) = (length, default);
        var isHit = false;
        var ray = new Ray(origin, direction);
        for (var group = 0; group < m_groups.Length; group++)
        {
            if (m_groups[group].Hit(ray) == null)
                continue;
            var end = Math.Min((group + 1) * GroupSize * 3, m_corners.Length);
            for (var i = group * GroupSize * 3; i + 2 < end; i += 3)
            {
                var (a, b, c) = (m_corners[i], m_corners[i + 1] - m_corners[i], m_corners[i + 2] - m_corners[i]);
                var face = Vector3.Cross(b, c);
                var slope = Vector3.Dot(direction, face);
                // Leaves out triangles seen from behind or edge-on. Those without area go too,
                // since their zero slope would be a divisor below.
                if (slope >= 0)
                    continue;
                var t = Vector3.Dot(a - origin, face) / slope;
                // The limit starts as length and shrinks with each hit, so the nearest hit wins.
                // It counts in lengths of direction.
                if (t < 0 || t >= at)
                    continue;
                var p = origin + direction * t - a;
                var (bb, bc, cc, pb, pc) = (Vector3.Dot(b, b), Vector3.Dot(b, c), Vector3.Dot(c, c), Vector3.Dot(p, b), Vector3.Dot(p, c));
                var whole = bb * cc - bc * bc;
                var (u, v) = ((cc * pb - bc * pc) / whole, (bb * pc - bc * pb) / whole);
                // The small tolerance keeps a ray that meets the edge between two triangles from
                // slipping through.
                if (u < -1e-5f || v < -1e-5f || u + v > 1.00001f)
                    continue;
                (at, normal, isHit) = (t, face, true);
            }
        }
        return isHit;
    }
}
