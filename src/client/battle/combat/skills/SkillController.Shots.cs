/*
 * Turns the server's messages about activations and projectiles into calls on Skill, BuffSystem
 * and Shots. An ItemActivate runs the skill's effects and starts its cooldowns, much as
 * Skill.OnActivateLocal does for the client's own fire. Shots then ties projectile ids to the
 * client's shots: ProjectileCreate and ItemActivationSequence supply the numbers for it, and
 * ProjectileDestroy looks the shot up by id to run the effects for the way it ended. Activations
 * go by two kinds of number, the client's own and the server's sequence, and the flag passed along
 * with a number tells BuffSystem which it is.
 */
using Zorth.Client.Battle.Sim;
using Zorth.Client.Net;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Net;
using Zorth.Rules.Shots;
using Zorth.Rules.Tables;
using Vector3 = System.Numerics.Vector3;

namespace Zorth.Client.Battle.Combat;

// Shots: fires those of other players as the server reports them, and matches the client's shots with the server's.
public sealed partial class SkillController
{
    /// <summary>The shots whose hits the server reports.</summary>
    internal ProjectilePairs<Projectile> Shots { get; } = new();

    private void ListenToShots()
    {
        this.Listen<ItemActivate>(OnItemActivate);
        this.Listen<ItemActivationSequence>(OnItemActivationSequence);
        this.Listen<ProjectileDestroy>(OnProjectileDestroy);
        this.Listen<ProjectileCreate>(OnProjectileCreate);
        this.Listen<Proto.Projectile>(OnProjectile);
        // Shots reports a bare frame number, which MakeFrame turns into the Frame that the shot
        // needs. The handler below also marks the shot's number as the server's.
        Shots.Paired += (shot, frame) => shot.SetInitialFrame(BattleClock.MakeFrame(frame));
        Shots.Numbered += (shot, sequence) => (shot.ActivationSequence, shot.IsServerActivationSequence) = ((int)sequence, true);
    }

    private void OnItemActivate(ItemActivate message)
    {
        if (!FindPlayer(message.player_id, "ItemActivate", out var player))
            return;
        if (m_skills.GetValueOrDefault(player.ID)?.GetValueOrDefault(message.skill_index) is not { } skill)
        {
            Log.Warning($"ItemActivate received for a skill that {player} does not have! Index: {message.skill_index}");
            return;
        }
        var frame = BattleClock.MakeFrame(message.timestamp);
        // The message gives the end, so the begin is counted back from the skill's cooldown
        // length. For a skill with a clip this holds only until UseAmmo below sets the pause or
        // the reload instead.
        skill.SetCooldownFromEnd(message.cooldown_end);
        skill.OnActivate(player, message.position!.ToEngine(), message.velocity!.ToEngine(), message.gravity, frame, message);
        // The client's number is preferred to the server's sequence, and the last argument is true
        // for the former. With neither, nothing is registered.
        if (message.userdataSpecified)
            BuffSystem.Instance?.RegisterSkillActivation(skill.Effects.Select(e => e.Static), message.userdata, true);
        else if (message.activation_sequenceSpecified)
            BuffSystem.Instance?.RegisterSkillActivation(skill.Effects.Select(e => e.Static), message.activation_sequence, false);
        // UseAmmo runs the callback after it has updated the clip and the skill's own cooldown, so
        // the shared cooldown is set for a skill that is already in its new state.
        if (skill.Static.HasClip)
            skill.UseAmmo(frame, () => player.Get<PlayerSkillState>().GlobalCooldown.SetGlobalCooldownFromBegin(message.timestamp, skill));
        else
            player.Get<PlayerSkillState>().GlobalCooldown.SetGlobalCooldownFromBegin(message.timestamp, null);
    }

    /// <summary>
    /// Answers an activation by this client: user_data is the number that OnActivateLocal sent as
    /// userdata.
    /// </summary>
    private void OnItemActivationSequence(ItemActivationSequence message)
    {
        if (message.activation_timeSpecified)
        {
            Find(PlayedMap.PlayerID)?.Get<PlayerSkillState>().GlobalCooldown.SetGlobalCooldownFromBegin(message.activation_time, null);
            // Only the latest activation of a skill may move its cooldown. If a skill fired as 7
            // and again as 8, the answer to 7 matches nothing here and the cooldown of 8 stays.
            foreach (var skill in OwnSkills.Where(s => s.LatestActivationIndex == message.user_data))
                skill.SetCooldownFromBegin(message.activation_time);
        }
        Shots.SetSequence(message.user_data, message.activation_sequence);
    }

