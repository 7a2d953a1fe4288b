using System.Numerics;

namespace Zorth.Engine;

/// <summary>A point and a direction of length 1.</summary>
public readonly record struct Ray
{
    public Ray(Vector3 origin, Vector3 direction)
    {
        Origin = origin;
        Direction = direction.LengthSquared() > 1e-12f ? Vector3.Normalize(direction) : Vector3.UnitZ;
    }

    public Vector3 Origin { get; }

    public Vector3 Direction { get; }

    public Vector3 At(float distance) => Origin + Direction * distance;

    /// <summary>The distance at which the ray meets a plane, given by a point and its normal; null if it doesn't.</summary>
    public float? Hit(Vector3 point, Vector3 normal)
    {
        var slope = Vector3.Dot(Direction, normal);
        if (MathF.Abs(slope) < 1e-6f)
            return null;
        var distance = Vector3.Dot(point - Origin, normal) / slope;
        return distance < 0 ? null : distance;
    }
}
