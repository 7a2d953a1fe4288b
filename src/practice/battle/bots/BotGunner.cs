/*
 * Runs a bot's weapons one frame at a time: Step uses an ability if one is due, then picks a gun,
 * predicts where the target will be, turns the turret there and fires. Skill enters as a random
 * delay before shots and abilities, a lead that comes out too long or too short, and an angular
 * error in the shot. Delays and the lead error are kept between calls and measured in match
 * frames, so Step belongs in every frame. WantedDistance stands apart: Bot hands it to the helm,
 * which sails by it.
 */
using System.Numerics;
using Zorth.Data;
using Zorth.Rules.Shots;

namespace Zorth.Practice;

/// <summary>Aims and fires a bot's guns and uses its abilities, with the errors of its skill.</summary>
public sealed class BotGunner(Match match, Fighter me, BotSkill skill)
{
    /// <summary>Height of the muzzle over the water.</summary>
    private const float MuzzleHeight = 0.45f;

    /// <summary>Radians by which the turret may be off when it fires.</summary>
    private const float TurretTolerance = 0.06f;

    /// <summary>
    /// Frame numbers; 0 in the first two means that no delay is running.
    /// </summary>
    private uint m_fireAt, m_useAbilityAt, m_nextLeadError;

    /// <summary>Factor on the right lead: its error lasts for some frames, then another is drawn.</summary>
    private float m_leadFactor = 1;

    /// <summary>The distance from its target at which the ship's strongest gun works best.</summary>
    public float WantedDistance
    {
        get
        {
            // Ranks by damage over cooldown, with a clip counted as a whole: value 100, 2 shots, a
            // clip of 3 and cooldown 12 give 50.
            var gun = me.Skills.Where(s => s.IsAimed && s.Row.Group.Contains("ATTACK")).MaxBy(s => s.Value * s.Count * (s.ClipSize ?? 1) / s.Cooldown);
            if (gun == null)
                return 8;
            // The minimum range keeps a margin of 3: a reach of 20 and a minimum of 10 give 13,
            // not 11.
            return gun.Row.FullDamageRange is { } full ? full + 1.5f : MathF.Max(gun.MaxRange * 0.55f, (gun.Row.MinRange ?? 0) + 3);
        }
    }

    public void Step(Fighter? target)
    {
        if (me.IsStunned || !match.IsFighting)
            return;
        // Comes before the check of the target, because some abilities are useful without one.
        UseAbility(target);
        var state = me.Ship!.State;
        if (target is not { IsAfloat: true } || !match.Sees(me.Team, target))
        {
            TurnTurret(state.Orientation);
            return;
        }
        var distance = Match.Distance(me, target);
        var gun = ChooseGun(target, distance);
        if (gun != null)
            match.SelectWeapon(me, gun);
        // Without a usable gun the turret still follows the target, led for the current weapon, so
        // it needn't turn far once a gun is ready.
        var aim = PredictTarget(gun ?? me.Weapon, target, distance);
        var yaw = MathF.Atan2(aim.X - state.Position.X, aim.Z - state.Position.Z);
        if (!TurnTurret(yaw) || gun == null)
            return;
        // The delay starts only when a gun is usable and the turret points at the target.
        if (m_fireAt == 0)
            m_fireAt = match.Frame + RandomDelay();
        if (match.Frame < m_fireAt)
            return;
        // The other shots of a clip follow without a delay.
        m_fireAt = gun.ClipLeft > 1 ? match.Frame : 0;
        Fire(gun, aim);
    }

    /// <summary>
    /// Draws an exponentially distributed delay, so short ones are common. The factor 0.98 caps it
    /// at about 3.9 times the skill's delay, and the added 1 keeps it from being 0 frames.
    /// </summary>
    private uint RandomDelay() => (uint)(-MathF.Log(1 - match.Random.NextSingle() * 0.98f) * skill.Delay * Frames.PerSecond) + 1;

    private float RandomNormal()
    {
        // Box-Muller transform; a lies above 0, so its logarithm stays finite.
        var (a, b) = (1 - match.Random.NextSingle(), match.Random.NextSingle());
        return MathF.Sqrt(-2 * MathF.Log(a)) * MathF.Cos(MathF.Tau * b);
    }

    private ServerSkill? ChooseGun(Fighter target, float distance)
    {
        ServerSkill? best = null;
        var bestWorth = 0f;
        foreach (var gun in me.Skills)
        {
            if (!gun.IsAimed || distance > gun.MaxRange * 0.97f || distance < (gun.Row.MinRange ?? 0) || !match.CanFire(me, gun))
                continue;
            if (gun.Row.Group.Contains("CONTROL") && target.IsStunned)
                continue;
            // The bonus puts a control gun ahead of most damage: value 100 with 3 shots at half
            // damage is worth 150, the same with control 450.
            var worth = gun.Value * gun.Count * gun.DamageShareAt(distance) + (gun.Row.Group.Contains("CONTROL") ? 300 : 0);
            // From afar a slow torpedo hardly ever hits.
            if (gun.Row.Aiming == SkillAiming.Type.LINE && gun.Speed < 8 && distance > 9)
                worth *= 0.1f;
            if (worth > bestWorth)
                (best, bestWorth) = (gun, worth);
        }
        // A high arc passes over land, so only other guns need a clear line to the target.
        if (best == null || best.Row.Aiming == SkillAiming.Type.HIGH_ARC)
            return best;
        var (position, targetPosition) = (me.Ship!.State.Position, target.Ship!.State.Position);
        return match.Cover.Hit(position with { Y = MuzzleHeight + 0.15f }, targetPosition with { Y = MuzzleHeight + 0.15f }) == null ? best : null;
    }

