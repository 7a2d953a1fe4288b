using System.Globalization;

namespace Zorth;

/// <summary>A moving circle on the water: its centre at the parameter t is X + t·V.</summary>
public struct Circle(PlaneVector x, PlaneVector v, float r, float m = 0)
{
    public PlaneVector X = x;
    public PlaneVector V = v;
    public float R = r;

    /// <summary>The mass, for <see cref="Sweeper.Collide"/>.</summary>
    public float M = m;

    public override readonly string ToString() => string.Create(CultureInfo.InvariantCulture, $"{{ X: {X}, V: {V}, R: {R}, M: {M} }}");
}
