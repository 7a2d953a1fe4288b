using Zorth.Data;
using Zorth.Proto;
using Zorth.Rules.Items;
using Zorth.Rules.Tables;

namespace Zorth.Practice;

/// <summary>Joins pieces, takes things apart, buys them back, and trades what is out of date for something new.</summary>
public sealed class Scrapyard : Feature
{
    private Hold Hold => Get<Hold>();

    private Wallet Wallet => Get<Wallet>();

    protected internal override void Start()
    {
        On<CombineStack>(message => Combine(Hold.Cargo.Find(message.transient_id)));
        On<SalvageItem>(message => Salvage(Hold.Cargo.Find(message.transient_id)));
        On<SellItem>(message => Sell(Hold.Cargo.Find(message.transient_id)));
        On<TransmuteItem>(message => Transmute(Hold.Cargo.Find(message.transient_id), message.transmute_target_type));
    }

    private void Combine(Possession? thing)
    {
        // Nothing in it means that nothing came of it: the client waits either way.
        var result = new CombineStackResult();
        if (thing?.ToItem() is InventoryPiece { IsFull: true } piece && Wallet.Pay(piece.PieceData.Prices))
        {
            var row = piece.PieceData;
            var made = CatalogRow.GetCatalog(row.CombinesInto) is { Count: > 0 } choice ? choice[Session.Dice.Next(choice.Count)].ItemID : row.CombinesInto;
            thing.Stack -= (uint)row.StackSize;
            if (thing.Stack == 0)
                Hold.Take(thing);
            else
                Hold.Update(thing);
            result.transient_id.Add(Hold.Give(BaseItemRow.GetRow<BaseItemRow>(made)!.ID).Id);
        }
        Wallet.SendBalances();
        Send(result);
    }

    private void Salvage(Possession? thing)
    {
        var result = new SalvageItemResult();
        if (thing?.ToItem()?.Scrap is { } scrap)
        {
            Hold.Take(thing);
            Tell(QuestTrigger.Trigger.SCRAP_ITEM, 1);
            Hold.Unload(Chests.Open(World.Tables, scrap.ContentDescription, Hold.Means, Session.Dice), result.transient_id, result.resources);
        }
        Wallet.SendBalances();
        Send(result);
    }

    private void Sell(Possession? thing)
    {
        if (thing is { Context: Hold.Grid or Hold.Overflow } && thing.ToItem()?.SalePrice is { Value: > 0 } price)
        {
            Hold.Take(thing);
            Wallet.Earn(price.Type, price.Value);
        }
        else if (thing != null)
        {
            Hold.Return(thing);
        }
        Wallet.SendBalances();
    }

    private void Transmute(Possession? thing, uint target)
    {
        if (thing?.ToItem() is InventoryItem { IsObsolete: true } item && item.TransmuteTargets.Any(row => row.ID == target))
        {
            thing.Type = target;
            Hold.TakeAshoreIfTooMuch(thing);
            if (Hold.TakeLoosePerks(thing) is { Count: > 0 } loose)
                Hold.Give(loose);
        }
        Hold.Update([.. new[] { thing }.OfType<Possession>()]);
    }
}
