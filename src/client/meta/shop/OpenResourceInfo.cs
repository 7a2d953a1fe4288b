using Zorth.Client.Ui;
using Zorth.Engine;

namespace Zorth.Client.Meta.Shops;

/// <summary>Opens information about a price's resource at a click.</summary>
public sealed class OpenResourceInfo : Behaviour, IPointerClick, IPointerPress, IPointerRelease
{
    /// <summary>Does nothing, but keeps the press from the object behind the price.</summary>
    public void OnPointerPress(PointerEvent e) { }

    public void OnPointerRelease(PointerEvent e) { }

    public void OnPointerClick(PointerEvent e)
    {
        if (Get<PriceLabel>()?.Cost is { } cost)
            ResourceInfoDialog.Create(cost.Type).Show();
    }
}
