using System.Numerics;

namespace Zorth.Engine;

/// <summary>The repeating picture of which all water is made: ripples, lace, its square, and soft noise.</summary>
internal static class SeaTextures
{
    private const int Size = 512;

    private static readonly Lazy<Texture> s_ripples = new(Make);

    public static Texture Ripples => s_ripples.Value;

    private static float Fade(float t) => t * t * t * (t * (t * 6 - 15) + 10);

    private static uint Hash(int x, int y, int seed)
    {
        var h = (uint)(x * 374761393 + y * 668265263 + seed * 974634777);
        h = (h ^ h >> 13) * 1274126177;
        return h ^ h >> 16;
    }

    /// <summary>Gradient noise that repeats after a whole number of cells, about -1 to 1.</summary>
    private static float Noise(float x, float y, int period, int seed)
    {
        var (cx, cy) = ((int)MathF.Floor(x), (int)MathF.Floor(y));
        var (fx, fy) = (x - cx, y - cy);
        float Corner(int i, int j)
        {
            var turn = Hash(((cx + i) % period + period) % period, ((cy + j) % period + period) % period, seed) * (MathF.Tau / uint.MaxValue);
            var (sin, cos) = MathF.SinCos(turn);
            return cos * (fx - i) + sin * (fy - j);
        }
        var (u, v) = (Fade(fx), Fade(fy));
        var (a, b) = (Corner(0, 0) + (Corner(1, 0) - Corner(0, 0)) * u, Corner(0, 1) + (Corner(1, 1) - Corner(0, 1)) * u);
        return (a + (b - a) * v) * 1.5f;
    }

    /// <summary>0 in a cell's middle, 1 on its border.</summary>
    private static float Lace(Vector2 at, int cells, int seed)
    {
        at *= cells;
        var (cx, cy) = ((int)MathF.Floor(at.X), (int)MathF.Floor(at.Y));
        var (first, second) = (9f, 9f);
        for (var j = -1; j <= 1; j++)
        {
            for (var i = -1; i <= 1; i++)
            {
                var hash = Hash(((cx + i) % cells + cells) % cells, ((cy + j) % cells + cells) % cells, seed);
                var point = new Vector2(cx + i + 0.12f + 0.76f * (hash & 0xFFFF) / 65535f, cy + j + 0.12f + 0.76f * (hash >> 16) / 65535f);
                var distance = Vector2.Distance(point, at);
                if (distance < first)
                    (first, second) = (distance, first);
                else if (distance < second)
                    second = distance;
            }
        }
        return 1 - Math.Clamp((second - first) * 1.55f, 0, 1);
    }

    private static Texture Make()
    {
        var heights = new float[Size * Size];
        Parallel.For(0, Size, y =>
        {
            for (var x = 0; x < Size; x++)
            {
                var p = new Vector2(x, y) / Size;
                // Bent a little, so that ridges run in curves.
                var q = p + new Vector2(Noise(p.X * 3, p.Y * 3, 3, 1), Noise(p.X * 3, p.Y * 3, 3, 2)) * 0.075f;
                var sum = 0f;
                foreach (var (cells, weight, seed) in ((int, float, int)[])[(5, 1f, 3), (9, 0.46f, 4), (17, 0.17f, 5)])
                {
                    var ridge = 1 - MathF.Abs(Noise(q.X * cells, q.Y * cells, cells, seed));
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
                float Height(int dx, int dy) => heights[(y + dy + Size) % Size * Size + (x + dx + Size) % Size];
                var lit = (Height(1, 1) - Height(-1, -1)) * 8f;
                var p = new Vector2(x, y) / Size;
                var bent = p + new Vector2(Noise(p.X * 5, p.Y * 5, 5, 6), Noise(p.X * 5, p.Y * 5, 5, 7)) * 0.035f;
                bent -= new Vector2(MathF.Floor(bent.X), MathF.Floor(bent.Y));
                var lace = Math.Clamp(0.78f * Lace(bent, 9, 8) + 0.34f * Lace(bent, 21, 9), 0, 1);
                var soft = 0.5f + 0.5f * (Noise(p.X * 5, p.Y * 5, 5, 10) * 1.05f + Noise(p.X * 11, p.Y * 11, 11, 11) * 0.45f);
                var at = (y * Size + x) * 4;
                // Most of the water is quiet; a few slopes that face the sun flash.
                pixels[at] = Byte(0.47f + 0.46f * lit / MathF.Sqrt(1 + lit * lit) + 1.2f * MathF.Max(0, lit - 0.95f));
                pixels[at + 1] = Byte(lace);
                pixels[at + 2] = Byte(lace * lace * lace);
                pixels[at + 3] = Byte(soft);
            }
        });
        return new Texture(Size, Size, pixels) { Name = "ripples", Repeat = true, Mipmaps = true, Quick = true };
    }

    private static byte Byte(float value) => (byte)(Math.Clamp(value, 0, 1) * 255 + 0.5f);
}
