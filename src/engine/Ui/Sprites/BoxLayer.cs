using System.Numerics;
using System.Runtime.CompilerServices;

namespace Zorth.Engine;

/// <summary>A box with round corners: a gradient from top to bottom, with an optional border inside its edge and a light line along its upper edge.</summary>
internal sealed class BoxLayer : SpriteLayer
{
    public float Radius { get; init; }
    public (Colour From, Colour To)? Fill { get; init; }
    public (float Width, Colour Colour)? Rim { get; init; }
    public Colour? RimBelow { get; init; }
    public (float Width, Colour Colour)? Light { get; init; }

    /// <summary>Whether the gradient goes from left to right instead.</summary>
    public bool Across { get; init; }

    /// <summary>Which corners are round: those at the "top", "bottom", "left" or "right"; null for all.</summary>
    public string? Corners { get; init; }

    public static (Colour, Colour)? Colours(string? text)
    {
        if (text == null)
            return null;
        var parts = text.Split(' ', StringSplitOptions.RemoveEmptyEntries);
        return (Colour.Parse(parts[0]), Colour.Parse(parts[^1]));
    }

    public static (float, Colour)? Line(string? text)
    {
        if (text == null)
            return null;
        var parts = text.Split(' ', StringSplitOptions.RemoveEmptyEntries);
        return parts.Length == 2 ? (SpriteRecipe.Number(parts[0]), Colour.Parse(parts[1])) : throw new FormatException($"\"{text}\" needs a width and a colour");
    }

    /// <summary>The distance of a point from a box with round corners; negative inside.</summary>
    public static float Distance(Vector2 point, Vector2 half, float radius)
    {
        radius = Math.Min(radius, Math.Min(half.X, half.Y));
        var corner = Vector2.Abs(point) - half + new Vector2(radius);
        return Vector2.Max(corner, Vector2.Zero).Length() + Math.Min(Math.Max(corner.X, corner.Y), 0) - radius;
    }

    public static float Cover(float distance) => Math.Clamp(0.5f - distance, 0, 1);

    private float RadiusAt(Vector2 point, float radius) => Corners switch
    {
        "top" when point.Y > 0 => 0,
        "bottom" when point.Y < 0 => 0,
        "left" when point.X > 0 => 0,
        "right" when point.X < 0 => 0,
        _ => radius,
    };

    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    public override void Draw(PixelPaper paper, Vector2 size)
    {
        var (middle, half) = Place(paper, size);
        var radius = Radius * paper.Each;
        var from = Vector2.Max(middle - half - Vector2.One, Vector2.Zero);
        var to = Vector2.Min(middle + half + Vector2.One, new Vector2(paper.Width, paper.Height));
        var (left, right) = ((int)from.X, (int)MathF.Ceiling(to.X));
        // Between the round corners all pixels of a row have the same colour, unless the gradient is horizontal.
        var edge = MathF.Max(radius, ((Rim?.Width ?? 0) + (Light?.Width ?? 0)) * paper.Each + 2);
        var middleFrom = Math.Clamp((int)MathF.Ceiling(middle.X - half.X + edge), left, right);
        var middleTo = Math.Clamp((int)(middle.X + half.X - edge), middleFrom, right);
        if (Across)
            middleTo = middleFrom;
        // This far inside there is only the fill, without border or light.
        var deep = -1 - Math.Max(Rim?.Width ?? 0, Light?.Width ?? 0) * paper.Each;
        for (var y = (int)from.Y; y < (int)MathF.Ceiling(to.Y); y++)
        {
            for (var x = left; x < middleFrom; x++)
                paper.Over(x, y, At(x, y));
            if (middleTo > middleFrom)
                paper.Over(middleFrom, middleTo, y, At(middleFrom, y));
            for (var x = middleTo; x < right; x++)
                paper.Over(x, y, At(x, y));
        }

        // Premultiplied: the fill, the light line and the rim over each other.
        [MethodImpl(MethodImplOptions.AggressiveOptimization)]
        Vector4 At(int x, int y)
        {
            var point = new Vector2(x + 0.5f, y + 0.5f) - middle;
            var distance = Distance(point, half, RadiusAt(point, radius));
            var cover = Cover(distance);
            if (cover <= 0)
                return default;
            var all = Vector4.Zero;
            var along = Math.Clamp((Across ? point.X / half.X : point.Y / half.Y) * 0.5f + 0.5f, 0, 1);
            if (Fill is { } fill)
                all = PixelPaper.Over(all, Colour.Mix(fill.From, fill.To, along), cover);
            if (distance < deep)
                return all;
            if (Light is { } light && point.Y < 0)
            {
                var shifted = point - new Vector2(0, light.Width * paper.Each);
                all = PixelPaper.Over(all, light.Colour, cover - Math.Min(cover, Cover(Distance(shifted, half, RadiusAt(shifted, radius)))));
            }
            if (Rim is { } rim)
                all = PixelPaper.Over(all, RimBelow is { } below ? Colour.Mix(rim.Colour, below, along) : rim.Colour, cover - Math.Min(cover, Cover(distance + rim.Width * paper.Each)));
            return all;
        }
    }
}
