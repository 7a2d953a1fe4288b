/*
 * Holds what one level of a ship costs and gives, and groups the rows by ship. PostProcess fills
 * the static map that GetLevelsForShip reads, so it has to run first.
 */
using Zorth.Data;

namespace Zorth.Rules.Tables;

public sealed partial class ShipLevelRow : BaseRow
{
    private static Dictionary<string, List<ShipLevelRow>> s_rowMap = [];

    public string ShipID = "";
    public uint Level;
    public uint MinCaptainLevel;
    public ResourceType.Type UpgradeCurrency;
    public uint UpgradeCost;
    public uint HP;
    public uint PowerLevel;

    /// <summary>The levels of a ship from the lowest up; throws for a ship without any.</summary>
    public static List<ShipLevelRow> GetLevelsForShip(string shipID) => s_rowMap[shipID];

    public static void PostProcess(DataTable<ShipLevelRow> table)
    {
        var ships = Lookup.Group(table, row => row.ShipID);
        foreach (var levels in ships.Values)
            levels.Sort((a, b) => a.Level.CompareTo(b.Level));
        // Replaced only after the sorting, so lookups until then still see the previous map.
        s_rowMap = ships;
    }
}
