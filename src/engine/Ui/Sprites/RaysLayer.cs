/*
 * Scatters the rays around the middle with a seeded random generator, then finds for each pixel
 * the strongest ray at its angle and fades the colour with distance.
 */
using System.Numerics;
using System.Runtime.CompilerServices;

namespace Zorth.Engine;

/// <summary>Rays of different widths from the middle, which fade outwards.</summary>
internal sealed class RaysLayer : SpriteLayer
{
    public int Count { get; init; }
    public Colour Colour { get; init; }

    /// <summary>The width of the rays, as a share of their distance.</summary>
    public float Width { get; init; }
    public int Seed { get; init; }
    public float Radius { get; init; }

    /// <summary>How much the rays fade up to the edge. From 1.15 on they end before it.</summary>
    public float Fade { get; init; }

    public override bool IsSlow => true;

    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    public override void Draw(PixelPaper paper, Vector2 size)
    {
        var (middle, half) = Place(paper, size);
        // The same seed gives the same rays, as long as the number and order of the random calls
        // below stay the same.
        var random = new Random(Seed);
        var rays = new (float Angle, float Half, float Strength)[Count];
        // Each ray's angle lies in the first 70% of its own slice. With 12 rays and a Width of
        // 0.5, slices are 30° and half widths about 2.6° to 9.4°.
        for (var i = 0; i < Count; i++)
            rays[i] = ((i + random.NextSingle() * 0.7f) * MathF.Tau / Count, Width * MathF.PI / Count * (0.35f + 0.9f * random.NextSingle()), 0.45f + 0.55f * random.NextSingle());
        for (var y = 0; y < paper.Height; y++)
        {
            for (var x = 0; x < paper.Width; x++)
            {
                var point = new Vector2(x + 0.5f, y + 0.5f) - middle;
                var cover = Radius > 0 ? BoxLayer.Cover(BoxLayer.Distance(point, half, Radius * paper.Each)) : 1;
                var distance = point.Length();
                if (cover <= 0 || distance < 0.5f)
                    continue;
                var angle = MathF.Atan2(point.Y, point.X);
                var light = 0f;
                foreach (var ray in rays)
                {
                    // Wraps around the circle: angles -3.1 and 3.1 are 0.08 apart, not 6.2.
                    var off = Math.Abs(MathF.IEEERemainder(angle - ray.Angle, MathF.Tau));
                    // Times the distance, the angle becomes pixels of arc, which smooths the ray's
                    // sides over one pixel.
                    light = Math.Max(light, ray.Strength * Math.Clamp((ray.Half - off) * distance + 0.5f, 0, 1) * Math.Clamp(1.3f - off / ray.Half, 0, 1));
                }
                var far = (point / half).Length();
                paper.Over(x, y, Colour, light * cover * Math.Clamp(1.15f - far * Fade, 0, 1));
            }
        }
    }
}
