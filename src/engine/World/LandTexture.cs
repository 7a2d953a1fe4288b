using System.Numerics;

namespace Zorth.Engine;

/// <summary>
/// The texture with details of land near the camera. Red is layers and cracks of rock, green is tufts of grass and ripples of sand; a half changes
/// nothing. Blue is flowers, alpha their colour from yellow to white.
/// </summary>
internal static class LandTexture
{
    private const int Size = 256;

    private static readonly Lazy<Texture> s_made = new(Make);

    public static Texture Picture => s_made.Value;

    private static Texture Make()
    {
        var pixels = new byte[Size * Size * 4];
        Parallel.For(0, Size, y =>
        {
            for (var x = 0; x < Size; x++)
            {
                var p = new Vector2(x, y) / Size;
                var at = (y * Size + x) * 4;
                pixels[at] = Byte(Rock(p));
                pixels[at + 1] = Byte(0.5f + 0.30f * TilingNoise.Soft(p.X * 9, p.Y * 9, 9, 21) + 0.22f * TilingNoise.Soft(p.X * 31, p.Y * 31, 31, 22)
                    + 0.34f * TilingNoise.Soft(p.X * 4, p.Y * 4, 4, 28));
                // Flowers grow in patches.
                var patch = TilingNoise.Soft(p.X * 5, p.Y * 5, 5, 29);
                pixels[at + 2] = Byte(Math.Clamp(patch * 5 - 0.9f, 0, 1) * Math.Clamp(1.6f - TilingNoise.Cells(p, 26, 30) * 4.2f, 0, 1));
                pixels[at + 3] = Byte(0.5f + 4 * TilingNoise.Soft(p.X * 3, p.Y * 3, 3, 31));
            }
        });
        return new Texture(Size, Size, pixels) { Name = "land", Repeat = true, Mipmaps = true, UsesNearestMipmap = true };
    }

    private static float Rock(Vector2 p)
    {
        // The layers are nearly level; each has its own tone, a light upper edge and a dark lower one.
        var swing = 0.35f * TilingNoise.Soft(p.X * 3, p.Y * 3, 3, 23) + 0.1f * TilingNoise.Soft(p.X * 11, p.Y * 5, 55, 24);
        var high = p.Y * 6 + swing;
        var layer = MathF.Floor(high);
        var within = high - layer;
        var tone = MathF.Sin((layer % 6 + 6) % 6 * 2.4f) * 0.17f;
        var edge = 0.16f * Math.Clamp(1 - (1 - within) * 9, 0, 1) - 0.24f * Math.Clamp(1 - within * 7, 0, 1);
        // A few vertical cracks run through the layers.
        var bent = p + new Vector2(TilingNoise.Soft(p.X * 5, p.Y * 5, 5, 25) * 0.05f, 0);
        bent -= new Vector2(MathF.Floor(bent.X), MathF.Floor(bent.Y));
        var crack = MathF.Pow(TilingNoise.Cells(bent, 4, 26), 14);
        var grain = 0.07f * TilingNoise.Soft(p.X * 40, p.Y * 40, 40, 27);
        return 0.5f + tone + edge - 0.11f * crack + grain;
    }

    private static byte Byte(float value) => (byte)(Math.Clamp(value, 0, 1) * 255 + 0.5f);
}
