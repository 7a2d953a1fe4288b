using Zorth.Data;
using Zorth.Proto;
using Zorth.Rules.Tables;

namespace Zorth.Practice;

/// <summary>Chooses daily and weekly quests for a player, and computes their rewards.</summary>
public sealed class QuestCatalogue(WorldTables tables)
{
    /// <summary>How many daily quests a player can have at once.</summary>
    public const int MaxDaily = 3;

    /// <summary>The time between two new daily quests.</summary>
    public static readonly TimeSpan DailyInterval = TimeSpan.FromHours(8);

    /// <summary>After how many weeks the weekly quests repeat; in the last <see cref="GrandWeeks"/> of them there are grand quests instead.</summary>
    private const int CycleWeeks = 8;

    private const int GrandWeeks = 2;

    /// <summary>Draws a daily quest that the player can complete and doesn't have yet; null if there is none.</summary>
    public QuestDetail? DrawDaily(PlayerProgress progress, IReadOnlyCollection<uint> heldIds, Random random)
    {
        var choice = OfCategory(QuestCategory.Category.DAILY_QUEST).Where(quest => !heldIds.Contains(quest.ID) && CanBeDone(quest, progress)).ToList();
        return choice.Count == 0 ? null : choice[random.Next(choice.Count)];
    }

    /// <summary>Lists a week's quests for a captain of this level, the easiest first. Captains below the grand quests' level get the usual ones.</summary>
    public IReadOnlyList<QuestDetail> Weekly(int week, int captainLevel)
    {
        var weekOfCycle = ((week % CycleWeeks) + CycleWeeks) % CycleWeeks;
        List<QuestDetail> Choose(QuestCategory.Category category, int set) => [.. OfCategory(category).Where(quest => quest.Set == set && captainLevel >= (quest.MinLevel ?? 1))];
        return Choose(QuestCategory.Category.META_QUEST, weekOfCycle - (CycleWeeks - GrandWeeks) + 1) is { Count: > 0 } grand
            ? grand : Choose(QuestCategory.Category.WEEKLY_QUEST, weekOfCycle % 4 + 1);
    }

    public IEnumerable<QuestDetail> OfCategory(QuestCategory.Category category) => tables.Quests.Where(quest => quest.Category == category);

    /// <summary>Whether the player has the level for a quest, and owns what its objectives need.</summary>
    public bool CanBeDone(QuestDetail quest, PlayerProgress progress) =>
        progress.Level >= (quest.MinLevel ?? 1) && progress.Level <= (quest.MaxLevel ?? int.MaxValue) && tables.ObjectivesOf(quest).TrueForAll(objective => CanBeDone(objective, progress));

    private static bool CanBeDone(QuestObjectiveDetail objective, PlayerProgress progress) => objective switch
    {
        // Another member of the guild may not be there to play with.
        { RequiresGuildFleet: true } => false,
        { Trigger: QuestTrigger.Trigger.START_TRAINING_CREW_LEVEL } => progress.HasTrainableCrew,
        { Trigger: QuestTrigger.Trigger.LEVEL_UP_ITEM } => progress.UpgradesLeft >= objective.Count,
        { Trigger: QuestTrigger.Trigger.SCRAP_ITEM } => progress.Stored.Count >= objective.Count,
        { Condition: "SHIP_GROUP" } => progress.Ships.Any(ship => ship.Group.Contains(objective.ConditionValue!)),
        { Condition: "GROUP" } => progress.Fitted.Concat(progress.Stored).Any(item => item.SlotCategory == objective.ConditionValue || RandomLoot.FamilyOf(item) == objective.ConditionValue),
        _ => true,
    };

    /// <summary>Lists the rewards of a quest for a captain of this level.</summary>
    public static IReadOnlyList<Reward> RewardsOf(QuestDetail quest, int captainLevel)
    {
        var rewards = new List<Reward>();
        if (quest.RewardResource is { } type)
            rewards.Add(new Reward { resource = new Resource { type = type, amount = (uint)LevelScaling.Scale(type, quest.RewardAmount ?? 0, captainLevel) } });
        if (quest.RewardItem is { } item)
            rewards.Add(new Reward { item_id = BaseItemRow.GetRow<BaseItemRow>(item)!.ID });
        return rewards;
    }
}
