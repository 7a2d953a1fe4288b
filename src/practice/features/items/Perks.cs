using Zorth.Data;
using Zorth.Proto;
using Zorth.Rules.Tables;

namespace Zorth.Practice;

/// <summary>Adds perks to items, removes and swaps them. The client shows the change before it asks, so every answer sends the items as they are.</summary>
public sealed class Perks : Feature
{
    private PlayerInventory Inventory => Get<PlayerInventory>();

    protected internal override void Start()
    {
        On<SlotPerk>(message => Slot(Inventory.State.Find(message.target_id), Inventory.State.Find(message.source_id)));
        On<SalvagePerk>(message => Salvage(Inventory.State.Find(message.item_id), (int)Math.Min(message.perk_index, int.MaxValue)));
        On<SwapPerk>(message => Swap(Inventory.State.Find(message.item_id), (int)Math.Min(message.perk_index, int.MaxValue), Inventory.State.Find(message.perk_id)));
    }

    /// <summary>Whether an item has a place for a perk beside the other ones on it.</summary>
    private static bool Fits(StoredItem item, StoredItem perk, IReadOnlyCollection<uint> others) =>
        BaseItemRow.GetRow<ItemRow>(item.Type) is { } row && BaseItemRow.GetRow<PerkItemRow>(perk.Type) is { } perkRow && row.HasPlaceFor(perkRow, others);

    /// <summary>Puts a perk of the player's inventory on an item.</summary>
    private void Slot(StoredItem? item, StoredItem? perk)
    {
        if (item != null && perk != null && Fits(item, perk, item.Perks))
        {
            item.Perks.Add(perk.Type);
            Report(QuestTrigger.Trigger.FIT_PERK, 1);
            Inventory.Remove(perk);
        }
        else if (perk != null)
        {
            Inventory.SendNew(perk);
        }
        SendItemsAndBalances(item);
    }

    /// <summary>Takes a perk off an item for its price, and puts it into the player's inventory.</summary>
    private void Salvage(StoredItem? item, int index)
    {
        if (PerkOn(item, index) is { } row && Get<Wallet>().Pay([row.Salvage]))
        {
            item!.Perks.RemoveAt(index);
            Inventory.Give(row.ID);
        }
        SendItemsAndBalances(item);
    }

    /// <summary>Exchanges a perk on an item for one of the player's inventory, for the price of taking it off.</summary>
    private void Swap(StoredItem? item, int index, StoredItem? perk)
    {
        if (PerkOn(item, index) is { } old && perk != null && Fits(item!, perk, [.. item!.Perks.Where((_, i) => i != index)]) && Get<Wallet>().Pay([old.Salvage]))
        {
            (item.Perks[index], perk.Type) = (perk.Type, old.ID);
            Report(QuestTrigger.Trigger.FIT_PERK, 1);
        }
        SendItemsAndBalances(item, perk);
    }

    private static PerkItemRow? PerkOn(StoredItem? item, int index) => item != null && index < item.Perks.Count ? BaseItemRow.GetRow<PerkItemRow>(item.Perks[index]) : null;

    private void SendItemsAndBalances(params IEnumerable<StoredItem?> items)
    {
        Inventory.SendChanged([.. items.OfType<StoredItem>()]);
        Get<Wallet>().SendBalances();
    }
}
