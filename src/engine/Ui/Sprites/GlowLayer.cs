/*
 * Draws a coloured band along the edge of a rounded box: a pixel's distance from that edge decides
 * how much colour it gets, falling to nothing at the reach.
 */
using System.Numerics;
using System.Runtime.CompilerServices;

namespace Zorth.Engine;

/// <summary>A glow around a box, outside or inside of its edge.</summary>
internal sealed class GlowLayer : SpriteLayer
{
    public float Radius { get; init; }
    public float Reach { get; init; }
    public Colour Colour { get; init; }
    public bool Inwards { get; init; }

    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    public override void Draw(PixelPaper paper, Vector2 size)
    {
        var (middle, half) = Place(paper, size);
        var (radius, reach) = (Radius * paper.Each, Math.Max(1, Reach * paper.Each));
        for (var y = 0; y < paper.Height; y++)
        {
            for (var x = 0; x < paper.Width; x++)
            {
                var distance = BoxLayer.Distance(new Vector2(x + 0.5f, y + 0.5f) - middle, half, radius);
                var away = Inwards ? -distance : distance;
                if (away < -0.5f)
                    continue;
                var fade = Math.Clamp(1 - away / reach, 0, 1);
                // Squared, so it drops quickly at first: with a reach of 10, a pixel 5 away gets
                // 0.25. The last factor smooths the edge itself over one pixel.
                paper.Over(x, y, Colour, fade * fade * Math.Clamp(away + 0.5f, 0, 1));
            }
        }
    }
}
