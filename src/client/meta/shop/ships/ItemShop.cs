/*
 * Lists the store items of one rarity, and builds the list anew when the page is enabled, another
 * rarity is chosen or the inventory gets an item. The choice is kept in m_rarity, so it is still
 * there when the page is enabled again.
 */
using Zorth.Client.Items;
using Zorth.Engine;
using Zorth.Rules.Items;
using Zorth.Rules.Tables;

namespace Zorth.Client.Meta.Shops;

/// <summary>The shop's page with items that are always for sale, by rarity.</summary>
public sealed class ItemShop : ShopPage
{
    [Bound] private SceneObject m_items = null!;
    [Bound] private ItemShopEntry m_entryPrefab = null!;
    [Bound] private SceneObject m_legendaryTip = null!;
    [Bound] private List<Toggle> m_rarities = [];
    /// <summary>
    /// Counts from 1, but m_rarities from 0: rarity 3 has the toggle at index 2.
    /// </summary>
    private int m_rarity = 1;

    protected override void OnEnable()
    {
        base.OnEnable();
        this.Listen(InventoryController.OnAdd, Added);
        m_rarities[m_rarity - 1].Set(true, false);
        Refresh();
    }

    private void Added(InventoryItemBase thing) => Refresh();

    /// <summary>
    /// On a change from rarity 1 to 3, the toggle at index 0 is skipped and index 2 is found, which
    /// gives 3.
    /// </summary>
    public void RarityChanged(bool chosen)
    {
        // The toggle of the previous rarity is still on at this moment.
        if (!chosen || m_rarities.FindIndex(rarity => rarity.Value && rarity != m_rarities[m_rarity - 1]) is not (>= 0 and var place))
            return;
        m_rarity = place + 1;
        Refresh();
    }

    private void Refresh()
    {
        if (InventoryController.Instance is not { } inventory)
            return;
        var owned = inventory.Items.Values.Select(thing => thing.BaseData.IDText).ToHashSet();
        // The |= below calls Prepare for each row, even after one has returned true, so no entry
        // stays unfilled.
        var hasOne = false;
        m_items.DestroyImmediateChildren();
        foreach (var row in StaticData.StoreItems.Where(row => row.Rarity == m_rarity))
            hasOne |= m_entryPrefab.Object.Copy(m_items).Require<ItemShopEntry>().Prepare(row, owned, null, _ => ShopController.BuyStoreItem(row));
        m_legendaryTip.Active = !(m_rarity == 5 && hasOne);
    }
}
