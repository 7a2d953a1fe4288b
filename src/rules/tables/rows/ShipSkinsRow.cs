/*
 * Describes a ship skin as an item with a price. PostProcess registers the rows under the skin
 * category, then gives each its item type and price.
 */
using Zorth.Data;

namespace Zorth.Rules.Tables;

public sealed partial class ShipSkinsRow : ItemRow
{
    public string Texture = "";

    /// <summary>The text id of the ship type that the skin is for.</summary>
    public string ShipType = "";

    /// <summary>
    /// Unset until PostProcess builds it from BuyCurrency and BuyPrice.
    /// </summary>
    public Price SkinPrice { get; private set; }

    public static void PostProcess(DataTable<ShipSkinsRow> table)
    {
        Register(table, 600000, ItemCategory.Skin);
        foreach (var row in table)
        {
            row.Type = ItemType.Type.SHIP_SKIN;
            row.SkinPrice = new Price(row.BuyCurrency, row.BuyPrice);
        }
    }

    public override string ToString() => $"({ID}, {IDText}, {ShipType}, {Texture}, {Icon}, {BuyCurrency}, {BuyPrice})";
}
