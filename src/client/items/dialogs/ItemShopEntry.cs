using Zorth.Client.Accounts;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Rules.Items;
using Zorth.Rules.Tables;

namespace Zorth.Client.Items;

/// <summary>An item that can be bought or traded for, with its main value now and after all upgrades.</summary>
public sealed class ItemShopEntry : Behaviour
{
    [Bound] private TextLocalizer m_name = null!;
    [Bound] private ItemIcon m_item = null!;
    [Bound] private SceneObject m_buyButton = null!;
    [Bound] private PriceLabel m_price = null!;
    [Bound] private SceneObject m_transmuteButton = null!;
    [Bound] private TransmuteLabel m_transmuteSource = null!;
    [Bound] private SceneObject m_checkmark = null!;
    [Bound] private SceneObject m_yours = null!;
    [Bound] private TextLocalizer m_locked = null!;
    [Bound] private Stat m_stat = null!;
    [Bound] private Stat m_statMax = null!;

    /// <param name="owned">The ids of all items that the player owns.</param>
    /// <param name="source">The item that is traded for it; null if it is for sale.</param>
    /// <param name="take">Buys it, or trades for it.</param>
    /// <returns>Whether the player owns the item at any stage.</returns>
    public bool Prepare(StoreItemRow entry, IReadOnlySet<string> owned, InventoryItem? source, Action<ItemRow> take)
    {
        var first = BaseItemRow.GetRow<ItemRow>(entry.ItemID) ?? throw new KeyNotFoundException($"There is no item {entry.ItemID}");
        var row = source?.TransmuteTarget(entry) ?? first;
        m_name.SetTextAndArguments(row.Name);
        m_item.Prepare(row);
        m_item.DisableDragging();
        var isOwned = first.ItemEvoPath.Exists(owned.Contains);
        var price = entry is { Currency: { } currency, Cost: { } cost } ? new Price(currency, cost) : default(Price?);
        m_transmuteButton.Active = source != null;
        var isLocked = source == null && !isOwned && entry.CaptainLevelLimit > Captain.Level;
        m_buyButton.Active = source == null && !isOwned && !isLocked && price != null;
        m_locked.Object.Active = isLocked;
        m_locked.SetArguments(entry.CaptainLevelLimit ?? 1);
        m_checkmark.Active = isOwned;
        m_yours.Active = source == null && isOwned;
        if (source != null)
        {
            m_transmuteSource.Prepare(source, true);
            m_item.OpenInfoFromClick(ItemInfoDialog.Mode.Transmute, new ItemInfoParams { TransmuteFrom = source, Deal = new Deal(default, () => take(row)) });
        }
        else if (m_buyButton.Active)
        {
            m_price.Prepare(price!.Value, overrideColor: true);
            m_item.OpenInfoFromClick(ItemInfoDialog.Mode.Buy, new ItemInfoParams { Deal = new Deal(price.Value, () => take(row)) });
        }
        else
        {
            m_item.OpenInfoFromClick(ItemInfoDialog.Mode.View);
        }
        m_stat.Prepare(new InventoryItem(row.ID, 0), Stat.StatType.PRIMARY);
        m_statMax.Prepare(new InventoryItem(BaseItemRow.GetRow<ItemRow>(first.ItemEvoPath[^1])!.ID, int.MaxValue), Stat.StatType.PRIMARY);
        return isOwned;
    }

    /// <summary>Opens the item's dialog, where it can be bought.</summary>
    public void BuyClicked() => m_item.Click();
}
