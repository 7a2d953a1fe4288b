/*
 * Finds a row by its ID in a dictionary that PostProcess fills; Get throws for an ID that no row
 * has.
 */
namespace Zorth.Tables;

public sealed partial class StatsRow : BaseRow
{
    private static readonly Dictionary<string, StatsRow> RowMap = [];

    public string ID = "";
    public List<string> Group = [];
    public List<string> Perks = [];

    public static StatsRow Get(string id) => RowMap[id];

    public static void PostProcess(DataTable<StatsRow> table) => Lookup.Fill(RowMap, table, row => row.ID);
}
