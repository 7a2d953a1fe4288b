using Zorth.Data;
using Zorth.Proto;
using Zorth.Rules.Tables;

namespace Zorth.Practice;

/// <summary>Puts perks on items and takes them off again. The client has done it already: whatever comes of it, it hears the truth.</summary>
public sealed class Perks : Feature
{
    private PlayerInventory Inventory => Get<PlayerInventory>();

    protected internal override void Start()
    {
        On<SlotPerk>(message => Fit(Inventory.Cargo.Find(message.target_id), Inventory.Cargo.Find(message.source_id)));
        On<SalvagePerk>(message => TakeOut(Inventory.Cargo.Find(message.item_id), (int)Math.Min(message.perk_index, int.MaxValue)));
        On<SwapPerk>(message => Swap(Inventory.Cargo.Find(message.item_id), (int)Math.Min(message.perk_index, int.MaxValue), Inventory.Cargo.Find(message.perk_id)));
    }

    private static bool Fits(Possession item, Possession perk, IReadOnlyCollection<uint> others) =>
        BaseItemRow.GetRow<ItemRow>(item.Type) is { } row && BaseItemRow.GetRow<PerkItemRow>(perk.Type) is { } bonus && row.HasPlaceFor(bonus, others);

    private void Fit(Possession? item, Possession? perk)
    {
        if (item != null && perk != null && Fits(item, perk, item.Perks))
        {
            item.Perks.Add(perk.Type);
            Tell(QuestTrigger.Trigger.FIT_PERK, 1);
            Inventory.Take(perk);
        }
        else if (perk != null)
        {
            Inventory.Return(perk);
        }
        TellTruth(item);
    }

    private void TakeOut(Possession? item, int index)
    {
        if (PerkOn(item, index) is { } row && Get<Wallet>().Pay([row.Salvage]))
        {
            item!.Perks.RemoveAt(index);
            Inventory.Give(row.ID);
        }
        TellTruth(item);
    }

    private void Swap(Possession? item, int index, Possession? perk)
    {
        if (PerkOn(item, index) is { } old && perk != null && Fits(item!, perk, [.. item!.Perks.Where((_, i) => i != index)]) && Get<Wallet>().Pay([old.Salvage]))
            (item.Perks[index], perk.Type) = (perk.Type, old.ID);
        TellTruth(item, perk);
    }

    private static PerkItemRow? PerkOn(Possession? item, int index) => item != null && index < item.Perks.Count ? BaseItemRow.GetRow<PerkItemRow>(item.Perks[index]) : null;

    private void TellTruth(params IEnumerable<Possession?> things)
    {
        Inventory.Update([.. things.OfType<Possession>()]);
        Get<Wallet>().SendBalances();
    }
}
