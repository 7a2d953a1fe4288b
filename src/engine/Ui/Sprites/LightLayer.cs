/*
 * Blends from one colour in the middle to another at the ellipse that touches the box's sides, and
 * leaves pixels outside it alone.
 */
using System.Numerics;
using System.Runtime.CompilerServices;

namespace Zorth.Engine;

/// <summary>A round light that fades from its middle to the edge.</summary>
internal sealed class LightLayer : SpriteLayer
{
    public Colour Colour { get; init; }
    public Colour Edge { get; init; }
    public float Power { get; init; }
    public bool Adds { get; init; }

    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    public override void Draw(PixelPaper paper, Vector2 size)
    {
        var (middle, half) = Place(paper, size);
        for (var y = 0; y < paper.Height; y++)
        {
            for (var x = 0; x < paper.Width; x++)
            {
                // Divided by the half size, so 1 is the edge in any direction, even if the box
                // isn't square.
                var distance = ((new Vector2(x + 0.5f, y + 0.5f) - middle) / half).Length();
                if (distance >= 1)
                    continue;
                // A higher power keeps the middle colour further out: at distance 0.5, power 1
                // ends in a mix of 0.5, power 2 in 0.16.
                var t = MathF.Pow(distance, Power);
                t = t * t * (3 - 2 * t);
                var colour = Colour.Mix(Colour, Edge, t);
                if (Adds)
                    paper.Light(x, y, colour, 1);
                else
                    paper.Over(x, y, colour, 1);
            }
        }
    }
}
