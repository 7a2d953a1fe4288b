/*
 * Refits on start and on every update, so a new sprite or parent size takes effect without a
 * notification.
 */
using System.Numerics;
using Zorth.Engine;

namespace Zorth.UI;

/// <summary>Lets an image cover its parent without distorting it.</summary>
public sealed class FullscreenFitter : Behaviour
{
    protected override void OnStart() => Fit();

    protected override void OnUpdate() => Fit();

    private void Fit()
    {
        if (Get<Image>()?.Sprite is not { Size: { X: > 0, Y: > 0 } sprite } || Object.Parent?.Transform is not RectTransform { Size: { X: > 0, Y: > 0 } parent })
            return;
        var shape = sprite.X / sprite.Y;
        // A 200 x 100 sprite in a 100 x 100 parent has shape 2 and gets 200 x 100.
        Object.Rect.SizeDelta = shape >= parent.X / parent.Y ? new Vector2(shape * parent.Y, parent.Y) : new Vector2(parent.X, parent.X / shape);
    }
}
