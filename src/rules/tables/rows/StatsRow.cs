namespace Zorth.Rules.Tables;

public sealed partial class StatsRow : BaseRow
{
    private static Dictionary<string, StatsRow> RowMap = [];

    public string ID = "";
    public List<string> Group = [];
    public List<string> Perks = [];

    public static StatsRow? GetOrDefault(string? id) => id == null ? null : RowMap.GetValueOrDefault(id);

    public static void PostProcess(DataTable<StatsRow> table) => RowMap = Lookup.Map(table, row => row.ID);
}
