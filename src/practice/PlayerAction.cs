using Zorth.Data;
using Zorth.Rules.Tables;

namespace Zorth.Practice;

/// <summary>An action of the player that quests, achievements and tutorials count.</summary>
/// <param name="Names">What the action was done with, by which objectives filter: the item, the resource, the groups of ship and skill.</param>
public readonly record struct PlayerAction(QuestTrigger.Trigger Trigger, int Amount, params IReadOnlyCollection<string> Names)
{
    /// <summary>Whether it was done in a battle, or is the reward for one.</summary>
    public bool IsFromBattle { get; init; }

    /// <summary>Lists all that the player did in a battle that has ended.</summary>
    internal static IEnumerable<PlayerAction> FromBattle(Match match, Fighter me)
    {
        var ship = me.Fitting.Ship.Group;
        yield return new PlayerAction(QuestTrigger.Trigger.BATTLE, 1, ship);
        if (match.IsWonBy(me))
            yield return new PlayerAction(QuestTrigger.Trigger.WIN, 1, ship);
        yield return new PlayerAction(QuestTrigger.Trigger.DESTROY_SHIP, me.Kills, ship);
        yield return new PlayerAction(QuestTrigger.Trigger.HEAL, me.HealingDone, ship);
        foreach (var (skill, damage) in me.DamageBySkill)
            yield return new PlayerAction(QuestTrigger.Trigger.DAMAGE, damage, [.. ship, .. GroupsOf(skill)]);
        // Rams and fires belong to no skill.
        yield return new PlayerAction(QuestTrigger.Trigger.DAMAGE, me.DamageDone - me.DamageBySkill.Values.Sum(), ship);
        foreach (var (skill, uses) in me.UsesBySkill)
            yield return new PlayerAction(QuestTrigger.Trigger.SKILL_ACTIVATE, uses, [.. ship, .. GroupsOf(skill)]);
    }

    private static List<string> GroupsOf(string skill) => SkillRow.Get(skill)?.Group ?? [];
}
