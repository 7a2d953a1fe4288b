namespace Zorth.Rules.Tables;

/// <summary>A box that opens into items. The server can add boxes while the game runs.</summary>
public sealed partial class ItemBoxRow : BaseItemRow
{
    public string? Description;
    public string? Icon;

    /// <summary>The free places in the inventory that opening it takes.</summary>
    public int InventoryNeed;
    public string? ContentDescription;
    public bool IsResourceStack;
    public bool MustOpen;
    public bool GachaRevealFlow;
    public bool IsDynamic;

    public static void PostProcess(DataTable<ItemBoxRow> table) => Register(table, 500000, ItemCategory.Box);

    /// <summary>Puts boxes in place of those with the same id, or behind the others. Their ids carry the offset already.</summary>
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
