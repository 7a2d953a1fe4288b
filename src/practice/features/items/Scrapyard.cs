using Zorth.Data;
using Zorth.Proto;
using Zorth.Rules.Items;
using Zorth.Rules.Tables;

namespace Zorth.Practice;

/// <summary>Joins pieces, takes things apart, buys them back, and trades what is out of date for something new.</summary>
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

    private void Combine(StoredItem? thing)
    {
        // Nothing in it means that nothing came of it: the client waits either way.
        var result = new CombineStackResult();
        if (thing?.ToItem() is InventoryPiece { IsFull: true } piece && Wallet.Pay(piece.PieceData.Prices))
        {
            var row = piece.PieceData;
            var made = CatalogRow.GetCatalog(row.CombinesInto) is { Count: > 0 } choice ? choice[Session.Random.Next(choice.Count)].ItemID : row.CombinesInto;
            thing.Stack -= (uint)row.StackSize;
            if (thing.Stack == 0)
                Inventory.Remove(thing);
            else
                Inventory.SendChanged(thing);
            result.transient_id.Add(Inventory.Give(BaseItemRow.GetRow<BaseItemRow>(made)!.ID).Id);
        }
        Wallet.SendBalances();
        Send(result);
    }

    private void Salvage(StoredItem? thing)
    {
        var result = new SalvageItemResult();
        if (thing?.ToItem()?.Scrap is { } scrap)
        {
            Inventory.Remove(thing);
            Report(QuestTrigger.Trigger.SCRAP_ITEM, 1);
            Inventory.GiveLoot(ChestContents.Open(World.Tables, scrap.ContentDescription, Inventory.Progress, Session.Random), result.transient_id, result.resources);
        }
        Wallet.SendBalances();
        Send(result);
    }

    private void Sell(StoredItem? thing)
    {
        if (thing is { Context: PlayerInventory.Grid or PlayerInventory.Overflow } && thing.ToItem()?.SalePrice is { Value: > 0 } price)
        {
            Inventory.Remove(thing);
            Wallet.Earn(price.Type, price.Value);
        }
        else if (thing != null)
        {
            Inventory.SendNew(thing);
        }
        Wallet.SendBalances();
    }

    private void Transmute(StoredItem? thing, uint target)
    {
        if (thing?.ToItem() is InventoryItem { IsObsolete: true } item && item.TransmuteTargets.Any(row => row.ID == target))
        {
            thing.Type = target;
            Inventory.UnfitIfOverSlotPoints(thing);
            if (PlayerInventory.RemoveMisplacedPerks(thing) is { Count: > 0 } loose)
                Inventory.Give(loose);
        }
        Inventory.SendChanged([.. new[] { thing }.OfType<StoredItem>()]);
    }
}
