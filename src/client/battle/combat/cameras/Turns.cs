using System.Numerics;

namespace Zorth.Client.Battle.Combat;

/// <summary>Directions and angles in degrees, for camera and guns.</summary>
internal static class Turns
{
    private const float ToDegrees = 57.29578f;

    public static Vector3 Flat(Vector3 v) => v with { Y = 0 };

    /// <summary>Of length 1, or nothing for what has hardly any.</summary>
    public static Vector3 Direction(Vector3 v) => v.Length() > 1e-5f ? Vector3.Normalize(v) : Vector3.Zero;

    /// <summary>From 0 to 180.</summary>
    public static float Between(Vector3 a, Vector3 b)
    {
        var lengths = Math.Sqrt((double)a.LengthSquared() * b.LengthSquared());
        return lengths < 1e-15 ? 0 : MathF.Acos((float)Math.Clamp(Vector3.Dot(a, b) / lengths, -1, 1)) * ToDegrees;
    }

    /// <summary>The heading of a direction: 0 along +z, 90 along +x.</summary>
    public static float Yaw(Vector3 direction) => MathF.Atan2(direction.X, direction.Z) * ToDegrees;

    /// <summary>Turned about an axis; about the upright from +z towards +x.</summary>
    public static Vector3 About(Vector3 v, float angle, Vector3 axis) =>
        axis.LengthSquared() < 1e-10f ? v : Vector3.Transform(v, Quaternion.CreateFromAxisAngle(Vector3.Normalize(axis), angle / ToDegrees));
}
