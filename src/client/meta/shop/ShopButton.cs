/*
 * Switches on a page of the shop at a click and highlights the button of the active tab. GoTo sets
 * the shop's Source before it enables the page, where ShopAnalytics reads it.
 */
using Zorth.Client.Ui;
using Zorth.Engine;

namespace Zorth.Client.Meta.Shops;

/// <summary>A button at the shop's left side that opens a page.</summary>
public sealed class ShopButton : DialogTabButtonBase
{
    [Bound] private SceneObject m_highlight = null!;
    [Bound] private SceneObject m_page = null!;

    public override void SetActive(bool active)
    {
        base.SetActive(active);
        m_highlight.Active = active;
    }

    public void Clicked() => GoTo(m_page);

    public void GoTo(SceneObject page)
    {
        if (GetInParents<IAPShopDialog>() is { } shop)
            shop.Source = nameof(ShopButton);
        page.Active = true;
    }
}
