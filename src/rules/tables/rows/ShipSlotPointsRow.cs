namespace Zorth.Rules.Tables;

/// <summary>How many points of one slot type a ship offers.</summary>
public sealed partial class ShipSlotPointsRow : BaseRow
{
    private static Dictionary<string, List<ShipSlotPointsRow>> s_rowMap = [];

    public string ShipID = "";
    public string Type = "";
    public int Points;

    /// <summary>The slot points of a ship; throws for a ship without any.</summary>
    public static List<ShipSlotPointsRow> GetSlotPointsForShip(string shipID) => s_rowMap[shipID];

    public static int GetSlotPointsForShip(string shipID, string type) => s_rowMap[shipID].SingleOrDefault(row => row.Type == type)?.Points ?? 0;

    public static void PostProcess(DataTable<ShipSlotPointsRow> table) => s_rowMap = Lookup.Group(table, row => row.ShipID);
}
