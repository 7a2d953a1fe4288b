using Zorth.Client.Accounts;
using Zorth.Client.Audio;
using Zorth.Client.Net;
using Zorth.Proto;
using Zorth.Rules.Items;
using Zorth.Rules.Tables;

namespace Zorth.Client.Items;

// Perks on items: shown at once; what the server answers corrects it.
public sealed partial class InventoryController
{
    /// <summary>Puts an owned perk into the item's next free place.</summary>
    public void FitPerk(InventoryItem item, InventoryPerk perk)
    {
        RealtimeConnection.Send(new SlotPerk { target_id = item.TemporaryID, source_id = perk.TemporaryID });
        Show(WithPerks(item, [.. item.Perks, perk.TypeID]));
        var gone = new RemoveInventory();
        gone.items.Add(new Item { transient_id = perk.TemporaryID });
        OnRemoveInventory(gone);
        AudioPlayerWrapper.PostEvent(AudioSettings.Instance?.AddPerkEvent);
    }

    /// <summary>Takes a perk out of an item for its price. The server puts it into the store room, which needs a free place.</summary>
    /// <param name="done">Called once it is paid.</param>
    public void SalvagePerk(InventoryItem item, int index, Action? done = null) => OutOfInventoryCheck(1, () => ZorthResources.Spend(() =>
    {
        RealtimeConnection.Send(new SalvagePerk { item_id = item.TemporaryID, perk_index = (uint)index });
        Show(WithPerks(item, [.. item.Perks.Where((_, i) => i != index)]));
        AudioPlayerWrapper.PostEvent(AudioSettings.Instance?.RemovePerkEvent);
        done?.Invoke();
    }, null, PriceOfPerk(item, index)), null);

    /// <summary>Puts an owned perk in the place of another, which takes its place in the store room.</summary>
    /// <param name="done">Called once it is paid.</param>
    public void SwapPerk(InventoryItem item, int index, InventoryPerk perk, Action? done = null) => ZorthResources.Spend(() =>
    {
        RealtimeConnection.Send(new SwapPerk { item_id = item.TemporaryID, perk_index = (uint)index, perk_id = perk.TemporaryID });
        var old = item.Perks[index];
        Show(WithPerks(item, [.. item.Perks.Select((id, i) => i == index ? perk.TypeID : id)]),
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

    /// <summary>Shows things as they will surely be.</summary>
    private void Show(params IEnumerable<Item> expected)
    {
        var update = new UpdateInventory();
        update.items.AddRange(expected);
        OnUpdateInventory(update);
    }
}
