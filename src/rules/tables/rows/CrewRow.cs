/*
 * Describes crew members and finds them by number or text id. PostProcess builds both maps and
 * sets the missing places in the order.
 */
using Zorth.Engine;

namespace Zorth.Rules.Tables;

public sealed partial class CrewRow : BaseRow
{
    private static Dictionary<uint, CrewRow> s_rowMap = [];
    private static Dictionary<string, CrewRow> s_rowMapStr = [];

    public uint ID;
    public string IDText = "";
    public string Name = "";
    public string? Icon;
    public Colour Color;
    public string? Description;

    /// <summary>The row's index in the table if the file gives no value.</summary>
    public int? Order;
    public bool Obsolete;
    public string? ItemID;

    /// <summary>
    /// Throws for an unknown id.
    /// </summary>
    public static CrewRow Get(uint id) => s_rowMap[id];

    public static CrewRow Get(string id) => s_rowMapStr[id];

    public static void PostProcess(DataTable<CrewRow> table)
    {
        s_rowMap = Lookup.Map(table, row => row.ID);
        s_rowMapStr = Lookup.Map(table, row => row.IDText);
        // The maps hold these same row objects, so an order set after they are built shows there
        // too.
        for (var i = 0; i < table.Count; i++)
            table[i].Order ??= i;
    }
}
