/*
 * A box fits only a place in the inventory, where slot is null.
 */
using Zorth.Rules.Tables;

namespace Zorth.Rules.Items;

public sealed class InventoryBox : InventoryItemBase
{
    public ItemBoxRow BoxData => (ItemBoxRow)BaseData;

    public override bool CanBeFittedTo(ShipSlotsRow? slot) => slot == null;
}
