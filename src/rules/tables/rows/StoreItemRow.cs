/*
 * Holds one store offer; PostProcess numbers the rows and then sorts them by Order.
 */
using Zorth.Data;

namespace Zorth.Rules.Tables;

public sealed partial class StoreItemRow : BaseRow
{
    public string ItemID = "";
    public int Order;
    public int Rarity;
    public ResourceType.Type? Currency;
    public int? Cost;
    public int? CaptainLevelLimit;

    /// <summary>The row's index in the table.</summary>
    public int ID;

    public static void PostProcess(DataTable<StoreItemRow> table)
    {
        for (var i = 0; i < table.Count; i++)
            table[i].ID = i;
        // List.Sort is not stable, so the ID given before the sort settles ties: orders 2, 1, 1
        // end as IDs 1, 2, 0.
        table.Data.Sort((a, b) => a.Order != b.Order ? a.Order.CompareTo(b.Order) : a.ID.CompareTo(b.ID));
    }
}
