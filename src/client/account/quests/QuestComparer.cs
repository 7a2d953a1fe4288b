using Zorth.Data;
using Zorth.Proto;
using Zorth.Rules.Quests;
using Zorth.Rules.Tables;
using Category = Zorth.Data.QuestCategory.Category;

namespace Zorth.Client.Accounts;

/// <summary>The order in which quests are shown.</summary>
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
            Category.WEEKLY_QUEST or Category.META_QUEST => Aim(a, ^1).Count.CompareTo(Aim(b, ^1).Count),
            Category.QUEST => QuestRules.IsClaimable(b).CompareTo(QuestRules.IsClaimable(a)),
            Category.EVENT_QUEST => CompareEvents(a, b),
            _ => a.quest_id.CompareTo(b.quest_id),
        };
    }

    /// <summary>A quest without a category belongs to none.</summary>
    public static Category CategoryOf(Quest quest) => quest.categorySpecified ? quest.category : 0;

    private static QuestObjective Aim(Quest quest, Index step)
    {
        var steps = QuestRules.RowOf(quest.quest_type_id).Steps;
        return QuestRules.ObjectivesOf(QuestRules.StepOf(steps[step]))[0];
    }

    /// <summary>By event; in each, those that ask for other quests come last.</summary>
    private static int CompareEvents(Quest a, Quest b)
    {
        if (a.event_id != b.event_id)
            return a.event_id.CompareTo(b.event_id);
        var (first, second) = (Aim(a, 0), Aim(b, 0));
        var asks = first.Trigger == QuestTrigger.Trigger.CLAIM_QUEST_REWARD;
        if (asks != (second.Trigger == QuestTrigger.Trigger.CLAIM_QUEST_REWARD))
            return asks ? 1 : -1;
        return asks ? first.Count.CompareTo(second.Count) : a.quest_id.CompareTo(b.quest_id);
    }
}
