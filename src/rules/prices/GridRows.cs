using Zorth.Rules.Tables;

namespace Zorth.Rules.Prices;

/// <summary>Sizes and prices of the rows of slots by which players enlarge their inventory.</summary>
public static class GridRows
{
    /// <summary>How many slots a row has.</summary>
    public static int SlotsPerRow => StaticData.GetConfigInt("INVENTORY_ROW_SIZE");

    /// <summary>How many slots every captain has from the start.</summary>
    public static int FirstSlots => StaticData.GetConfigInt("DEFAULT_INVENTORY_SLOTS");

    /// <summary>The price of the next row in hard currency, after so many have been bought.</summary>
    public static int Price(int bought)
    {
        var prices = StaticData.InventoryUpgradePrices;
        return (int)prices[Math.Min(bought, prices.Count - 1)].Cost;
    }
}
