/*
 * Perks fit only places in the inventory; TypeID also finds their effects in a second table.
 */
using Zorth.Rules.Tables;

namespace Zorth.Rules.Items;

public sealed class InventoryPerk : InventoryItemBase
{
    public PerkItemRow PerkData => (PerkItemRow)BaseData;

    public ItemPerksRow ItemPerkData => ItemPerksRow.Get(TypeID);

    public override bool CanBeFittedTo(ShipSlotsRow? slot) => slot == null;
}
