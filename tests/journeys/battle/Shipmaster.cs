/*
 * Plays by calls to Step, one for each frame, and keeps between them only the last ship seen and
 * the count of shots. A call fires one skill at most, at the nearest visible enemy, and does
 * nothing while there is no living ship or no running battle.
 */
using System.Numerics;
using Zorth.Client.Battle.Combat;
using Zorth.Client.Battle.Sim;

namespace Zorth.Journeys;

/// <summary>Plays the client's side of a battle: the co-pilot sails, and whatever is ready is fired at the nearest enemy.</summary>
public sealed class Shipmaster
{
    private PlayerBoat? m_last;

    /// <summary>Ships sail to each other by themselves; off for who wants to stay.</summary>
    public bool Sails { get; init; } = true;

    public int Shots { get; private set; }

    public void Step()
    {
        if (InstanceController.Instance is not { CurrentPlayerBoat: { Dead: false } me } instance || ArenaController.Instance is not { IsBattleState: true })
            return;
        // A new ship needs the co-pilot set again; setting it once per ship is enough.
        if (me != m_last)
        {
            m_last = me;
            if (Sails)
                me.SetAutoPilotMode(AutoPilot.Mode.CoPilot);
        }
        var place = me.Canonical.Position;
        var enemy = instance.Boats.Values.Where(boat => boat is { Dead: false, Visible: true } && boat.Player.Team != me.Player.Team)
            .MinBy(boat => Vector3.DistanceSquared(boat.Canonical.Position, place));
        if (enemy == null || SkillController.Instance?.Skills.GetValueOrDefault(me.Player.ID) is not { } skills || me.CurrentTurret is not { } turret)
            return;
        var distance = Vector3.Distance(enemy.Predicted.Position, place);
        foreach (var skill in skills.Values)
        {
            // Skills with a range need the enemy within it. Those without are kept until health is
            // down to 3000.
            if (skill.TotalCooldown() != 0 || skill.ShotsRemaining() == 0 || skill.Dynamic.max_range > 0 && distance > skill.Dynamic.max_range || skill.Dynamic.max_range == 0 && me.HP > 3000)
                continue;
            var state = enemy.Predicted;
            // Aims ahead of a moving enemy: at distance 10 and projectile speed 5 the shell flies
            // 2 s, so an enemy with velocity 1.5 is aimed at 3 units further on. Without a
            // projectile speed there is no lead.
            var flight = skill.Dynamic.projectile_speed > 0 ? distance / skill.Dynamic.projectile_speed : 0;
            skill.OnActivateLocal(me.Player, turret.ShootingPos.Transform, state.Position + state.Velocity * flight + new Vector3(0, 0.2f, 0));
            Shots++;
            return;
        }
    }
}
