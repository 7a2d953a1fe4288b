using Zorth.Data;
using Zorth.Proto;
using Zorth.Rules.Quests;
using Zorth.Rules.Tables;
using Category = Zorth.Data.QuestCategory.Category;

namespace Zorth.Client.Accounts;

/// <summary>Sorts quests into the order in which they are shown.</summary>
public sealed class QuestComparer : IComparer<Quest>
{
    public static readonly QuestComparer Instance = new();

    public int Compare(Quest? a, Quest? b)
    {
        if (a == null || b == null)
            return (a == null ? 0 : 1) - (b == null ? 0 : 1);
        var category = CategoryOf(a);
        if (category != CategoryOf(b))
            return category.CompareTo(CategoryOf(b));
        return category switch
        {
            Category.WEEKLY_QUEST or Category.META_QUEST => ObjectiveOf(a, ^1).Count.CompareTo(ObjectiveOf(b, ^1).Count),
            Category.QUEST => QuestRules.IsClaimable(b).CompareTo(QuestRules.IsClaimable(a)),
            Category.EVENT_QUEST => CompareEvents(a, b),
            _ => a.quest_id.CompareTo(b.quest_id),
        };
    }

    /// <summary>The category of a quest; 0 if it has none.</summary>
    public static Category CategoryOf(Quest quest) => quest.categorySpecified ? quest.category : 0;

    /// <summary>The first objective of one of a quest's steps.</summary>
    private static QuestObjective ObjectiveOf(Quest quest, Index step)
    {
        var steps = QuestRules.RowOf(quest.quest_type_id).Steps;
        return QuestRules.ObjectivesOf(QuestRules.StepOf(steps[step]))[0];
    }

    /// <summary>Sorts by event. In each of them quests that need other quests come last.</summary>
    private static int CompareEvents(Quest a, Quest b)
    {
        if (a.event_id != b.event_id)
            return a.event_id.CompareTo(b.event_id);
        var (first, second) = (ObjectiveOf(a, 0), ObjectiveOf(b, 0));
        var needsQuests = first.Trigger == QuestTrigger.Trigger.CLAIM_QUEST_REWARD;
        if (needsQuests != (second.Trigger == QuestTrigger.Trigger.CLAIM_QUEST_REWARD))
            return needsQuests ? 1 : -1;
        return needsQuests ? first.Count.CompareTo(second.Count) : a.quest_id.CompareTo(b.quest_id);
    }
}
