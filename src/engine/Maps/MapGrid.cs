namespace Zorth.Engine;

/// <summary>A square grid of values round the map's middle, columns along x, rows along z, the first value at the lowest x and z.</summary>
public sealed record MapGrid(int Resolution, float Size, float[] Values)
{
    public float Step => Size / (Resolution - 1);

    /// <summary>The value between the four nearest samples; outside, that at the nearest edge.</summary>
    public float Sample(float x, float z)
    {
        var column = Math.Clamp((x + Size / 2) / Step, 0, Resolution - 1.001f);
        var row = Math.Clamp((z + Size / 2) / Step, 0, Resolution - 1.001f);
        var (c, r) = ((int)column, (int)row);
        var (s, t) = (column - c, row - r);
        var i = r * Resolution + c;
        return (Values[i] * (1 - s) + Values[i + 1] * s) * (1 - t) + (Values[i + Resolution] * (1 - s) + Values[i + Resolution + 1] * s) * t;
    }
}
