/*
 * Draws another sprite's recipe in place, giving its layers the same paper and size, in their
 * order.
 */
using System.Numerics;

namespace Zorth.Engine;

/// <summary>Draws all layers of another sprite.</summary>
internal sealed class OtherLayer : SpriteLayer
{
    public required string Of { get; init; }

    /// <summary>
    /// False if that sprite has no recipe; Draw throws then.
    /// </summary>
    public override bool IsSlow => Sprite.Load(Of)?.Recipe is { IsSlow: true };

    public override void Draw(PixelPaper paper, Vector2 size)
    {
        var recipe = Sprite.Load(Of)?.Recipe ?? throw new FormatException($"there is no sprite \"{Of}\" made by a recipe");
        foreach (var layer in recipe.Layers)
            layer.Draw(paper, size);
    }
}
