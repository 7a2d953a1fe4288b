namespace Zorth;

/// <summary>Finds when a moving circle touches a line, a segment or another moving circle.</summary>
public sealed partial class Sweeper
{
    /// <summary>A speed, squared speed or discriminant below this counts as zero.</summary>
    public const float Epsilon = 1e-10f;

    public static readonly float inf = float.PositiveInfinity;

    public float CoefficientOfRestitution = 1;
    public float Friction;

    /// <summary>Where x lies on the segment: 0 at x0, 1 at x1. It is taken to lie on the segment's line.</summary>
    private static float Param(PlaneVector x0, PlaneVector x1, PlaneVector x) =>
        x1.x - x0.x == 0 ? (x.y - x0.y) / (x1.y - x0.y) : (x.x - x0.x) / (x1.x - x0.x);

    /// <summary>The circle against the endless line through two points.</summary>
    public static SweepResult? Sweep(in Circle circle, PlaneVector e0, PlaneVector e1)
    {
        var n = new PlaneVector(-(e1.y - e0.y), e1.x - e0.x).normalized;
        var vn = circle.V.Dot(n);
        if (MathF.Abs(vn) < Epsilon)
        {
            var d = n.Dot(circle.X - e0);
            if (!(MathF.Abs(d) <= circle.R))
                return null;
            return new SweepResult(-inf, inf, circle.X - n * d, (n * -d).normalized * circle.R);
        }
        var d0 = e0.x * n.x + e0.y * n.y - (n.x * circle.X.x + n.y * circle.X.y);
        var w = 1 / vn;
        var begin = w * (circle.R + d0);
        var end = w * (d0 - circle.R);
        if (end < begin)
        {
            n = -n;
            (begin, end) = (end, begin);
        }
        return new SweepResult(begin, end, circle.X + begin * circle.V - n * circle.R, n * -circle.R);
    }

    /// <summary>Two moving circles on the same parameter.</summary>
    public static SweepResult? Sweep(in Circle c0, in Circle c1)
    {
        var reach = c0.R + c1.R;
        var dv = c0.V - c1.V;
        var b = dv.sqrMagnitude;
        var dx = c0.X - c1.X;
        var c = dx.sqrMagnitude;
        if (b < Epsilon)
        {
            if (MathF.Sqrt(c) < reach)
                return new SweepResult(-inf, inf, PlaneVector.Lerp(c0.X, c1.X, c0.R / reach), c1.X - c0.X);
            return null;
        }
        var g = 2 * dx.Dot(dv);
        var discriminant = g * g + (c - reach * reach) * (b * -4);
        float begin, end;
        if (MathF.Abs(discriminant) < Epsilon)
        {
            begin = end = -g / (2 * b);
        }
        else if (!(discriminant > 0))
        {
            return null;
        }
        else
        {
            var root = MathF.Sqrt(discriminant);
            begin = (-g - root) / (2 * b);
            end = (root - g) / (2 * b);
        }
        var p0 = c0.X + c0.V * begin;
        var p1 = c1.X + c1.V * begin;
        return new SweepResult(begin, end, PlaneVector.Lerp(p0, p1, c0.R / reach), p1 - p0);
    }

    /// <summary>The circle against a segment, whose ends count as circles of radius 0.</summary>
    public static SweepResult? SweepCircleLineSegment(in Circle circle, PlaneVector e0, PlaneVector e1)
    {
        if (Sweep(circle, e0, e1) is not { } line)
            return null;
        var along = Param(e0, e1, line.PointOfContact);
        if (!(along < 0) && !(along > 1))
            return line;
        var (near, far) = along < 0 ? (e0, e1) : (e1, e0);
        if (Sweep(circle, new Circle(near, PlaneVector.zero, 0)) is not { } end)
            return null;
        var centre = float.IsNegativeInfinity(end.Begin) ? circle.X : circle.X + circle.V * end.Begin;
        var last = Sweep(circle, new Circle(far, PlaneVector.zero, 0))?.End ?? line.End;
        return new SweepResult(end.Begin, last, near, near - centre);
    }

    /// <summary>Lets two circles that touch at t0 bounce off each other, and moves them on to t1.</summary>
    public void Collide(float t0, float t1, ref Circle c0, ref Circle c1)
    {
        if (float.IsInfinity(t0))
            t0 = 0;
        if (float.IsInfinity(t1))
            t1 = 0;
        c0.X += c0.V * t0;
        c1.X += c1.V * t0;
        var n = (c1.X - c0.X).normalized;
        var (v0n, v1n) = (n.Dot(c0.V), n.Dot(c1.V));
        var (v0t, v1t) = (n.x * c0.V.y - n.y * c0.V.x, n.x * c1.V.y - n.y * c1.V.x);
        var m = 1 / (c0.M + c1.M);
        var momentum = c0.M * v0n + c1.M * v1n;
        var new0n = m * (momentum + (v1n - v0n) * (c1.M * CoefficientOfRestitution));
        var new1n = m * (momentum + (v0n - v1n) * (c0.M * CoefficientOfRestitution));
        var new0t = v0t + m * (c0.M * (Friction * (v1t - v0t)));
        var new1t = v1t + m * (c1.M * (Friction * (v0t - v1t)));
        c0.V = new PlaneVector(n.x * new0n - n.y * new0t, n.x * new0t + n.y * new0n);
        c1.V = new PlaneVector(n.x * new1n - n.y * new1t, n.x * new1t + n.y * new1n);
        c0.X += c0.V * (t1 - t0);
        c1.X += c1.V * (t1 - t0);
    }
}