    private void OnProjectileCreate(ProjectileCreate message)
    {
        // BuffPerk holds the key of the ProjectileRow that the effect spawns, so a null or empty
        // one means there is no projectile to register.
        if (EffectRow.Find(message.effect_id)?.BuffPerk is not { Length: > 0 } row)
        {
            Log.Warning($"ProjectileCreate received for an effect that spawns nothing! ID: {message.effect_id}");
            return;
        }
        if (message.userdataSpecified)
            BuffSystem.Instance?.RegisterProjectile(row, message.id, message.userdata, true);
        else if (message.activation_sequenceSpecified)
            BuffSystem.Instance?.RegisterProjectile(row, message.id, message.activation_sequence, false);
        Shots.AddServer(message.activation_sequence, message.id, message.state!.timestamp, ProjectileRow.Get(row).PredictShipCollisions == false);
    }

    // A shot that existed before this client joined.
    private void OnProjectile(Proto.Projectile message)
    {
        if (Find(message.owner_id) is not { } owner || m_skills.GetValueOrDefault(owner.ID)?.GetValueOrDefault(message.skill_id) is not { } skill)
            return;
        // The expiration frame becomes the seconds that are left from now, since the shot is
        // created on the current frame and not on the one it was fired in.
        float? lifetime = message.expiration_frameSpecified ? RealtimeConnection.Instance?.SecondsTo(message.expiration_frame) : null;
        foreach (var effect in skill.Effects.Where(e => e.Dynamic.effect_id == message.effect_id))
        {
            var row = ProjectileRow.Get(effect.Static.BuffPerk!);
            // Starts at the reported position instead of a muzzle. CreateProjectile can return
            // null, and then the id gets no shot.
            if (effect.CreateProjectile(message.position!.ToEngine(), owner, BattleClock.Frame, row, Vector3.Zero, lifetime) is { } made)
                Shots.Set(message.id, made);
        }
    }

    private void OnProjectileDestroy(ProjectileDestroy message)
    {
        // Comes before the checks, so that BuffSystem learns of the end even if this client has no
        // living shot for the id.
        BuffSystem.Instance?.ProjectileRemoved(message.id);
        if (Shots.Remove(message.id) is not { } shot || !shot.IsAlive() || shot.HasBeenRemoved)
            return;
        var place = message.position!.ToEngine();
        // Straight up and NONE are fixed values, not taken from the message. Only a hit on a ship
        // adds its Boat, in the copy made for Hit.
        var collision = new Projectile.Collision(message.timestamp, place, Vector3.UnitY, Projectile.CollisionType.NONE, null, shot);
        switch (message.reason)
        {
            case ProjectileDestroy.Reason.HIT_WATER:
                shot.Skill.OnCollisionWater(shot, collision);
                break;
            case ProjectileDestroy.Reason.HIT_TERRAIN:
                shot.Skill.OnCollisionTerrain(shot, collision);
                break;
            case ProjectileDestroy.Reason.HIT_SHIELD:
                shot.Skill.OnCollisionShield(shot, collision);
                break;
            case ProjectileDestroy.Reason.TIMEOUT:
                shot.Skill.OnLifetime(shot, place);
                break;
            case ProjectileDestroy.Reason.HIT_PLAYER when message.ship_idSpecified:
                if (InstanceController.Instance?.Boats.GetValueOrDefault(message.ship_id) is { } boat)
                    Hit(shot, collision with { Boat = boat }, boat);
                else
                    Log.Warning("ProjectileDestroy received for ship that doesn't exist!");
                break;
            case ProjectileDestroy.Reason.HIT_PLAYER:
                break;
            // Other reasons take the shot away without triggering effects from here.
            default:
                shot.Remove();
                break;
        }
    }

    /// <summary>
    /// Reports one hit under each reason that fits it. A ship of the shooter gives SELF, TEAM,
    /// COLLISION, because players share a team with themselves. A teammate's gives NOT_SELF,
    /// OTHERS, TEAMMATES, TEAM, COLLISION, and an enemy's NOT_SELF, OTHERS, ENEMY, COLLISION. TEAM
    /// thus includes the shooter, while TEAMMATES doesn't.
    /// </summary>
    private static void Hit(Projectile shot, in Projectile.Collision collision, Boat boat)
    {
        var skill = shot.Skill;
        var isSameTeam = shot.Player.Team == boat.Player.Team;
        if (shot.Player == boat.Player)
        {
            skill.OnCollisionSelf(shot, collision);
        }
        else
        {
            skill.OnCollisionNotSelf(shot, collision);
            skill.OnCollisionOthers(shot, collision);
            if (isSameTeam)
                skill.OnCollisionTeammates(shot, collision);
        }
        if (isSameTeam)
            skill.OnCollisionTeam(shot, collision);
        else
            skill.OnCollisionEnemy(shot, collision);
        skill.OnCollision(shot, collision);
    }
}
