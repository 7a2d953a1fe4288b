/*
 * Makes one square picture, once, when Ripples is first read. Make works in two passes: the first
 * fills a field of heights from distorted ridge noise, and the second turns the slopes of that
 * field, with cell noise and soft noise, into four bytes a pixel. The second pass reads
 * neighbouring heights, so it may start only when the first has finished. Within a pass each row
 * writes only its own entries, so the rows can run in parallel without locks.
 */
using System.Numerics;

namespace Zorth.Engine;

/// <summary>The repeating texture of the water. Its four channels are ripples, the pattern of foam, the square of that, and soft noise.</summary>
internal static class SeaTextures
{
    private const int Size = 512;

    private static readonly Lazy<Texture> s_ripples = new(Make);

    public static Texture Ripples => s_ripples.Value;

    private static Texture Make()
    {
        var heights = new float[Size * Size];
        Parallel.For(0, Size, y =>
        {
            for (var x = 0; x < Size; x++)
            {
                var p = new Vector2(x, y) / Size;
                // Distorted a little, so that the lines are curved.
                var q = p + new Vector2(TilingNoise.Soft(p.X * 3, p.Y * 3, 3, 1), TilingNoise.Soft(p.X * 3, p.Y * 3, 3, 2)) * 0.075f;
                var sum = 0f;
                foreach (var (cells, weight, seed) in ((int, float, int)[])[(5, 1f, 3), (9, 0.46f, 4), (17, 0.17f, 5)])
                {
                    var ridge = 1 - MathF.Abs(TilingNoise.Soft(q.X * cells, q.Y * cells, cells, seed));
                    sum += weight * ridge;
                }
                heights[y * Size + x] = sum;
            }
        });
        var pixels = new byte[Size * Size * 4];
        Parallel.For(0, Size, y =>
        {
            for (var x = 0; x < Size; x++)
            {
                // Neighbours beyond an edge are taken from the opposite one, so that the slopes
                // have no seam: x = 0 with dx = -1 reads column 511.
                float Height(int dx, int dy) => heights[(y + dy + Size) % Size * Size + (x + dx + Size) % Size];
                var lit = (Height(1, 1) - Height(-1, -1)) * 8f;
                var p = new Vector2(x, y) / Size;
                var bent = p + new Vector2(TilingNoise.Soft(p.X * 5, p.Y * 5, 5, 6), TilingNoise.Soft(p.X * 5, p.Y * 5, 5, 7)) * 0.035f;
                // Brings the bent place back into 0 to 1: -0.02 becomes 0.98.
                bent -= new Vector2(MathF.Floor(bent.X), MathF.Floor(bent.Y));
                var lace = Math.Clamp(0.78f * TilingNoise.Cells(bent, 9, 8) + 0.34f * TilingNoise.Cells(bent, 21, 9), 0, 1);
                var soft = 0.5f + 0.5f * (TilingNoise.Soft(p.X * 5, p.Y * 5, 5, 10) * 1.05f + TilingNoise.Soft(p.X * 11, p.Y * 11, 11, 11) * 0.45f);
                var at = (y * Size + x) * 4;
                // Most of the water has little contrast; only slopes that face the sun are bright.
                pixels[at] = Byte(0.47f + 0.46f * lit / MathF.Sqrt(1 + lit * lit) + 1.2f * MathF.Max(0, lit - 0.95f));
                pixels[at + 1] = Byte(lace);
                pixels[at + 2] = Byte(lace * lace * lace);
                pixels[at + 3] = Byte(soft);
            }
        });
        return new Texture(Size, Size, pixels) { Name = "ripples", Repeat = true, Mipmaps = true, UsesNearestMipmap = true };
    }

    /// <summary>
    /// Adding 0.5 rounds instead of cutting off: 0.5 gives 128.
    /// </summary>
    private static byte Byte(float value) => (byte)(Math.Clamp(value, 0, 1) * 255 + 0.5f);
}
