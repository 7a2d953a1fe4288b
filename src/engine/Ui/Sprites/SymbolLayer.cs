/*
 * Paints one glyph of the icon font in one colour, with an optional outline behind it. Draw fits
 * the glyph into the layer's rectangle and rasterises it into one coverage value for each pixel of
 * the paper, through which Paint lays the colour. The outline is the same coverage widened, and
 * must be painted first so that the symbol lies on top.
 */
using System.Numerics;
using System.Runtime.CompilerServices;

namespace Zorth.Engine;

/// <summary>A symbol of the icon font, centred by its visible shape.</summary>
internal sealed class SymbolLayer : SpriteLayer
{
    public required string Glyph { get; init; }
    public Colour Colour { get; init; }
    public (float Width, Colour Colour)? Outline { get; init; }
    public float Turn { get; init; }

    public override void Draw(PixelPaper paper, Vector2 size)
    {
        var font = Fonts.Get(FontWeight.Icons);
        var glyph = font.FindByName(Glyph);
        if (glyph == 0)
            throw new FormatException($"there is no symbol \"{Glyph}\"");
        var (middle, half) = Place(paper, size);
        if (Outline is { } line)
        {
            // The symbol must not be cut off at the edges.
            var room = Vector2.Min(middle - half, new Vector2(paper.Width, paper.Height) - middle - half);
            // Only the part of the outline that has no room is taken off: 6 pixels of outline with
            // 2 pixels of room shrink each half by 4.
            half -= new Vector2(Math.Max(0, line.Width * paper.Each - Math.Min(room.X, room.Y)));
        }
        var bounds = font.Bounds(glyph);
        // Symbols are drawn to one height; only wide ones must shrink.
        var fit = Math.Min(half.Y * 2, half.X * 2 / Math.Max(1, Math.Max(bounds.Width, bounds.Height)));
        var raster = new PathRaster();
        raster.Begin(paper.Width, paper.Height);
        // The steps apply from left to right. The glyph is centred on the origin before it is
        // turned, so that it spins about its own middle, and the negative scale flips it because
        // rows on the paper run downwards.
        var place = Matrix3x2.CreateTranslation(-bounds.Centre) * Matrix3x2.CreateScale(fit, -fit) * Matrix3x2.CreateRotation(Turn * MathF.PI / 180) * Matrix3x2.CreateTranslation(middle);
        font.Draw(glyph, raster, place);
        var (cover, other) = (new float[paper.Width * paper.Height], new float[paper.Width * paper.Height]);
        raster.Read(cover);
        if (Outline is { } outline)
        {
            // Widened on a copy, because the symbol itself still needs the original coverage.
            var wide = (float[])cover.Clone();
            Coverage.Widen(ref wide, ref other, paper.Width, paper.Height, outline.Width * paper.Each);
            Paint(paper, wide, outline.Colour);
        }
        Paint(paper, cover, Colour);
    }

    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    private static void Paint(PixelPaper paper, float[] cover, Colour colour)
    {
        for (var i = 0; i < cover.Length; i++)
            paper.Over(i % paper.Width, i / paper.Width, colour, cover[i]);
    }
}
