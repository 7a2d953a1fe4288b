using Zorth.Engine;

namespace Zorth.UI;

/// <summary>Children side by side that no layout above may squeeze.</summary>
public sealed class ForceMinSizeHorizontalLayoutGroup : HorizontalLayout
{
    public override float MinWidth => PreferredWidth;

    public override float MinHeight => PreferredHeight;
}
