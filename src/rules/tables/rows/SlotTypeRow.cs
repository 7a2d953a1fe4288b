/*
 * Describes a slot type by its colours and finds it by its type name. PostProcess fills the map
 * that Get reads.
 */
using Zorth.Engine;

namespace Zorth.Rules.Tables;

public sealed partial class SlotTypeRow : BaseRow
{
    private static Dictionary<string, SlotTypeRow> s_rowMap = [];

    public string Type = "";
    public Colour Colour;
    public Colour ItemBackgroundColour;
    public string? ColourName;
    public Colour ColourNameColour;

    /// <summary>
    /// Null and unknown types both give null, so callers must check.
    /// </summary>
    public static SlotTypeRow? Get(string? type) => type == null ? null : s_rowMap.GetValueOrDefault(type);

    public static void PostProcess(DataTable<SlotTypeRow> table) => s_rowMap = Lookup.Map(table, row => row.Type);
}
