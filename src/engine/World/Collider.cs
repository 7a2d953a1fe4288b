using System.Numerics;

namespace Zorth.Engine;

/// <summary>A shape that rays and pointers meet. It follows its object.</summary>
public abstract class Collider : Behaviour
{
    internal static readonly List<Collider> All = [];

    [Bound] private bool m_isTrigger;
    private Bounds m_bounds;
    private int m_version = -1;

    /// <summary>Met by pointers and asked for by name, but passed by rays that don't want triggers.</summary>
    public bool IsTrigger { get => m_isTrigger; set => m_isTrigger = value; }

    public Bounds WorldBounds
    {
        get
        {
            if (m_version != Transform.Version)
            {
                m_bounds = LocalBounds.Transformed(Transform.WorldMatrix);
                m_version = Transform.Version;
            }
            return m_bounds;
        }
    }

    private protected void ShapeChanged() => m_version = -1;

    public abstract Bounds LocalBounds { get; }

    protected internal override void OnEnable() => All.Add(this);

    protected internal override void OnDisable() => All.Remove(this);

    /// <summary>Where a ray in the object's own space first meets the shape. The direction is not of length 1: the answer counts in it.</summary>
    internal abstract bool Meet(Vector3 origin, Vector3 direction, float length, out float at, out Vector3 normal);

    /// <summary>Where this one collider meets a ray.</summary>
    public RayHit? Raycast(in Ray ray, float length = float.MaxValue)
    {
        if (WorldBounds.Hit(ray) is not { } near || near > length || !Matrix4x4.Invert(Transform.WorldMatrix, out var inverse))
            return null;
        var origin = Vector3.Transform(ray.Origin, inverse);
        var direction = Vector3.TransformNormal(ray.Direction, inverse);
        if (!Meet(origin, direction, length, out var at, out var normal) || at > length)
            return null;
        // Normals go through the inverse's transpose, or uneven sizes bend them.
        var world = Vector3.TransformNormal(normal, Matrix4x4.Transpose(inverse));
        return new RayHit(ray.At(at), world.LengthSquared() > 0 ? Vector3.Normalize(world) : -ray.Direction, at, this);
    }
}
