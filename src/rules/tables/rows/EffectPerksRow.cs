/*
 * PostProcess moves the ids up by 300000, then maps the rows by text id for Get.
 */
using Zorth.Data;
using Zorth.Engine;

namespace Zorth.Rules.Tables;

/// <summary>A buff that an effect puts on a ship.</summary>
public sealed partial class EffectPerksRow : BasePerkRow
{
    private static Dictionary<string, EffectPerksRow> s_rowMap = [];

    public string IDText = "";
    public PerksBuffType.BuffType BuffType;
    public string? BuffIcon;
    public Colour? BuffColor;
    public Colour? BuffRingColor;
    public bool IsBuff;
    public bool? ShowIndicator;

    /// <summary>
    /// Throws for an unknown id.
    /// </summary>
    public static EffectPerksRow Get(string id) => s_rowMap[id];

    public static void PostProcess(DataTable<EffectPerksRow> table)
    {
        // File number 12 becomes 300012; a second run on the same rows would add the offset again.
        foreach (var row in table)
            row.ID += 300000;
        s_rowMap = Lookup.Map(table, row => row.IDText);
    }
}
