using System.Numerics;

namespace Zorth.Rules.Waves;

/// <summary>
/// The sea's surface in packed samples over a part of the wave field and a span of time. The samples lie on a lattice that is fixed in the field,
/// so grids made by different ends, or at different times, agree to the bit wherever they overlap.
/// </summary>
public sealed class WaveGrid
{
    /// <summary>Number of the first column and row on the field's lattice.</summary>
    public readonly int FirstX, FirstZ;

    public readonly int SizeX, SizeZ;

    /// <summary>The time span that the grid covers.</summary>
    public readonly float From, To;

    /// <summary>The samples row by row: the index is column + <see cref="SizeX"/> × row.</summary>
    public readonly SByte4[] Samples;

    internal WaveGrid(SimplexNoise2D noise, Vector2 scale, Vector2 velocity, float step, Vector2 min, Vector2 max, float from, float to)
    {
        (From, To) = (from, to);
        var (a, b) = (velocity * from, velocity * to);
        var first = (min + Vector2.Min(a, b)) / step;
        var last = (max + Vector2.Max(a, b)) / step;
        (FirstX, FirstZ) = ((int)MathF.Floor(first.X), (int)MathF.Floor(first.Y));
        (SizeX, SizeZ) = ((int)MathF.Ceiling(last.X) - FirstX + 2, (int)MathF.Ceiling(last.Y) - FirstZ + 2);
        Samples = new SByte4[SizeX * SizeZ];
        // A neighbour's height also gives the slope, so each is computed once; bands of rows on all cores.
        const int band = 32;
        Parallel.For(0, (SizeZ + band - 1) / band, k =>
        {
            var lower = new float[SizeX + 1];
            var upper = new float[SizeX + 1];
            FillRow(k * band, lower);
            for (var j = k * band; j < Math.Min(SizeZ, (k + 1) * band); j++)
            {
                FillRow(j + 1, upper);
                for (var i = 0; i < SizeX; i++)
                {
                    var normal = new Vector3(-step * (lower[i + 1] - lower[i]), step * step, -step * (upper[i] - lower[i]));
                    Samples[i + SizeX * j] = new SByte4(Vector3.Normalize(normal), lower[i]);
                }
                (lower, upper) = (upper, lower);
            }
        });

        void FillRow(int j, float[] heights)
        {
            var z = (FirstZ + j) * step * scale.Y;
            for (var i = 0; i < heights.Length; i++)
                heights[i] = noise.Generate((FirstX + i) * step * scale.X, z);
        }
    }
}
