/*
 * Lists the offers of the source item's rarity and trades the source for the chosen one. OnEnable
 * subscribes to additions and removals in the inventory, and each of them rebuilds the list, since
 * the entries depend on what the player owns. Each entry gets Trade as its callback.
 */
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Rules.Items;
using Zorth.Rules.Tables;

namespace Zorth.Client.Items;

/// <summary>Shows what an obsolete item can be traded for.</summary>
public sealed class TransmuteDialog : Dialog
{
    [Bound] private SceneObject m_items = null!;
    [Bound] private ItemShopEntry m_entryPrefab = null!;
    private InventoryItem m_transmuteSource = null!;

    public static TransmuteDialog Create(InventoryItem transmuteSource)
    {
        var dialog = GetInstance<TransmuteDialog>(DialogAssets.Require(nameof(TransmuteDialog)));
        // Must be set before the dialog is enabled, because the list is filtered by this item's
        // rarity.
        dialog.m_transmuteSource = transmuteSource;
        return dialog;
    }

    protected override void OnEnable()
    {
        this.Listen(InventoryController.OnAdd, Refresh);
        this.Listen(InventoryController.OnRemove, Refresh);
        Refresh(m_transmuteSource);
    }

    /// <summary>
    /// The argument only matches the event's signature; the list is rebuilt from the source and the
    /// whole inventory.
    /// </summary>
    private void Refresh(InventoryItemBase item)
    {
        if (InventoryController.Instance is not { } inventory)
            return;
        var owned = inventory.Items.Values.Select(thing => thing.BaseData.IDText).ToHashSet();
        m_items.DestroyImmediateChildren();
        foreach (var offer in StaticData.TransmuteItems.Where(row => row.Rarity == m_transmuteSource.ItemData.Rarity))
            m_entryPrefab.Object.Copy(m_items).Require<ItemShopEntry>().Prepare(offer, owned, m_transmuteSource, Trade);
    }

    private void Trade(ItemRow target)
    {
        InventoryController.Instance?.Transmute(m_transmuteSource, target);
        DialogManager.Instance?.PopAllDialogs();
    }
}
