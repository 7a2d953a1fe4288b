/*
 * Raises the level of ships and items for a price, and turns items of the highest level into
 * others by using up materials. Both handlers check every condition before they pay, change the
 * stored entry in place, and finally send balances and entry, so that the client also sees the
 * real state after a refusal.
 */
using Zorth.Data;
using Zorth.Proto;
using Zorth.Rules.Items;
using Zorth.Rules.Tables;

namespace Zorth.Practice;

/// <summary>Levels up ships and items, and evolves items into better ones.</summary>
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
        var stored = Inventory.State.Find(id);
        switch (stored?.ToItem())
        {
            case InventoryShip ship when ship.HasNextLevel(CaptainCurve.CaptainLevel(Account.Get<ProfileState>().Xp)) && Wallet.Pay(ship.UpgradePrice):
                // The level follows from Xp, so it is raised by setting Xp to the next level's
                // threshold.
                stored!.Xp = InventoryShip.XPForLevel(ship.Level + 1);
                break;
            case InventoryItem { ItemData.ObsoleteItem: not true } item when item.LevelUpPrices is { } prices && Wallet.Pay(prices):
                stored!.Xp = (uint)item.XPForLevel(item.Level + 1);
                Report(QuestTrigger.Trigger.LEVEL_UP_ITEM, 1, item.ItemData.IDText);
                break;
        }
        // The client has shown price and level already: it gets the real ones, whether the upgrade was made or not.
        Wallet.SendBalances();
        if (stored != null)
            Inventory.SendChanged(stored);
    }

    /// <summary>
    /// Evolving overwrites type and Xp but keeps the entry. The new Xp is TargetLevel minus 1, and
    /// at least 0: level 5 gives 4, while 1 and 0 both give 0 instead of wrapping around.
    /// </summary>
    private void Evolve(Evolution message)
    {
        var stored = Inventory.State.Find(message.item_id);
        // An id sent twice counts once, unknown ids are dropped, and the item can't be its own
        // material.
        var feed = message.feed.Distinct().Select(Inventory.State.Find).OfType<StoredItem>().Where(item => item != stored).ToList();
        // Both lists are sorted before they are compared, so order doesn't matter but number does:
        // B, A, A matches A, B, A, but not A, B.
        if (StaticData.Evolution.SingleOrDefault(row => row.EvolutionID == message.evolution_id) is { } evolution
            && stored?.ToItem() is InventoryItem { ItemData.ObsoleteItem: not true, IsMaxLevel: true } item && item.ItemData.IDText == evolution.SourceID
            && BaseItemRow.GetRow<ItemRow>(evolution.TargetID) is { } target
            && feed.Select(item => BaseItemRow.GetRow<BaseItemRow>(item.Type)!.IDText).Order().SequenceEqual(evolution.Materials.Order()) && Wallet.Pay(evolution.Prices))
        {
            (stored.Type, stored.Xp) = (target.ID, (uint)Math.Max(0, (int)evolution.TargetLevel - 1));
            if (feed.Count > 0)
                Inventory.Remove(feed);
            Report(QuestTrigger.Trigger.FUSE_ITEM, 1, target.IDText);
        }
        else if (feed.Count > 0)
        {
            Inventory.SendNew(feed);
        }
        Wallet.SendBalances();
        if (stored != null)
            Inventory.SendChanged(stored);
    }
}
