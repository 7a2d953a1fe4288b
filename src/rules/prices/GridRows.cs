using Zorth.Rules.Tables;

namespace Zorth.Rules.Prices;

/// <summary>Room for things is bought in rows, each dearer than the last.</summary>
public static class GridRows
{
    /// <summary>Slots of a row.</summary>
    public static int Length => StaticData.GetConfigInt("INVENTORY_ROW_SIZE");

    /// <summary>Slots that every captain has.</summary>
    public static int FirstSlots => StaticData.GetConfigInt("DEFAULT_INVENTORY_SLOTS");

    /// <summary>Hard currency for the row after so many bought ones.</summary>
    public static int Price(int bought)
    {
        var prices = StaticData.InventoryUpgradePrices;
        return (int)prices[Math.Min(bought, prices.Count - 1)].Cost;
    }
}
