using Zorth.Engine;

namespace Zorth.Rules.Tables;

public sealed partial class CrewRow : BaseRow
{
    private static Dictionary<uint, CrewRow> RowMap = [];
    private static Dictionary<string, CrewRow> RowMapStr = [];

    public uint ID;
    public string IDText = "";
    public string Name = "";
    public string? Icon;
    public Colour Color;
    public string? Description;

    /// <summary>The row's place in the table if the file gives none.</summary>
    public int? Order;
    public bool Obsolete;
    public string? ItemID;

    public static CrewRow Get(uint id) => RowMap[id];

    public static CrewRow Get(string id) => RowMapStr[id];

    public static void PostProcess(DataTable<CrewRow> table)
    {
        RowMap = Lookup.Map(table, row => row.ID);
        RowMapStr = Lookup.Map(table, row => row.IDText);
        for (var i = 0; i < table.Count; i++)
            table[i].Order ??= i;
    }
}
