/*
 * Holds two floats with the arithmetic for places and directions on the water. The operators and
 * helpers return new values, but the fields can be set directly, and as a struct each copy then
 * changes on its own. Equality compares the parts exactly, without tolerance; the operators, both
 * Equals methods and the hash code must keep agreeing on it.
 */
using System.Globalization;
using System.Numerics;

namespace Zorth;

/// <summary>A point or direction on the water: x is the world's x, y the world's z.</summary>
public struct PlaneVector(float x, float y) : IEquatable<PlaneVector>
{
    public static readonly PlaneVector zero = new(0, 0);
    public static readonly PlaneVector one = new(1, 1);

    public float x = x;
    public float y = y;

    public readonly float magnitude => MathF.Sqrt(x * x + y * y);

    /// <summary>
    /// Spares the square root where lengths are only compared, if the limit is squared too: (3, 4)
    /// gives 25 for a length of 5.
    /// </summary>
    public readonly float sqrMagnitude => x * x + y * y;

    /// <summary>Length 1 in the same direction; NaN for the zero vector.</summary>
    public readonly PlaneVector normalized
    {
        get
        {
            // For the zero vector k is infinite, and 0 times infinity gives NaN.
            var k = 1 / MathF.Sqrt(x * x + y * y);
            return new PlaneVector(x * k, y * k);
        }
    }

    public readonly bool IsNaN => float.IsNaN(x) || float.IsNaN(y);

    public readonly Vector3 ToWorld(float height) => new(x, height, y);

    public readonly float Dot(PlaneVector other) => x * other.x + y * other.y;

    public static float Dot(PlaneVector a, PlaneVector b) => a.x * b.x + a.y * b.y;

    /// <summary>Between a and b, and beyond them where k lies outside 0 to 1.</summary>
    public static PlaneVector Lerp(PlaneVector a, PlaneVector b, float k) => b * k + a * (1 - k);

    /// <summary>
    /// Takes each part on its own, so the result may be neither input: (1, 5) and (3, 2) give (1,
    /// 2). Where a part is NaN in either, the comparison is false and b's part is taken.
    /// </summary>
    public static PlaneVector Min(PlaneVector a, PlaneVector b) => new(a.x < b.x ? a.x : b.x, a.y < b.y ? a.y : b.y);

    public static PlaneVector Max(PlaneVector a, PlaneVector b) => new(a.x > b.x ? a.x : b.x, a.y > b.y ? a.y : b.y);

    public static PlaneVector operator *(PlaneVector v, float s) => new(v.x * s, v.y * s);
    public static PlaneVector operator *(float s, PlaneVector v) => new(v.x * s, v.y * s);
    public static PlaneVector operator +(PlaneVector a, PlaneVector b) => new(a.x + b.x, a.y + b.y);
    public static PlaneVector operator -(PlaneVector a, PlaneVector b) => new(a.x - b.x, a.y - b.y);
    public static PlaneVector operator -(PlaneVector v) => new(-v.x, -v.y);
    /// <summary>
    /// NaN equals nothing, so a vector with a NaN part differs even from itself; IsNaN is the test
    /// for that.
    /// </summary>
    public static bool operator ==(PlaneVector a, PlaneVector b) => a.x == b.x && a.y == b.y;
    public static bool operator !=(PlaneVector a, PlaneVector b) => !(a == b);

    public readonly bool Equals(PlaneVector other) => this == other;

    public override readonly bool Equals(object? obj) => obj is PlaneVector other && this == other;

    // Adding 0 makes -0 and 0 the same.
    public override readonly int GetHashCode() => HashCode.Combine(x + 0f, y + 0f);

    /// <summary>
    /// Rounded to two decimals, so unequal vectors can print alike.
    /// </summary>
    public override readonly string ToString() => string.Create(CultureInfo.InvariantCulture, $"[{x:F2}, {y:F2}]");
}
