using System.Numerics;

namespace Zorth.Engine;

/// <summary>Finds glyphs in the atlas and draws them there when first used: at their size on the screen, widened for outlines or blurred for shadows.</summary>
internal static class GlyphPictures
{
    private readonly record struct Key(FontFile Font, int Glyph, int Size, int Shift, int Wider, int Soft);

    /// <summary>A glyph's rectangle in the atlas, and the position of its upper left corner relative to the pen, in pixels, y up.</summary>
    internal readonly record struct Picture(Rect Part, Vector2 Corner, Vector2 Size);

    private static readonly Dictionary<Key, Picture> s_known = [];
    private static readonly PathRaster s_raster = new();
    private static float[] s_cover = [], s_other = [];
    private static byte[] s_pixels = [];
    private static int s_generation = -1;

    /// <param name="shift">How far it is moved to the right, in quarters of a pixel.</param>
    /// <param name="wider">Pixels by which the glyph grows on all sides.</param>
    /// <param name="soft">Pixels over which its edge fades.</param>
    public static Picture Get(FontFile font, int glyph, float size, int shift = 0, float wider = 0, float soft = 0)
    {
        var key = new Key(font, glyph, Math.Clamp((int)MathF.Round(size * 8), 8, 8 * 600), shift, (int)MathF.Round(wider * 4), (int)MathF.Round(soft * 2));
        if (s_generation != UiAtlas.Generation)
        {
            s_known.Clear();
            s_generation = UiAtlas.Generation;
        }
        if (s_known.TryGetValue(key, out var known))
            return known;
        var made = Make(key);
        if (s_generation != UiAtlas.Generation)
        {
            s_known.Clear();
            s_generation = UiAtlas.Generation;
        }
        return s_known[key] = made;
    }

    private static Picture Make(Key key)
    {
        var size = key.Size / 8f;
        var bounds = key.Font.Bounds(key.Glyph);
        if (bounds.Width <= 0 || bounds.Height <= 0)
            return default;
        var (wider, soft) = (key.Wider / 4f, key.Soft / 2f);
        var margin = 1 + (int)MathF.Ceiling(wider + soft);
        var left = (int)MathF.Floor(bounds.Min.X * size) - margin;
        var top = (int)MathF.Ceiling(bounds.Max.Y * size) + margin;
        var width = (int)MathF.Ceiling(bounds.Max.X * size + 1) + margin - left;
        var height = top - (int)MathF.Floor(bounds.Min.Y * size) + margin;
        s_raster.Begin(width, height);
        key.Font.Draw(key.Glyph, s_raster, new Matrix3x2(size, 0, 0, -size, key.Shift / 4f - left, top));
        var count = width * height;
        if (s_cover.Length < count)
            (s_cover, s_other, s_pixels) = (new float[count * 2], new float[count * 2], new byte[count * 8]);
        s_raster.Read(s_cover);
        if (wider > 0)
            Coverage.Widen(ref s_cover, ref s_other, width, height, wider);
        if (soft > 0)
            Coverage.Soften(ref s_cover, ref s_other, width, height, soft);
        for (var i = 0; i < count; i++)
            s_pixels.AsSpan(i * 4, 4).Fill((byte)(s_cover[i] * 255 + 0.5f));
        var part = UiAtlas.Put(width, height, s_pixels.AsSpan(0, count * 4));
        return new Picture(part, new Vector2(left, top), new Vector2(width, height));
    }
}
