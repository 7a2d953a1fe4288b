using Zorth.Client.Accounts;
using Zorth.Client.Audio;
using Zorth.Client.Net;
using Zorth.Proto;
using Zorth.Rules.Items;
using Zorth.Rules.Tables;

namespace Zorth.Client.Items;

// Perks on items. A change is shown at once; the server's answer corrects it if necessary.
public sealed partial class InventoryController
{
    /// <summary>Puts an owned perk into the item's next free place.</summary>
    public void FitPerk(InventoryItem item, InventoryPerk perk)
    {
        RealtimeConnection.Send(new SlotPerk { target_id = item.TemporaryID, source_id = perk.TemporaryID });
        ShowExpected(WithPerks(item, [.. item.Perks, perk.TypeID]));
        var removed = new RemoveInventory();
        removed.items.Add(new Item { transient_id = perk.TemporaryID });
        OnRemoveInventory(removed);
        AudioPlayerWrapper.PostEvent(AudioSettings.Instance?.AddPerkEvent);
    }

    /// <summary>Removes a perk from an item for a price and puts it into the inventory. Offers to buy slots if that is full.</summary>
    /// <param name="done">Called once the price is paid.</param>
    public void SalvagePerk(InventoryItem item, int index, Action? done = null) => OutOfInventoryCheck(1, () => ZorthResources.Spend(() =>
    {
        RealtimeConnection.Send(new SalvagePerk { item_id = item.TemporaryID, perk_index = (uint)index });
        ShowExpected(WithPerks(item, [.. item.Perks.Where((_, i) => i != index)]));
        AudioPlayerWrapper.PostEvent(AudioSettings.Instance?.RemovePerkEvent);
        done?.Invoke();
    }, null, PriceOfPerk(item, index)), null);

    /// <summary>Exchanges a fitted perk for an owned one, which leaves its slot of the inventory to the other.</summary>
    /// <param name="done">Called once the price is paid.</param>
    public void SwapPerk(InventoryItem item, int index, InventoryPerk perk, Action? done = null) => ZorthResources.Spend(() =>
    {
        RealtimeConnection.Send(new SwapPerk { item_id = item.TemporaryID, perk_index = (uint)index, perk_id = perk.TemporaryID });
        var old = item.Perks[index];
        ShowExpected(WithPerks(item, [.. item.Perks.Select((id, i) => i == index ? perk.TypeID : id)]),
            new Item { transient_id = perk.TemporaryID, type = old, context = perk.Context, index = perk.Index });
        AudioPlayerWrapper.PostEvent(AudioSettings.Instance?.AddPerkEvent);
        done?.Invoke();
    }, null, PriceOfPerk(item, index));

    private static Price PriceOfPerk(InventoryItem item, int index) => BaseItemRow.GetRow<PerkItemRow>(item.Perks[index])!.Salvage;

    private static Item WithPerks(InventoryItem item, List<uint> perks)
    {
        var record = new Item { transient_id = item.TemporaryID, type = item.TypeID, context = item.Context, index = item.Index };
        record.perks.AddRange(perks);
        return record;
    }

    /// <summary>Updates things to the state that the server is expected to confirm.</summary>
    private void ShowExpected(params IEnumerable<Item> expected)
    {
        var update = new UpdateInventory();
        update.items.AddRange(expected);
        OnUpdateInventory(update);
    }
}
