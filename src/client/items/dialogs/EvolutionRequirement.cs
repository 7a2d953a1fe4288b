using Zorth.Client.Accounts;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Rules.Items;
using Zorth.Rules.Tables;

namespace Zorth.Client.Items;

/// <summary>One item or resource that an upgrade needs, with a tick if the player has enough, or with the amount that is missing.</summary>
public sealed class EvolutionRequirement : Behaviour
{
    [Bound] private SceneObject m_itemIconRoot = null!;
    [Bound] private Image m_resourceIcon = null!;
    [Bound] private Label m_count = null!;
    [Bound] private SceneObject m_checkbox = null!;
    [Bound] private Label m_missing = null!;
    [Bound] private TextLocalizer m_owned = null!;
    private Price? m_price;

    /// <summary>The item's icon; null if it is a resource.</summary>
    public ItemIcon? ItemIcon => m_itemIconRoot.GetInChildren<ItemIcon>(true);

    /// <summary>Shows an item of which several may be needed.</summary>
    public void PrepareItem(uint itemID, int owned, int needed)
    {
        ShowItem(BaseItemIcon.Create(itemID), ItemInfoDialog.Mode.View);
        ShowCount(owned, needed);
    }

    /// <summary>Shows an item that the player lacks.</summary>
    public void PrepareItem(string itemID)
    {
        ShowItem(BaseItemIcon.Create(itemID), null);
        ShowCount(0, 1);
    }

    /// <summary>Shows an item of the player's that will be used up.</summary>
    public void PrepareItem(InventoryItemBase item)
    {
        ShowItem(BaseItemIcon.Create(item), ItemInfoDialog.Mode.View);
        ShowCount(1, 1);
    }

    public void PrepareResource(Price price)
    {
        m_itemIconRoot.DestroyChildren();
        m_price = price;
        m_resourceIcon.Object.Active = true;
        m_resourceIcon.Sprite = ZorthResources.GetLargeIcon(price.Type) ?? ZorthResources.GetIcon(price.Type);
        ShowCount(ZorthResources.Get(price.Type), price.Value);
    }

    private void ShowItem(BaseItemIcon? icon, ItemInfoDialog.Mode? mode)
    {
        m_itemIconRoot.DestroyChildren();
        m_price = null;
        m_resourceIcon.Object.Active = false;
        if (icon == null)
            return;
        icon.DisableDragging();
        icon.SetClickAction(null);
        if (mode is { } opened)
            icon.OpenInfoFromClick(opened);
        icon.FillInto(m_itemIconRoot);
    }

    private void ShowCount(int have, int need)
    {
        m_count.Text = StringUtils.ToStringWithThousandSeparators(need);
        m_checkbox.Active = have >= need;
        m_missing.Object.Active = have < need;
        m_missing.Text = "−" + StringUtils.ToStringWithThousandSeparators(need - have);
        m_owned.SetTextAndArguments("MT_CURRENT_AMOUNT", StringUtils.ToStringWithThousandSeparators(have));
    }

    /// <summary>Shows where to get the resource.</summary>
    public void ResourceClicked()
    {
        if (m_price is { } price)
            Doors.Open("resource", price.Type);
    }
}
