using Zorth.Client.Ui;
using Zorth.Engine;

namespace Zorth.Client.Meta.Shops;

/// <summary>Lets a tap on a price tell about its resource.</summary>
public sealed class OpenResourceInfo : Behaviour, IPointerClick, IPointerPress, IPointerRelease
{
    /// <summary>The press is meant for the price, and not for what lies behind it.</summary>
    public void OnPointerPress(PointerEvent e) { }

    public void OnPointerRelease(PointerEvent e) { }

    public void OnPointerClick(PointerEvent e)
    {
        if (Get<PriceLabel>()?.Cost is { } cost)
            ResourceInfoDialog.Create(cost.Type).Show();
    }
}
