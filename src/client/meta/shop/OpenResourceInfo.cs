using Zorth.Engine;
using Zorth.UI;

namespace Zorth.Meta;

/// <summary>Lets a tap on a price tell about its resource.</summary>
public sealed class OpenResourceInfo : Behaviour, IPointerClick
{
    public void OnPointerClick(PointerEvent e)
    {
        if (Get<PriceLabel>()?.Cost is { } cost)
            ResourceInfoDialog.Create(cost.Type).Show();
    }
}
