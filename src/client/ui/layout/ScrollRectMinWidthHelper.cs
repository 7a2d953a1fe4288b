using Zorth.Engine;

namespace Zorth.Client.Ui;

/// <summary>Keeps a layout element at least as wide as its own rectangle: content that is narrower than its list then fills it.</summary>
public sealed class ScrollRectMinWidthHelper : Behaviour
{
    [Bound] private LayoutElement m_layoutElement = null!;

    protected override void OnRectChanged() => m_layoutElement.MinWidth = Object.Rect.Width;
}
