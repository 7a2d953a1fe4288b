using Zorth.Data;
using Zorth.Rules.Tables;

namespace Zorth.Practice;

/// <summary>The columns of a quest's objective that say what it counts; from the same table as <see cref="QuestObjective"/>.</summary>
public sealed partial class QuestObjectiveDetail : BaseRow
{
    public string TextID = "";
    public uint Count;
    public QuestTrigger.Trigger Trigger;
    public bool? RequiresGuildFleet;

    /// <summary>What <see cref="ConditionValue"/> names: GROUP of the skill, SHIP_GROUP, ITEM, RESOURCE or QUEST_CATEGORY.</summary>
    public string? Condition;
    public string? ConditionValue;
}
