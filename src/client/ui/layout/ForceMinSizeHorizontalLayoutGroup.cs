using Zorth.Engine;

namespace Zorth.Client.Ui;

/// <summary>A horizontal layout that is never made smaller than its children want it.</summary>
public sealed class ForceMinSizeHorizontalLayoutGroup : HorizontalLayout
{
    public override float MinWidth => PreferredWidth;

    public override float MinHeight => PreferredHeight;
}
