using System.Numerics;

namespace Zorth.Engine;

/// <summary>The base of shapes that rays and pointers can hit. A collider moves with its object.</summary>
public abstract class Collider : Behaviour
{
    internal static readonly List<Collider> All = [];

    [Bound] private bool m_isTrigger;
    private Bounds m_bounds;
    private int m_version = -1;

    /// <summary>Whether only pointers, and rays that ask for triggers, hit it.</summary>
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

    /// <summary>Finds the first hit of a ray that is given in the object's own coordinates. The direction needn't have length 1; lengths are multiples of it.</summary>
    internal abstract bool FindHit(Vector3 origin, Vector3 direction, float length, out float at, out Vector3 normal);

    /// <summary>The hit of a ray on this collider alone; null if it misses.</summary>
    public RayHit? Raycast(in Ray ray, float length = float.MaxValue)
    {
        if (WorldBounds.Hit(ray) is not { } near || near > length || !Matrix4x4.Invert(Transform.WorldMatrix, out var inverse))
            return null;
        var origin = Vector3.Transform(ray.Origin, inverse);
        var direction = Vector3.TransformNormal(ray.Direction, inverse);
        if (!FindHit(origin, direction, length, out var at, out var normal) || at > length)
            return null;
        // Normals are transformed by the inverse's transpose, so that uneven scales don't distort them.
        var world = Vector3.TransformNormal(normal, Matrix4x4.Transpose(inverse));
        return new RayHit(ray.At(at), world.LengthSquared() > 0 ? Vector3.Normalize(world) : -ray.Direction, at, this);
    }
}
