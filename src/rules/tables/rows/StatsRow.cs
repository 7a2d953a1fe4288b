/*
 * Holds the groups and perks listed under a text ID; GetOrDefault finds a row only after
 * PostProcess has filled the map.
 */
namespace Zorth.Rules.Tables;

public sealed partial class StatsRow : BaseRow
{
    private static Dictionary<string, StatsRow> s_rowMap = [];

    public string ID = "";
    public List<string> Group = [];
    public List<string> Perks = [];

    public static StatsRow? GetOrDefault(string? id) => id == null ? null : s_rowMap.GetValueOrDefault(id);

    public static void PostProcess(DataTable<StatsRow> table) => s_rowMap = Lookup.Map(table, row => row.ID);
}
