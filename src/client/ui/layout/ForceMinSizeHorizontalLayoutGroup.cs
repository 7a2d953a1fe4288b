using Zorth.Engine;

namespace Zorth.Client.Ui;

/// <summary>A horizontal layout whose minimum size is its preferred size, so that its children are never squeezed.</summary>
public sealed class ForceMinSizeHorizontalLayoutGroup : HorizontalLayout
{
    public override float MinWidth => PreferredWidth;

    public override float MinHeight => PreferredHeight;
}
