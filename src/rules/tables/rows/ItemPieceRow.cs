/*
 * PostProcess registers the pieces among all items, then turns their two pairs of price columns
 * into Prices.
 */
using Zorth.Data;

namespace Zorth.Rules.Tables;

/// <summary>Pieces that combine into an item.</summary>
public sealed partial class ItemPieceRow : BaseItemRow
{
    public int StackSize;
    public string? CombinesInto;
    public string? SalvageOutput;
    public ResourceType.Type? CombineCurrency1;
    public int? CombinePrice1;
    public ResourceType.Type? CombineCurrency2;
    public int? CombinePrice2;
    public string? CombineIcon;
    public List<Price> Prices = [];

    public static void PostProcess(DataTable<ItemPieceRow> table)
    {
        // Adds 50000 to each ID before filing the row, so file number 12 becomes 50012. Running it
        // again on the same rows would shift them twice.
        Register(table, 50000, ItemCategory.Piece);
        foreach (var row in table)
        {
            Price.AddTo(row.Prices, row.CombineCurrency1, row.CombinePrice1);
            Price.AddTo(row.Prices, row.CombineCurrency2, row.CombinePrice2);
        }
    }
}
