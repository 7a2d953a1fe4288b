/*
 * Fits a square picture of the model, as large as the shorter side allows, into the middle of the
 * box; without a picture it draws nothing.
 */
using System.Numerics;

namespace Zorth.Engine;

/// <summary>Draws the picture of a model.</summary>
internal sealed class ModelLayer : SpriteLayer
{
    public required string Model { get; init; }
    public Colour Tint { get; init; } = Colour.White;

    public override bool IsSlow => true;

    public override void Draw(PixelPaper paper, Vector2 size)
    {
        var (middle, half) = Place(paper, size);
        var edge = (int)MathF.Round(Math.Min(half.X, half.Y) * 2);
        if (edge < 1 || ModelPictures.Paint(Model, edge) is not { } pixels)
            return;
        var (left, top) = ((int)MathF.Round(middle.X - edge / 2f), (int)MathF.Round(middle.Y - edge / 2f));
        // Brings the bytes down to 0 to 1 and multiplies all four parts by the tint's alpha, so
        // they stay premultiplied.
        var tint = new Vector4(Tint.R, Tint.G, Tint.B, 1) * Tint.A / 255;
        // Starts at the first row on the paper: a top of -5 skips five rows.
        for (var y = Math.Max(0, -top); y < edge && top + y < paper.Height; y++)
        {
            for (var x = Math.Max(0, -left); x < edge && left + x < paper.Width; x++)
            {
                var at = (y * edge + x) * 4;
                if (pixels[at + 3] != 0)
                    paper.Over(left + x, top + y, new Vector4(pixels[at], pixels[at + 1], pixels[at + 2], pixels[at + 3]) * tint);
            }
        }
    }
}
