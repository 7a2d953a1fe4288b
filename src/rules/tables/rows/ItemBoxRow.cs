namespace Zorth.Rules.Tables;

/// <summary>A box that opens into items. The server can add boxes while the game runs.</summary>
public sealed partial class ItemBoxRow : BaseItemRow
{
    public string? Description;
    public string? Icon;

    /// <summary>How many free slots of the inventory opening the box needs.</summary>
    public int InventoryNeed;
    public string? ContentDescription;
    public bool IsResourceStack;
    public bool MustOpen;
    public bool GachaRevealFlow;
    public bool IsDynamic;

    public static void PostProcess(DataTable<ItemBoxRow> table) => Register(table, 500000, ItemCategory.Box);

    /// <summary>Adds boxes to the table, or replaces those with the same id. Their ids must already contain the offset of their category.</summary>
    public static void UpdateDynamicRows(DataTable<ItemBoxRow> table, IReadOnlyList<ItemBoxRow> rows)
    {
        var places = new Dictionary<uint, int>(table.Count);
        for (var i = 0; i < table.Count; i++)
            places.Add(table[i].ID, i);
        foreach (var row in rows)
        {
            if (places.TryGetValue(row.ID, out var place))
                table[place] = row;
            else
                table.Data.Add(row);
            Register(row, ItemCategory.Box);
        }
    }
}
