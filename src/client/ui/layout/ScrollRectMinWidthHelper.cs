using Zorth.Engine;

namespace Zorth.UI;

/// <summary>Gives its own width to a layout element as the least one.</summary>
public sealed class ScrollRectMinWidthHelper : Behaviour
{
    [Bound] private LayoutElement m_layoutElement = null!;

    protected override void OnRectChanged() => m_layoutElement.MinWidth = Object.Rect.Width;
}
