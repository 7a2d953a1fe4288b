/*
 * Describes a box by its two extreme corners, builds it from points or other boxes, and tests
 * points and rays against it. Growing starts from an inverted box, which the first point or box
 * replaces entirely. Each operation returns a new value.
 */
using System.Numerics;

namespace Zorth.Engine;

/// <summary>A box whose edges are parallel to the axes.</summary>
public readonly record struct Bounds(Vector3 Min, Vector3 Max)
{
    /// <summary>
    /// Min lies above Max, so With needs no special case: adding the point (2, 3, 4) makes both
    /// corners (2, 3, 4).
    /// </summary>
    public static readonly Bounds Empty = new(new Vector3(float.MaxValue), new Vector3(float.MinValue));
    public static readonly Bounds Everywhere = new(new Vector3(-1e9f), new Vector3(1e9f));

    public Vector3 Centre => (Min + Max) / 2;

    public Vector3 Size => Max - Min;

    public bool IsEmpty => Max.X < Min.X;

    public static Bounds Around(Vector3 centre, Vector3 size) => new(centre - size / 2, centre + size / 2);

    public static Bounds Of(ReadOnlySpan<Vector3> points)
    {
        var (min, max) = (Empty.Min, Empty.Max);
        foreach (var point in points)
            (min, max) = (Vector3.Min(min, point), Vector3.Max(max, point));
        // Without points the result is a box of size zero at the origin, for which IsEmpty is
        // false, and not Empty.
        return points.IsEmpty ? default : new Bounds(min, max);
    }

    public Bounds With(Vector3 point) => new(Vector3.Min(Min, point), Vector3.Max(Max, point));

    public Bounds With(Bounds other) => new(Vector3.Min(Min, other.Min), Vector3.Max(Max, other.Max));

    /// <summary>
    /// Clamping leaves a point unchanged only if it is inside or on a face, so both limits are
    /// included.
    /// </summary>
    public bool Contains(Vector3 point) => Vector3.Clamp(point, Min, Max) == point;

    /// <summary>The box around this one after a transformation.</summary>
    public Bounds Transformed(in Matrix4x4 matrix)
    {
        // The absolute matrix entries add up the farthest reach of any corner along each axis,
        // without transforming eight corners. Half sizes of 1 turned by 45 degrees around z reach
        // 0.707 + 0.707 = 1.414 in x and y.
        var half = Size / 2;
        var centre = Vector3.Transform(Centre, matrix);
        var reach = new Vector3(
            MathF.Abs(matrix.M11) * half.X + MathF.Abs(matrix.M21) * half.Y + MathF.Abs(matrix.M31) * half.Z,
            MathF.Abs(matrix.M12) * half.X + MathF.Abs(matrix.M22) * half.Y + MathF.Abs(matrix.M32) * half.Z,
            MathF.Abs(matrix.M13) * half.X + MathF.Abs(matrix.M23) * half.Y + MathF.Abs(matrix.M33) * half.Z);
        return new Bounds(centre - reach, centre + reach);
    }

    /// <summary>The distance at which a ray enters the box; null if it misses.</summary>
    public float? Hit(in Ray ray)
    {
        var inverse = Vector3.One / ray.Direction;
        var (a, b) = ((Min - ray.Origin) * inverse, (Max - ray.Origin) * inverse);
        // A ray along an axis gives 0/0 on the box's own face: that axis then sets no limit.
        static float Known(float value, float otherwise) => float.IsNaN(value) ? otherwise : value;
        var (near, far) = (Vector3.Min(a, b), Vector3.Max(a, b));
        var enter = MathF.Max(MathF.Max(Known(near.X, float.MinValue), Known(near.Y, float.MinValue)), Known(near.Z, float.MinValue));
        var leave = MathF.Min(MathF.Min(Known(far.X, float.MaxValue), Known(far.Y, float.MaxValue)), Known(far.Z, float.MaxValue));
        // The ray is inside while it is between all three pairs of faces. From z = -5 along +z, a
        // box from -1 to 1 gives enter 4 and leave 6, so 4. Starting in its centre gives enter -1,
        // so 0.
        return enter > leave || leave < 0 ? null : MathF.Max(enter, 0);
    }
}
