namespace Zorth.Rules.Tables;

/// <summary>One fitting slot of a ship.</summary>
public sealed partial class ShipSlotsRow : BaseRow
{
    private static Dictionary<string, List<ShipSlotsRow>> s_rowMap = [];

    public string ShipID = "";
    public int Index;

    /// <summary>The slot types that the slot accepts.</summary>
    public List<string> Types = [];
    public string? ToolTip;

    public bool Accepts(ItemRow item) => item.SlotCategory is { } category && Types.Contains(category);

    /// <summary>The slots of a ship by their index; throws for a ship without any.</summary>
    public static List<ShipSlotsRow> GetSlotsForShip(string shipID) => s_rowMap[shipID];

    public static void PostProcess(DataTable<ShipSlotsRow> table)
    {
        var ships = Lookup.Group(table, row => row.ShipID);
        foreach (var slots in ships.Values)
            slots.Sort((a, b) => a.Index.CompareTo(b.Index));
        s_rowMap = ships;
    }
}
