/*
 * Gives a collider the shape of a box, set by centre and size. Both setters report a change
 * through ShapeChanged, and FindHit narrows the stretch of the ray inside the box axis by axis.
 */
using System.Numerics;

namespace Zorth.Engine;

public sealed class BoxCollider : Collider
{
    [Bound] private Vector3 m_centre;
    [Bound] private Vector3 m_size = Vector3.One;

    public Vector3 Centre { get => m_centre; set { m_centre = value; ShapeChanged(); } }

    public Vector3 Size { get => m_size; set { m_size = value; ShapeChanged(); } }

    public override Bounds LocalBounds => Bounds.Around(m_centre, m_size);

    internal override bool FindHit(Vector3 origin, Vector3 direction, float length, out float at, out Vector3 normal)
    {
        (at, normal) = (0, default);
        var (enter, leave) = (float.MinValue, float.MaxValue);
        for (var axis = 0; axis < 3; axis++)
        {
            var (from, along, half) = (origin[axis] - m_centre[axis], direction[axis], m_size[axis] / 2);
            // A ray parallel to these faces never crosses them: it misses if it runs outside them,
            // otherwise this axis sets no limit.
            if (MathF.Abs(along) < 1e-9f)
            {
                if (MathF.Abs(from) > half)
                    return false;
                continue;
            }
            var sign = along > 0 ? 1 : -1;
            var (near, far) = ((-half * sign - from) / along, (half * sign - from) / along);
            // The face entered last is the one that is hit. With from = -5, along = 1 and half =
            // 1, near is 4 and the normal points to -1, against the ray.
            if (near > enter)
            {
                enter = near;
                normal = default;
                normal[axis] = -sign;
            }
            leave = MathF.Min(leave, far);
        }
        at = enter;
        // A ray that starts inside doesn't hit the box.
        return enter <= leave && enter >= 0;
    }
}
