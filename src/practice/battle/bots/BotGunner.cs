using System.Numerics;
using Zorth.Data;
using Zorth.Rules.Shots;

namespace Zorth.Practice;

/// <summary>Aims and fires a bot's guns and uses its abilities, with the errors of its skill.</summary>
public sealed class BotGunner(Match match, Fighter me, BotSkill skill)
{
    /// <summary>Height of the muzzle over the water.</summary>
    private const float Muzzle = 0.45f;

    /// <summary>Radians by which the turret may be off when it fires.</summary>
    private const float TurretTolerance = 0.06f;

    private uint m_fireAt, m_useAbilityAt, m_nextGuess;
    private float m_leadFactor = 1;

    /// <summary>The distance from its target at which the ship's best gun does most.</summary>
    public float WantedDistance
    {
        get
        {
            var gun = me.Skills.Where(s => s.IsAimed && s.Row.Group.Contains("ATTACK")).MaxBy(s => s.Value * s.Count * (s.ClipSize ?? 1) / s.Cooldown);
            if (gun == null)
                return 8;
            return gun.Row.FullDamageRange is { } full ? full + 1.5f : MathF.Max(gun.MaxRange * 0.55f, (gun.Row.MinRange ?? 0) + 3);
        }
    }

    public void Step(Fighter? target)
    {
        if (me.IsStunned || !match.IsFighting)
            return;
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
        var aim = PredictTarget(gun ?? me.Weapon, target, distance);
        var yaw = MathF.Atan2(aim.X - state.Position.X, aim.Z - state.Position.Z);
        if (!TurnTurret(yaw) || gun == null)
            return;
        if (m_fireAt == 0)
            m_fireAt = match.Frame + RandomDelay();
        if (match.Frame < m_fireAt)
            return;
        // A clip goes off without another thought.
        m_fireAt = gun.ClipLeft > 1 ? match.Frame : 0;
        Fire(gun, aim);
    }

    private uint RandomDelay() => (uint)(-MathF.Log(1 - match.Random.NextSingle() * 0.98f) * skill.Delay * Frames.PerSecond) + 1;

    private float RandomNormal()
    {
        var (a, b) = (1 - match.Random.NextSingle(), match.Random.NextSingle());
        return MathF.Sqrt(-2 * MathF.Log(a)) * MathF.Cos(MathF.Tau * b);
    }

    private ServerSkill? ChooseGun(Fighter target, float distance)
    {
        ServerSkill? best = null;
        var most = 0f;
        foreach (var gun in me.Skills)
        {
            if (!gun.IsAimed || distance > gun.MaxRange * 0.97f || distance < (gun.Row.MinRange ?? 0) || !match.CanFire(me, gun))
                continue;
            if (gun.Row.Group.Contains("CONTROL") && target.IsStunned)
                continue;
            var worth = gun.Value * gun.Count * gun.DamageShareAt(distance) + (gun.Row.Group.Contains("CONTROL") ? 300 : 0);
            // A slow torpedo from afar is a wasted one.
            if (gun.Row.Aiming == SkillAiming.Type.LINE && gun.Speed < 8 && distance > 9)
                worth *= 0.1f;
            if (worth > most)
                (best, most) = (gun, worth);
        }
        if (best == null || best.Row.Aiming == SkillAiming.Type.HIGH_ARC)
            return best;
        var (eye, to) = (me.Ship!.State.Position, target.Ship!.State.Position);
        return match.Cover.Hit(eye with { Y = Muzzle + 0.15f }, to with { Y = Muzzle + 0.15f }) == null ? best : null;
    }

    /// <summary>Guesses where the target will be when the shell comes down.</summary>
    private Vector3 PredictTarget(ServerSkill? gun, Fighter target, float distance)
    {
        if (match.Frame >= m_nextGuess)
        {
            m_nextGuess = match.Frame + 40;
            m_leadFactor = 1 + RandomNormal() * skill.LeadError;
        }
        var state = target.Ship!.State;
        if (skill.AimsWithoutLead)
            return state.Position with { Y = 0.15f };
        var flight = gun == null ? 0 : gun.Row.FlightTime ?? (gun.Speed > 0 ? distance / gun.Speed : 0);
        var at = state.Position + state.Velocity * (flight * m_leadFactor);
        if (gun is { Speed: > 0 } && gun.Row.FlightTime == null)
        {
            flight = Vector3.Distance(me.Ship!.State.Position, at) / gun.Speed;
            at = state.Position + state.Velocity * (flight * m_leadFactor);
        }
        return at with { Y = 0.15f };
    }

    /// <summary>Turns the turret towards an angle as fast as it goes; true once it points there.</summary>
    private bool TurnTurret(float yaw)
    {
        ref var state = ref me.Ship!.State;
        var left = Maths.DeltaAngle(state.TurretOrientation, yaw);
        var step = me.Ship.Stats.TurretAngularVelocity / Frames.PerSecond;
        state.TurretOrientation = Maths.WrapAngle(state.TurretOrientation + Math.Clamp(left, -step, step));
        return MathF.Abs(left) <= TurretTolerance + step;
    }

    private void Fire(ServerSkill gun, Vector3 aim)
    {
        var ship = me.Ship!.State.Position;
        var eye = ship with { Y = Muzzle };
        var way = Ballistics.Turn(aim - eye, RandomNormal() * skill.AimError);
        eye += Vector3.Normalize(way with { Y = 0 }) * 0.4f;
        var gravity = 0f;
        if (gun.Row.Aiming == SkillAiming.Type.LINE)
            way.Y = gun.Speed < 8 ? 0 : way.Y;
        Ballistics.Aim(gun.Row, gun.Speed, gun.MaxRange, gun.Row.FlightTime ?? 0, eye, ship with { Y = Muzzle } + way, out var velocity, ref gravity);
        match.Activate(me, gun, match.Frame, eye, velocity, gravity, []);
    }

    /// <summary>Uses repairs, screens and other abilities when they are of use.</summary>
    private void UseAbility(Fighter? target)
    {
        if (match.Frame % 6 != 0)
            return;
        var wanted = me.Skills.FirstOrDefault(ability => !ability.IsAimed && match.CanFire(me, ability) && IsOfUse(ability, target));
        if (wanted == null)
        {
            m_useAbilityAt = 0;
            return;
        }
        if (m_useAbilityAt == 0)
            m_useAbilityAt = match.Frame + RandomDelay() * 2;
        if (match.Frame < m_useAbilityAt)
            return;
        m_useAbilityAt = 0;
        match.Activate(me, wanted, match.Frame, me.Ship!.State.Position, Vector3.Zero, 0, []);
    }

    private bool IsOfUse(ServerSkill ability, Fighter? target)
    {
        var isHit = match.Frame - me.LastHitAt < 45 && me.LastHitAt != 0;
        switch (ability.Row.ID)
        {
            case "PATCH_KIT":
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
