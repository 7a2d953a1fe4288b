/*
 * A sphere that rays can hit; changes to its centre or radius are reported through ShapeChanged.
 */
using System.Numerics;

namespace Zorth.Engine;

public sealed class SphereCollider : Collider
{
    [Bound] private Vector3 m_centre;
    [Bound] private float m_radius = 0.5f;

    public Vector3 Centre { get => m_centre; set { m_centre = value; ShapeChanged(); } }

    public float Radius { get => m_radius; set { m_radius = value; ShapeChanged(); } }

    public override Bounds LocalBounds => Bounds.Around(m_centre, new Vector3(m_radius * 2));

    internal override bool FindHit(Vector3 origin, Vector3 direction, float length, out float at, out Vector3 normal)
    {
        (at, normal) = (0, default);
        var from = origin - m_centre;
        var (a, b, c) = (direction.LengthSquared(), Vector3.Dot(from, direction), from.LengthSquared() - m_radius * m_radius);
        // Solves the quadratic equation for the nearer crossing. From 2 units away straight
        // towards a radius of 0.5, b is -2 and c is 3.75, so root is 0.25 and at is 1.5. A
        // negative c means that the ray starts inside, which counts as no hit.
        var root = b * b - a * c;
        if (root < 0 || c < 0)
            return false;
        at = (-b - MathF.Sqrt(root)) / a;
        normal = from + direction * at;
        return at >= 0;
    }
}
