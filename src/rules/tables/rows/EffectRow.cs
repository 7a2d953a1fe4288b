/*
 * Keeps the effects with their trigger, conditions and action, and finds them by number or text
 * id. PostProcess must run before a search, as it numbers the rows and fills both maps. Find suits
 * ids that may be absent; Get is for those that must exist.
 */
using Zorth.Data;
using Zorth.Engine;

namespace Zorth.Rules.Tables;

/// <summary>An effect of a weapon or item, on a hit or over time.</summary>
public sealed partial class EffectRow : BaseRow
{
    private static Dictionary<uint, EffectRow> s_rowMap = [];
    private static Dictionary<string, EffectRow> s_rowMapStr = [];

    /// <summary>The row's index in the table if the file gives no value.</summary>
    public uint? ID;
    public string EffectID = "";
    public float? TriggerInterval;
    public EffectsReason.Reason Reason;
    public EffectsCondition.Condition Condition1;
    public EffectsCondition.Condition Condition2;
    public string? ConditionValue1;
    public string? ConditionValue2;
    public float ProcRate;
    public EffectsProcAction.Action ProcAction;
    public string? Visual;
    public float? Duration;
    public string? BuffPerk;

    public static EffectRow? Find(uint id) => s_rowMap.GetValueOrDefault(id);

    /// <summary>
    /// Logs an unknown id first, then the indexer throws, so callers never receive null.
    /// </summary>
    public static EffectRow Get(uint id)
    {
        if (!s_rowMap.ContainsKey(id))
            Log.Error("Can't find effect: " + id);
        return s_rowMap[id];
    }

    public static EffectRow Get(string id)
    {
        if (!s_rowMapStr.ContainsKey(id))
            Log.Error("Can't find effect: " + id);
        return s_rowMapStr[id];
    }

    public static void PostProcess(DataTable<EffectRow> table)
    {
        // Numbers come before the maps, because reading ID!.Value throws on null. A row at index 7
        // without a number gets 7.
        for (var i = 0; i < table.Count; i++)
            table[i].ID ??= (uint)i;
        s_rowMapStr = Lookup.Map(table, row => row.EffectID);
        s_rowMap = Lookup.Map(table, row => row.ID!.Value);
    }
}
