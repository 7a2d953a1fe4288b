using System.Numerics;

namespace Zorth.Client.Battle.Combat;

/// <summary>Vector functions with angles in degrees, for cameras and weapons.</summary>
internal static class VectorMath
{
    private const float ToDegrees = 57.29578f;

    /// <summary>The vector without its height.</summary>
    public static Vector3 Flat(Vector3 v) => v with { Y = 0 };

    /// <summary>The vector with length 1, or zero if it is too short to have a direction.</summary>
    public static Vector3 NormalizeOrZero(Vector3 v) => v.Length() > 1e-5f ? Vector3.Normalize(v) : Vector3.Zero;

    /// <summary>The angle between two vectors, from 0 to 180 degrees.</summary>
    public static float AngleBetween(Vector3 a, Vector3 b)
    {
        var lengths = Math.Sqrt((double)a.LengthSquared() * b.LengthSquared());
        return lengths < 1e-15 ? 0 : MathF.Acos((float)Math.Clamp(Vector3.Dot(a, b) / lengths, -1, 1)) * ToDegrees;
    }

    /// <summary>The heading of a direction: 0 along +z, 90 along +x.</summary>
    public static float Yaw(Vector3 direction) => MathF.Atan2(direction.X, direction.Z) * ToDegrees;

    /// <summary>Rotates a vector about an axis. About the y axis a positive angle turns +z towards +x.</summary>
    public static Vector3 Rotate(Vector3 v, float angle, Vector3 axis) =>
        axis.LengthSquared() < 1e-10f ? v : Vector3.Transform(v, Quaternion.CreateFromAxisAngle(Vector3.Normalize(axis), angle / ToDegrees));
}
