using System.Numerics;

namespace Zorth;

/// <summary>Small numeric functions, in single precision. Client and server must use the same conventions for angles.</summary>
public static class Maths
{
    public const float Tau = 6.2831855f;

    private const float ToDegrees = 57.29578f;
    private const float ToRadians = 0.017453292f;

    /// <summary>Brings an angle in radians into the range from -π to π, both included.</summary>
    public static float WrapAngle(float angle)
    {
        if (angle >= -MathF.PI && angle <= MathF.PI)
            return angle;
        var r = (angle + MathF.PI) % Tau;
        if (r < 0)
            r += Tau;
        return r - MathF.PI;
    }

    public static Vector3 WrapAngle(Vector3 angles) => new(WrapAngle(angles.X), WrapAngle(angles.Y), WrapAngle(angles.Z));

    /// <summary>Brings an angle in degrees into the range from -180 up to, but not including, 180.</summary>
    public static float WrapAngleDeg(float angle)
    {
        var r = (angle + 180) % 360;
        if (r < 0)
            r += 360;
        return r - 180;
    }

    public static Vector3 WrapAngleDeg(Vector3 angles) => new(WrapAngleDeg(angles.X), WrapAngleDeg(angles.Y), WrapAngleDeg(angles.Z));

    /// <summary>-1, 0 or 1; 0 for NaN.</summary>
    public static float Sign(float v) => v < 0 ? -1 : v > 0 ? 1 : 0;

    public static Quaternion QuatAngleAxis(float radians, Vector3 axis) => Quaternion.CreateFromAxisAngle(Vector3.Normalize(axis), radians);

    /// <summary>The rotation by three angles in radians: about z first, then x, then y.</summary>
    public static Quaternion Euler(float x, float y, float z) => Quaternion.CreateFromYawPitchRoll(y, x, z);

    public static float DeltaAngle(float current, float target) => WrapAngle(target - current);

    public static float Snap(float value, float target, float threshold) =>
        value >= target - threshold && value <= target + threshold ? target : value;

    /// <summary>Interpolates between two angles in radians by the shorter way round.</summary>
    public static float LerpAngle(float a, float b, float t)
    {
        var d = Math.Clamp(b - a - MathF.Floor((b - a) / Tau) * Tau, 0, Tau);
        if (d > MathF.PI)
            d -= Tau;
        return a + Math.Clamp(t, 0, 1) * d;
    }

    /// <summary>Brings a variable into a range; returns true if that changed it.</summary>
    public static bool Clamp(ref float value, float min, float max)
    {
        if (value < min)
            value = min;
        else if (value > max)
            value = max;
        else
            return false;
        return true;
    }

    /// <summary>Brings a variable into a range; returns true if that changed it.</summary>
    public static bool Clamp(ref int value, int min, int max)
    {
        if (value < min)
            value = min;
        else if (value > max)
            value = max;
        else
            return false;
        return true;
    }

    /// <summary>Keeps a value within a range; NaN becomes the minimum.</summary>
    public static float ClampNaNSafe(float value, float min, float max) => value > max ? max : value >= min ? value : min;

    public static Vector2 ToVector2(this Vector3 v) => new(v.X, v.Z);

    public static Vector3 ToVector3(this Vector2 v, float y = 0) => new(v.X, y, v.Y);

    /// <summary>Where two endless lines cross; infinite or NaN when they are parallel.</summary>
    public static Vector2 Intersect(Vector2 a1, Vector2 a2, Vector2 b1, Vector2 b2)
    {
        var (fa, ga) = (a2.Y - a1.Y, a1.X - a2.X);
        var (fb, gb) = (b2.Y - b1.Y, b1.X - b2.X);
        var ca = fa * a1.X + ga * a1.Y;
        var cb = fb * b1.X + gb * b1.Y;
        var det = fa * gb - ga * fb;
        return new Vector2((gb * ca - ga * cb) / det, (fa * cb - fb * ca) / det);
    }

    public static float Cross(Vector2 a, Vector2 b) => a.X * b.Y - a.Y * b.X;

