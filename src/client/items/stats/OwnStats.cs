/*
 * Gathers the items on the same ship and the crew's bonuses, and hands both to the stat
 * calculation as a ShipEquipment. Callers thus name only the thing and the stat. The equipment is
 * collected anew for each call, so a result reflects the inventory at that moment.
 */
using Zorth.Data;
using Zorth.Rules.Items;

namespace Zorth.Client.Items;

/// <summary>Computes the stats of the player's things, including the bonuses of the other things on the same ship and of the crew.</summary>
public static class OwnStats
{
    extension(ItemSystem)
    {
        public static ItemSystem.Stat? ComputeStatEx(PerksAttribute.Attribute stat, InventoryItemBase? item, uint? itemTypeId, uint? expOverride) =>
            ItemSystem.ComputeStatEx(stat, item, itemTypeId, expOverride, new ShipEquipment(ItemsOnSameShip(item), CrewTalents.CrewPerks));

        public static ItemSystem.Stat ChargeBackCapStat(InventoryItem item) => ItemSystem.ChargeBackCapStat(item, new ShipEquipment(ItemsOnSameShip(item), CrewTalents.CrewPerks));

        public static float ComputeStat(InventoryItemBase item, PerksAttribute.Attribute stat) =>
            ItemSystem.ComputeStatEx(stat, item, itemTypeId: null, expOverride: null)?.FinalValue ?? throw new InvalidOperationException($"{item.BaseData.IDText} has no {stat}");
    }

    /// <summary>
    /// The list includes the item itself if it is in the inventory. It is empty for a null item, a
    /// negative Context or a missing inventory, which leaves only the crew's bonuses.
    /// </summary>
    private static List<InventoryItem> ItemsOnSameShip(InventoryItemBase? item) =>
        item is { Context: >= 0 } && InventoryController.Instance is { } inventory ? [.. inventory.Items.Values.OfType<InventoryItem>().Where(other => other.Context == item.Context)] : [];
}
