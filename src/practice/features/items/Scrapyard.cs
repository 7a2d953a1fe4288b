/*
 * Answers four client messages about stored items. Each handler gets the item that the message's
 * id finds, or null, and turns it into a typed item whose pattern match decides whether the
 * request is allowed. Only then do the inventory and the wallet change. The balances or the item
 * go back to the client even after a refusal.
 */
using Zorth.Data;
using Zorth.Proto;
using Zorth.Rules.Items;
using Zorth.Rules.Tables;

namespace Zorth.Practice;

/// <summary>Combines pieces, salvages and sells items, and exchanges obsolete items for new ones.</summary>
public sealed class Scrapyard : Feature
{
    private PlayerInventory Inventory => Get<PlayerInventory>();

    private Wallet Wallet => Get<Wallet>();

    protected internal override void Start()
    {
        On<CombineStack>(message => Combine(Inventory.State.Find(message.transient_id)));
        On<SalvageItem>(message => Salvage(Inventory.State.Find(message.transient_id)));
        On<SellItem>(message => Sell(Inventory.State.Find(message.transient_id)));
        On<TransmuteItem>(message => Transmute(Inventory.State.Find(message.transient_id), message.transmute_target_type));
    }

    /// <summary>Makes an item of a full stack of pieces, for its price.</summary>
    private void Combine(StoredItem? stored)
    {
        // The client waits for a result: an empty one means that nothing was combined.
        var result = new CombineStackResult();
        // Payment is the last condition, so a missing item or a stack that isn't full costs
        // nothing.
        if (stored?.ToItem() is InventoryPiece { IsFull: true } piece && Wallet.Pay(piece.PieceData.Prices))
        {
            var row = piece.PieceData;
            // CombinesInto may name a catalog, from which one entry is drawn at random; if that
            // has no entries, it is taken as the item's own ID.
            var combined = CatalogRow.GetCatalog(row.CombinesInto) is { Count: > 0 } candidates ? candidates[Session.Random.Next(candidates.Count)].ItemID : row.CombinesInto;
            // Only one full stack is used up: with a StackSize of 10, a stack of 25 keeps 15 and
            // stays in the inventory.
            stored.Stack -= (uint)row.StackSize;
            if (stored.Stack == 0)
                Inventory.Remove(stored);
            else
                Inventory.SendChanged(stored);
            result.transient_id.Add(Inventory.Give(BaseItemRow.GetRow<BaseItemRow>(combined)!.ID).Id);
        }
        Wallet.SendBalances();
        Send(result);
    }

    private void Salvage(StoredItem? stored)
    {
        var result = new SalvageItemResult();
        if (stored?.ToItem()?.Scrap is { } scrap)
        {
            Inventory.Remove(stored);
            Report(QuestTrigger.Trigger.SCRAP_ITEM, 1);
            Inventory.GiveLoot(ChestContents.Draw(World.Tables, scrap.ContentDescription, Inventory.Progress, Session.Random), result.transient_id, result.resources);
        }
        Wallet.SendBalances();
        Send(result);
    }

    private void Sell(StoredItem? stored)
    {
        // Items in any other context, such as fitted ones, can't be sold, nor can those without a
        // positive price.
        if (stored is { Context: PlayerInventory.StoreRoom or PlayerInventory.Overflow } && stored.ToItem()?.SalePrice is { Value: > 0 } price)
        {
            Inventory.Remove(stored);
            Wallet.AddReward(price.Type, price.Value);
        }
        else if (stored != null)
        {
            Inventory.SendNew(stored);
        }
        Wallet.SendBalances();
    }

    /// <summary>Exchanges an obsolete item for one of those that may replace it.</summary>
    private void Transmute(StoredItem? stored, uint target)
    {
        // The client names the target, so it must be among those that this item allows.
        if (stored?.ToItem() is InventoryItem { IsObsolete: true } item && item.TransmuteTargets.Any(row => row.ID == target))
        {
            // The entry keeps its id and Xp. The type must change first, since the slot points and
            // perks are then checked for the new one.
            stored.Type = target;
            Inventory.UnfitIfOverSlotPoints(stored);
            if (PlayerInventory.RemoveMisplacedPerks(stored) is { Count: > 0 } removedPerks)
                Inventory.Give(removedPerks);
        }
        // OfType drops a null, so an unknown id leads to an empty list.
        Inventory.SendChanged([.. new[] { stored }.OfType<StoredItem>()]);
    }
}
