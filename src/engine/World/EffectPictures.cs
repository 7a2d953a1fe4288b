using System.Numerics;

namespace Zorth.Engine;

/// <summary>The pictures of particles, such as smoke, fire and sparks, in one texture. It is painted on another thread when first used.</summary>
public static class EffectPictures
{
    public const int Width = 1024, Height = 512;

    // Empty pixels around each picture, so that its neighbours don't show when it is drawn small.
    private const int Margin = 7;

    private static readonly Lazy<(Texture Texture, Dictionary<string, Rect[]> Cells)> s_made = new(Make);

    public static Texture Texture => s_made.Value.Texture;

    /// <summary>How many variants a picture has. Unknown names stand for "glow".</summary>
    public static int Cells(string name) => Find(name).Length;

    public static (Texture Texture, Rect Part) Get(string name, int variant = 0)
    {
        var cells = Find(name);
        return (s_made.Value.Texture, cells[variant % cells.Length]);
    }

    private static Rect[] Find(string name) => s_made.Value.Cells.TryGetValue(name, out var cells) ? cells : s_made.Value.Cells["glow"];

    private static (Texture, Dictionary<string, Rect[]>) Make()
    {
        var paint = new PuffPainter(Width, Height);
        var cells = new Dictionary<string, Rect[]>();
        var (x, y, row) = (0, 0, 0);
        void Add(string name, int size, Action<Rect, int> draw, int variants = 1, int height = 0)
        {
            if (height == 0)
                height = size;
            var parts = new Rect[variants];
            for (var i = 0; i < variants; i++)
            {
                if (x + size > Width)
                    (x, y, row) = (0, y + row, 0);
                var inner = new Rect(x + Margin, y + Margin, size - 2 * Margin, height - 2 * Margin);
                draw(inner, i);
                parts[i] = new Rect(inner.Min / new Vector2(Width, Height), inner.Size / new Vector2(Width, Height));
                x += size;
                row = Math.Max(row, height);
            }
            cells[name] = parts;
        }
        // These are lit from the upper left, so particles must hardly rotate them.
        Add("splash", 256, paint.PaintSplash, 1, 256);
        Add("star", 256, paint.PaintStar);
        Add("puff", 128, paint.PaintPuff, 4);
        Add("flame", 128, paint.PaintFlame, 2);
        Add("glow", 128, (r, _) => paint.PaintGlow(r));
        Add("ball", 64, (r, _) => paint.PaintBall(r));
        Add("drop", 64, (r, _) => paint.PaintDrop(r));
        Add("spark", 64, (r, _) => paint.PaintSpark(r));
        Add("ring", 128, (r, _) => paint.PaintRing(r));
        Add("bubble", 64, (r, _) => paint.PaintBubble(r));
        Add("streak", 64, (r, _) => paint.PaintStreak(r));
        Add("dome", 128, (r, _) => paint.PaintDome(r));
        (x, y, row) = (0, y + row, 0);
        Add("fire", 128, paint.PaintFire, 4);
        Add("chip", 64, paint.PaintChip, 4);
        return (new Texture(Width, Height, paint.ToBytes()) { Name = "effects", Mipmaps = true }, cells);
    }
}