    public static float tweenCubicIn(float a, float b, float t, float d)
    {
        var u = t / d;
        return (b - a) * (u * u * u) + a;
    }

    public static float tweenCubicOut(float a, float b, float t, float d)
    {
        var u = t / d - 1;
        return (b - a) * (u * u * u + 1) + a;
    }

    public static float tweenCubicInOut(float a, float b, float t, float d)
    {
        var u = t / (d * 0.5f);
        var half = (b - a) * 0.5f;
        if (u < 1)
            return half * (u * u * u) + a;
        u -= 2;
        return half * (u * u * u + 2) + a;
    }

    /// <summary>The exponent of a power of two; for other values the positions of all set bits, or-ed.</summary>
    public static int Log2i(uint v) =>
        ((v & 0xAAAAAAAA) != 0 ? 1 : 0) | ((v & 0xCCCCCCCC) != 0 ? 2 : 0) | ((v & 0xF0F0F0F0) != 0 ? 4 : 0) |
        ((v & 0xFF00FF00) != 0 ? 8 : 0) | ((v & 0xFFFF0000) != 0 ? 16 : 0);

    /// <summary>The horizontal field of view, in degrees, for a vertical one.</summary>
    public static float FovVerticalToHorizontal(float vertical, float aspect) =>
        2 * MathF.Atan(MathF.Tan(vertical * ToRadians * 0.5f) * aspect) * ToDegrees;

    /// <summary>The vertical field of view, in degrees, for a horizontal one.</summary>
    public static float FovHorizontalToVertical(float horizontal, float aspect) =>
        2 * MathF.Atan(1 / aspect * MathF.Tan(horizontal * ToRadians * 0.5f)) * ToDegrees;

    /// <summary>Wraps an index round at the ends of a list of the given length, so that -1 is the last element; unchanged for an empty list.</summary>
    public static int WrapIndex(int index, int length) => length == 0 ? index : (index % length + length) % length;

    public static Vector2 RotatePoint2D(Vector2 p, float angle)
    {
        var (sin, cos) = MathF.SinCos(angle);
        return new Vector2(p.X * cos - p.Y * sin, p.X * sin + p.Y * cos);
    }

    public static Vector2 RotatePoint2D(Vector2 p, Vector2 centre, float angle) => centre + RotatePoint2D(p - centre, angle);

    /// <summary>The vector turned clockwise by a quarter turn.</summary>
    public static Vector2 Normal(Vector2 v) => new(v.Y, -v.X);

    public static float Truncate(float value, int decimals)
    {
        var f = decimals == 0 ? 1 : MathF.Pow(10, decimals);
        return (int)(value * f) / f;
    }

    /// <summary>Maps t from the range x..y to a..b, clamped at the ends; a if x equals y.</summary>
    public static float LinearMap(float x, float y, float a, float b, float t)
    {
        var c = x == y ? 0 : Math.Clamp((t - x) / (y - x), 0, 1);
        return (b - a) * c + a;
    }

    /// <summary>A power that keeps the sign of its base.</summary>
    public static float SignedPow(float f, float p) => f < 0 ? -MathF.Pow(-f, p) : MathF.Pow(f, p);

    /// <summary>Interpolates between four corner values by the fractional parts of x and y.</summary>
    public static float BilinearInterpolation(float x, float y, float q11, float q12, float q21, float q22)
    {
        var fx = x - MathF.Truncate(x);
        var fy = y - MathF.Truncate(y);
        return q11 * (1 - fx) * (1 - fy) + q21 * fx * (1 - fy) + q12 * (1 - fx) * fy + q22 * fx * fy;
    }

    public static Vector4 BilinearInterpolation(float x, float y, Vector4 q11, Vector4 q12, Vector4 q21, Vector4 q22)
    {
        var fx = x - MathF.Truncate(x);
        var fy = y - MathF.Truncate(y);
        return q11 * (1 - fx) * (1 - fy) + q21 * fx * (1 - fy) + q12 * (1 - fx) * fy + q22 * fx * fy;
    }

    public static float Lerp(float from, float to, float t) => (to - from) * t + from;

    public static float InverseLerp(float from, float to, float value) => (value - from) / (to - from);
}
