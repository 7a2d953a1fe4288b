/*
 * Holds a quest objective: the trigger, the count to reach, an optional condition and a bonus
 * multiplier.
 */
using Zorth.Data;

namespace Zorth.Rules.Tables;

public sealed partial class QuestObjective : BaseRow
{
    public string TextID = "";
    public string? Description;
    public uint Count;
    public QuestTrigger.Trigger Trigger;
    public string? ConditionName;
    public bool? RequiresGuildFleet;
    public string? BonusConditionValue;
    public float? BonusMultiplier;
}
