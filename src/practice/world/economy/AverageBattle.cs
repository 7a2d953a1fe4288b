using Zorth.Data;

namespace Zorth.Practice;

/// <summary>What a captain achieves in an average battle, such as the number of ships sunk. The progress of simulated captains is computed from it.</summary>
public static class AverageBattle
{
    public const float Victories = 0.49f;
    public const float Sinkings = 0.7f;

    /// <summary>The amount of VICTORY_TOKEN, which players know as stars.</summary>
    public const float Stars = 1.6f;

    private const float Damage = 3600;
    private const float Healing = 700;
    private const float Gold = 95;

    /// <summary>How much an average battle adds to an objective. One with a condition, such as a certain kind of ship, counts only a part.</summary>
    public static float PerBattle(QuestObjectiveDetail objective, int captainLevel) => objective.Trigger switch
    {
        QuestTrigger.Trigger.BATTLE => objective.Condition == null ? 1 : 0.65f,
        QuestTrigger.Trigger.WIN => Victories,
        QuestTrigger.Trigger.DESTROY_SHIP => Sinkings,
        QuestTrigger.Trigger.DAMAGE => objective.Condition == null ? Damage : Damage * 0.35f,
        QuestTrigger.Trigger.HEAL => Healing,
        QuestTrigger.Trigger.SKILL_ACTIVATE => 4,
        QuestTrigger.Trigger.EARN_CURRENCY => objective.ConditionValue == nameof(ResourceType.Type.SC_ITEM) ? Gold * LevelScaling.FactorAt(captainLevel) : Stars,
        _ => 0,
    };
}