    /// <summary>Returns the place to aim at: where the target will be when the shell arrives, with the error of this bot's skill.</summary>
    private Vector3 PredictTarget(ServerSkill? gun, Fighter target, float distance)
    {
        // Holding one error for 40 frames makes successive shots miss in the same way, instead of
        // scattering around the right lead.
        if (match.Frame >= m_nextLeadError)
        {
            m_nextLeadError = match.Frame + 40;
            m_leadFactor = 1 + RandomNormal() * skill.LeadError;
        }
        var state = target.Ship!.State;
        if (skill.AimsWithoutLead)
            return state.Position with { Y = 0.15f };
        var flight = gun == null ? 0 : gun.Row.FlightTime ?? (gun.Speed > 0 ? distance / gun.Speed : 0);
        var predicted = state.Position + state.Velocity * (flight * m_leadFactor);
        // A second pass corrects the flight time for the target's own movement: at distance 10,
        // shell speed 10 and a target fleeing at 2, the first pass gives 12, the second 12.4.
        if (gun is { Speed: > 0 } && gun.Row.FlightTime == null)
        {
            flight = Vector3.Distance(me.Ship!.State.Position, predicted) / gun.Speed;
            predicted = state.Position + state.Velocity * (flight * m_leadFactor);
        }
        return predicted with { Y = 0.15f };
    }

    /// <summary>Turns the turret towards an angle for one frame. Returns true once it points there.</summary>
    private bool TurnTurret(float yaw)
    {
        ref var state = ref me.Ship!.State;
        var remaining = Maths.DeltaAngle(state.TurretOrientation, yaw);
        var step = me.Ship.Stats.TurretAngularVelocity / Frames.PerSecond;
        state.TurretOrientation = Maths.WrapAngle(state.TurretOrientation + Math.Clamp(remaining, -step, step));
        // The angle was measured before this frame's turn, hence the added step: 0.08 off with a
        // step of 0.03 passes, as 0.05 is left.
        return MathF.Abs(remaining) <= TurretTolerance + step;
    }

    private void Fire(ServerSkill gun, Vector3 aim)
    {
        var ship = me.Ship!.State.Position;
        var muzzle = ship with { Y = MuzzleHeight };
        var direction = Ballistics.Turn(aim - muzzle, RandomNormal() * skill.AimError);
        muzzle += Vector3.Normalize(direction with { Y = 0 }) * 0.4f;
        if (gun.Row.Aiming == SkillAiming.Type.LINE)
            direction.Y = gun.Speed < 8 ? 0 : direction.Y;
        // The target point is built from the ship's centre, since direction was measured from
        // there and not from the muzzle moved forward.
        match.Activate(Activation.Aim(me, gun, match.Frame, muzzle, ship with { Y = MuzzleHeight } + direction));
    }

    /// <summary>Uses an ability, such as a repair or a screen, some time after it has become useful.</summary>
    private void UseAbility(Fighter? target)
    {
        if (match.Frame % 6 != 0)
            return;
        var useful = me.Skills.FirstOrDefault(ability => !ability.IsAimed && match.CanFire(me, ability) && IsUseful(ability, target));
        if (useful == null)
        {
            m_useAbilityAt = 0;
            return;
        }
        // The ability must stay useful until the delay ends; otherwise the branch above clears it
        // and the next occasion waits anew.
        if (m_useAbilityAt == 0)
            m_useAbilityAt = match.Frame + RandomDelay() * 2;
        if (match.Frame < m_useAbilityAt)
            return;
        m_useAbilityAt = 0;
        match.Activate(new Activation(me, useful, match.Frame, me.Ship!.State.Position));
    }

    private bool IsUseful(ServerSkill ability, Fighter? target)
    {
        // LastHitAt is 0 before any hit, which would look like a recent one in the first 45
        // frames.
        var isHit = match.Frame - me.LastHitAt < 45 && me.LastHitAt != 0;
        switch (ability.Row.ID)
        {
            case "PATCH_KIT":
                // Waits until the whole repair fits into the missing health, so that none is
                // wasted.
                return me.MaxHealth - me.Health >= ability.Value;
            case "REPAIR_CREW":
                return match.Fighters.Any(mate => mate.Team == me.Team && mate.IsAfloat && mate.HealthShare < 0.8f && Match.Distance(mate, me) < 8);
            case "HULL_SCREEN":
                return isHit && !me.HasBuff("COVER_SCREEN");
            case "COVER_SCREEN":
                return match.Fighters.Any(mate => mate.Team == me.Team && mate.IsAfloat && mate.LastHitAt != 0 && match.Frame - mate.LastHitAt < 45 && Match.Distance(mate, me) < 8);
            case "FULL_STEAM":
                return target == null || Match.Distance(me, target) > 12 || me.HealthShare < 0.35f && isHit;
            case "SEA_MINE":
                return target != null && Match.Distance(me, target) < 9;
            case "DECOY":
                return isHit && me.HealthShare < 0.6f;
            default:
                return isHit;
        }
    }
}
