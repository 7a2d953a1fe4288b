namespace Zorth.Engine;

/// <summary>A square grid of values around the map's middle. Columns go along x and rows along z, beginning at the lowest x and z.</summary>
public sealed record MapGrid(int Resolution, float Size, float[] Values)
{
    public float Step => Size / (Resolution - 1);

    /// <summary>Interpolates between the four nearest samples; outside, between those at the edge.</summary>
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
