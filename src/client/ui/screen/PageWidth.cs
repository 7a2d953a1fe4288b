using System.Numerics;
using Zorth.Engine;

namespace Zorth.Client.Ui;

/// <summary>Limits a page's width and centres it on very wide screens; on others the page reaches the margins.</summary>
public sealed class PageWidth : Behaviour
{
    private const float MaxWidth = 2660, Margin = 36;

    protected override void OnEnable() => Fit();

    protected override void OnUpdate() => Fit();

    private void Fit()
    {
        var (rect, room) = (Object.Rect, Object.Parent!.Rect.Width);
        var inset = MathF.Max(Margin, (room - MaxWidth) / 2);
        if (rect.OffsetMin.X == inset && rect.OffsetMax.X == -inset)
            return;
        (rect.AnchorMin, rect.AnchorMax) = (rect.AnchorMin with { X = 0 }, rect.AnchorMax with { X = 1 });
        (rect.OffsetMin, rect.OffsetMax) = (new Vector2(inset, rect.OffsetMin.Y), new Vector2(-inset, rect.OffsetMax.Y));
    }
}
