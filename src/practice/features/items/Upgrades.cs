using Zorth.Data;
using Zorth.Proto;
using Zorth.Rules.Items;
using Zorth.Rules.Tables;

namespace Zorth.Practice;

/// <summary>Makes ships and items better for their price.</summary>
public sealed class Upgrades : Feature
{
    private PlayerInventory Inventory => Get<PlayerInventory>();

    private Wallet Wallet => Get<Wallet>();

    protected internal override void Start()
    {
        On<LevelUpItem>(message => LevelUp(message.transient_id));
        On<Evolution>(Evolve);
    }

    private void LevelUp(uint id)
    {
        var thing = Inventory.State.Find(id);
        switch (thing?.ToItem())
        {
            case InventoryShip ship when ship.HasNextLevel(CaptainCurve.CaptainLevel(Account.Get<ProfileState>().Xp)) && Wallet.Pay(ship.UpgradePrice):
                thing!.Xp = InventoryShip.XPForLevel(ship.Level + 1);
                break;
            case InventoryItem { ItemData.ObsoleteItem: not true } item when item.LevelUpPrices is { } prices && Wallet.Pay(prices):
                thing!.Xp = (uint)item.XPForLevel(item.Level + 1);
                Report(QuestTrigger.Trigger.LEVEL_UP_ITEM, 1, item.ItemData.IDText);
                break;
        }
        // The client has counted price and level already; whatever came of it, this is the truth.
        Wallet.SendBalances();
        if (thing != null)
            Inventory.SendChanged(thing);
    }

    private void Evolve(Evolution message)
    {
        var thing = Inventory.State.Find(message.item_id);
        var feed = message.feed.Distinct().Select(Inventory.State.Find).OfType<StoredItem>().Where(item => item != thing).ToList();
        if (StaticData.Evolution.SingleOrDefault(row => row.EvolutionID == message.evolution_id) is { } evolution
            && thing?.ToItem() is InventoryItem { ItemData.ObsoleteItem: not true, IsMaxLevel: true } item && item.ItemData.IDText == evolution.SourceID
            && BaseItemRow.GetRow<ItemRow>(evolution.TargetID) is { } target
            && feed.Select(item => BaseItemRow.GetRow<BaseItemRow>(item.Type)!.IDText).Order().SequenceEqual(evolution.Materials.Order()) && Wallet.Pay(evolution.Prices))
        {
            (thing.Type, thing.Xp) = (target.ID, (uint)Math.Max(0, (int)evolution.TargetLevel - 1));
            if (feed.Count > 0)
                Inventory.Remove(feed);
            Report(QuestTrigger.Trigger.FUSE_ITEM, 1, target.IDText);
        }
        else if (feed.Count > 0)
        {
            Inventory.SendNew(feed);
        }
        Wallet.SendBalances();
        if (thing != null)
            Inventory.SendChanged(thing);
    }
}
