/*
 * Compares the Reason of each effect's static row with the event at hand and runs the effects that
 * match, in the order of Effects. Activation and the end of a shot's lifetime have loops of their
 * own, while the collision methods differ only in the reason they hand to Collide. An effect has a
 * single Reason, so a hit that is reported under several reasons still runs it just for its own.
 */
using Zorth.Client.Battle.Sim;
using Zorth.Data;
using Zorth.Proto;

namespace Zorth.Client.Battle.Combat;

// Passes the events of a skill and its shots on to those of its effects that are triggered by them.
public sealed partial class Skill
{
    /// <summary>
    /// OnActivateLocal passes the message that it is about to send, so effects can still add to it.
    /// SkillController.OnItemActivate passes the one that has arrived.
    /// </summary>
    public void OnActivate(InstanceController.Player player, System.Numerics.Vector3 position, System.Numerics.Vector3 velocity, float gravity, Frame frame, ItemActivate message)
    {
        foreach (var effect in Effects)
        {
            if (effect.Static.Reason == EffectsReason.Reason.ACTIVATE)
                effect.OnActivate(position, velocity, gravity, player, frame, message);
        }
    }

    public void OnLifetime(Projectile projectile, System.Numerics.Vector3 position)
    {
        foreach (var effect in Effects)
        {
            if (effect.Static.Reason == EffectsReason.Reason.LIFETIME)
                effect.OnLifetime(projectile, position, System.Numerics.Vector3.UnitY);
        }
    }

    /// <summary>
    /// COLLISION is matched like any other reason and doesn't stand for the specific ones, so a
    /// caller has to report it as well, as SkillController.Hit does last.
    /// </summary>
    public void OnCollision(Projectile projectile, Projectile.Collision collision) => Collide(EffectsReason.Reason.COLLISION, projectile, collision);

    public void OnCollisionWater(Projectile projectile, Projectile.Collision collision) => Collide(EffectsReason.Reason.COLLISION_WATER, projectile, collision);

    public void OnCollisionTerrain(Projectile projectile, Projectile.Collision collision) => Collide(EffectsReason.Reason.COLLISION_TERRAIN, projectile, collision);

    public void OnCollisionShield(Projectile projectile, Projectile.Collision collision) => Collide(EffectsReason.Reason.COLLISION_SHIELD, projectile, collision);

    public void OnCollisionSelf(Projectile projectile, Projectile.Collision collision) => Collide(EffectsReason.Reason.COLLISION_SELF, projectile, collision);

    public void OnCollisionTeam(Projectile projectile, Projectile.Collision collision) => Collide(EffectsReason.Reason.COLLISION_TEAM, projectile, collision);

    public void OnCollisionEnemy(Projectile projectile, Projectile.Collision collision) => Collide(EffectsReason.Reason.COLLISION_ENEMY, projectile, collision);

    public void OnCollisionTeammates(Projectile projectile, Projectile.Collision collision) => Collide(EffectsReason.Reason.COLLISION_TEAMMATES, projectile, collision);

    public void OnCollisionOthers(Projectile projectile, Projectile.Collision collision) => Collide(EffectsReason.Reason.COLLISION_OTHERS, projectile, collision);

    public void OnCollisionNotSelf(Projectile projectile, Projectile.Collision collision) => Collide(EffectsReason.Reason.COLLISION_NOT_SELF, projectile, collision);

    /// <summary>
    /// For a hit on an enemy ship, Hit gets here with NOT_SELF, OTHERS, ENEMY and then COLLISION;
    /// an effect with COLLISION_ENEMY runs once, in the third call.
    /// </summary>
    private void Collide(EffectsReason.Reason reason, Projectile projectile, Projectile.Collision collision)
    {
        foreach (var effect in Effects)
        {
            if (effect.Static.Reason == reason)
                effect.OnCollision(projectile, collision);
        }
    }
}
