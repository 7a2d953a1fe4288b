/*
 * Softens the edge of a box moved down from the real one: coverage falls from full to none across
 * a band centred on the moved edge.
 */
using System.Numerics;
using System.Runtime.CompilerServices;

namespace Zorth.Engine;

/// <summary>The soft shadow of a box with round corners.</summary>
internal sealed class ShadowLayer : SpriteLayer
{
    public float Radius { get; init; }
    public float Down { get; init; }
    public float Soft { get; init; }
    public Colour Colour { get; init; }

    /// <summary>Whether the area of the box itself is left out, for transparent boxes.</summary>
    public bool IsOutside { get; init; }

    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    public override void Draw(PixelPaper paper, Vector2 size)
    {
        var (middle, half) = Place(paper, size);
        // At least 1, since the distance is divided by it below.
        var (radius, soft) = (Radius * paper.Each, Math.Max(1, Soft * paper.Each));
        for (var y = 0; y < paper.Height; y++)
        {
            for (var x = 0; x < paper.Width; x++)
            {
                var point = new Vector2(x + 0.5f, y + 0.5f) - middle;
                var distance = BoxLayer.Distance(point - new Vector2(0, Down * paper.Each), half, radius + soft / 2);
                // With a softness of 8 pixels, 4 inside the edge gives 1, the edge 0.5 and 4
                // outside 0.
                var t = Math.Clamp(0.5f - distance / soft, 0, 1);
                var cover = t * t * (3 - 2 * t);
                // Measured from the unmoved box, so the shadow doesn't show through a transparent
                // one.
                if (IsOutside)
                    cover *= 1 - BoxLayer.Cover(BoxLayer.Distance(point, half, radius));
                paper.Over(x, y, Colour, cover);
            }
        }
    }
}
