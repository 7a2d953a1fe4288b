using Zorth.Data;
using Zorth.Proto;
using Zorth.Rules.Tables;

namespace Zorth.Rules.Quests;

/// <summary>Finds the steps and objectives of quests in the tables and tells whether they are reached. Throws if a row is missing or there twice.</summary>
public static class QuestRules
{
    public static QuestRow RowOf(uint type) => Single(StaticData.Quests, row => row.ID == type, type);

    /// <summary>The step with an index; the last one if the index is too large.</summary>
    public static QuestStep StepOf(QuestRow row, uint index) => StepOf(row.Steps[(int)Math.Min(index, (uint)row.Steps.Count - 1)]);

    public static QuestStep StepOf(string id) => Single(StaticData.QuestSteps, step => step.TextID == id, id);

    public static QuestStep StepOf(Quest quest) => StepOf(RowOf(quest.quest_type_id), quest.step_index);

    public static QuestObjective[] ObjectivesOf(QuestStep step) =>
        [.. step.Objectives.Select(id => Single(StaticData.QuestObjectives, objective => objective.TextID == id, id))];

    /// <summary>The objectives of the quest's current step.</summary>
    public static QuestObjective[] ObjectivesOf(Quest quest) => ObjectivesOf(StepOf(quest));

    /// <summary>Whether the progress fulfils a step: all of its objectives or one of them, as the step demands. Without any counters "all" is true and "one" is false.</summary>
    public static bool IsReached(IReadOnlyList<uint> progress, QuestStep step, IReadOnlyList<QuestObjective> objectives) => step.ObjectiveOperation switch
    {
        QuestObjectiveOperation.Operation.AND => !progress.Where((count, i) => count < objectives[i].Count).Any(),
        QuestObjectiveOperation.Operation.OR => progress.Where((count, i) => count >= objectives[i].Count).Any(),
        _ => false,
    };

    /// <summary>Whether the quest's last step is reached and its reward not yet claimed.</summary>
    public static bool IsClaimable(Quest quest)
    {
        if (quest.state == Quest.State.CLAIMED)
            return false;
        var row = RowOf(quest.quest_type_id);
        if (quest.step_index + 1 < row.Steps.Count)
            return false;
        var step = StepOf(row, quest.step_index);
        return IsReached(quest.progress, step, ObjectivesOf(step));
    }

    private static T Single<T>(IEnumerable<T> rows, Func<T, bool> isMeant, object id)
    {
        var found = rows.Where(isMeant).Take(2).ToArray();
        return found.Length == 1 ? found[0] : throw new FindSingleException($"{(found.Length == 0 ? "No" : "More than one")} {typeof(T).Name} found for {id}");
    }
}
