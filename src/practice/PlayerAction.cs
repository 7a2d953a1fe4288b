using Zorth.Data;
using Zorth.Rules.Tables;

namespace Zorth.Practice;

/// <summary>An action of the player that quests, achievements and tutorials count.</summary>
/// <param name="Names">What the action was done with: the item, the resource, or the groups of ship and skill. Quests may count only some of them.</param>
public readonly record struct PlayerAction(QuestTrigger.Trigger Trigger, int Amount, params IReadOnlyCollection<string> Names)
{
    /// <summary>When the battle began in which it was done, or whose reward it is part of; null for all else.</summary>
    public DateTimeOffset? BattleStartedAt { get; init; }

    public bool IsFromBattle => BattleStartedAt != null;

    /// <summary>Lists all that the player did in a battle that has ended.</summary>
    internal static IEnumerable<PlayerAction> FromBattle(Match match, Fighter me)
    {
        var shipGroups = me.Fitting.Ship.Group;
        yield return new PlayerAction(QuestTrigger.Trigger.BATTLE, 1, shipGroups);
        if (match.IsWonBy(me))
            yield return new PlayerAction(QuestTrigger.Trigger.WIN, 1, shipGroups);
        yield return new PlayerAction(QuestTrigger.Trigger.DESTROY_SHIP, me.Kills, shipGroups);
        yield return new PlayerAction(QuestTrigger.Trigger.HEAL, me.HealingDone, shipGroups);
        foreach (var (skill, damage) in me.DamageBySkill)
            yield return new PlayerAction(QuestTrigger.Trigger.DAMAGE, damage, [.. shipGroups, .. GroupsOf(skill)]);
        // Ramming and fire do damage too, but belong to no skill.
        yield return new PlayerAction(QuestTrigger.Trigger.DAMAGE, me.DamageDone - me.DamageBySkill.Values.Sum(), shipGroups);
        foreach (var (skill, uses) in me.UsesBySkill)
            yield return new PlayerAction(QuestTrigger.Trigger.SKILL_ACTIVATE, uses, [.. shipGroups, .. GroupsOf(skill)]);
    }

    private static List<string> GroupsOf(string skill) => SkillRow.Get(skill)?.Group ?? [];
}
