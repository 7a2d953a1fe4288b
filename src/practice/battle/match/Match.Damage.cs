using Zorth.Data;
using Zorth.Proto;
using Zorth.Rules.Match;
using Zorth.Rules.Tables;

namespace Zorth.Practice;

// Damage, repairs and buffs.
public sealed partial class Match
{
    /// <summary>Chance that a hit is critical.</summary>
    private const float CritChance = 0.05f;

    /// <summary>The share of its full health below which a ship gets the buff LISTING, for which some weapons do more damage.</summary>
    private const float ListingHealthShare = 0.35f;

    private uint m_lastBuffId;

    /// <summary>Damages a ship, after its defence and screens have reduced the damage, and sinks it if no health is left.</summary>
    /// <param name="value">The damage before it is reduced.</param>
    /// <param name="isReflect">True if a shield reflected the damage: such damage isn't reflected again.</param>
    public void Damage(Fighter target, Fighter? source, ServerSkill? skill, float value, bool isReflect = false)
    {
        if (!IsFighting || !target.IsAfloat || value <= 0)
            return;
        var isCrit = !isReflect && source != null && Random.NextSingle() < CritChance;
        value *= (isCrit ? 1.5f : 1) * (1 - target.Defence / 100);
        var amount = (int)MathF.Max(MathF.Round(AbsorbDamage(target, value)), 0);
        target.LastHitAt = Frame;
        if (amount > 0)
        {
            amount = Math.Min(amount, Math.Max(target.Health - target.MinHealth, 0));
            target.Health -= amount;
            target.DamageTaken += amount;
            if (source != null && source != target)
                CountDamage(source, target, skill, amount);
        }
        var storeCap = source != null && source != target && !isReflect ? StoreDamage(target, value) : null;
        if (Listener != null)
        {
            var message = new HealthChange { object_id = target.Ship!.Id, amount = -amount };
            if (source != null)
                message.source_player = source.Id;
            if (isCrit)
                message.crit = true;
            if (isReflect)
                message.is_reflect = true;
            if (storeCap is { } cap)
                (message.chargeback_stored, message.chargeback_cap, message.chargeback_ship_id) = (target.StoredDamage, cap, target.Ship.Id);
            Send(message);
        }
        if (target.Health <= 0)
        {
            Sink(target, source, skill);
        }
        else if (target.HealthShare < ListingHealthShare && !target.HasBuff("LISTING"))
        {
            foreach (var (row, detail) in Tables.MatchEffects.Where(effect => effect.Row.BuffPerk == "LISTING"))
                AddBuff(target, null, null, new ServerEffect(row, detail.Value ?? 0, row.Duration, 0));
        }
        if (source != null && source != target && !isReflect)
            ReflectDamage(target, source, value, storeCap);
    }

    /// <summary>Adds damage to the statistics of the captain who did it.</summary>
    private void CountDamage(Fighter source, Fighter target, ServerSkill? skill, int amount)
    {
        source.DamageDone += amount;
        (source.LastVictim, source.LastVictimAt) = (target, Frame);
        if (skill != null)
            source.DamageBySkill[skill.Row.ID] = source.DamageBySkill.GetValueOrDefault(skill.Row.ID) + amount;
    }

    /// <summary>Lets the ship's strongest screen absorb damage, and returns what is left. Other screens don't help.</summary>
    private float AbsorbDamage(Fighter target, float value)
    {
        var screen = target.Buffs.Where(buff => buff.Perk.Type == PerksType.Type.DAMAGE_REDIRECTION_BUFF).MaxBy(buff => buff.Strength);
        if (screen == null)
            return value;
        var absorbed = MathF.Min(screen.Strength, value);
        screen.Strength -= absorbed;
        if (screen.Strength <= 0)
            RemoveBuff(screen);
        return value - absorbed;
    }

    /// <summary>Stores a share of a hit in the target's charge-back shield, and returns how much damage that shield can hold; null without one.</summary>
    private static float? StoreDamage(Fighter target, float value)
    {
        if (target.Fitting.ChargeBack is not { Share: > 0 } shield)
            return null;
        target.StoredDamage = MathF.Min(target.StoredDamage + value * shield.Share, shield.Cap);
        return shield.Cap;
    }

    /// <summary>Damages the captain who hit a ship with a shield. A reflecting shield returns a share of each hit; a charge-back shield, once full, all that it has stored.</summary>
    /// <param name="cap">How much the charge-back shield can hold; null without one.</param>
    private void ReflectDamage(Fighter target, Fighter source, float value, float? cap)
    {
        if (target.Fitting.Reflection > 0)
            Damage(source, target, null, value * target.Fitting.Reflection, isReflect: true);
        if (cap > 0 && target.StoredDamage >= cap)
        {
            target.StoredDamage = 0;
            Damage(source, target, null, cap.Value, isReflect: true);
            Send(new HealthChange { object_id = target.Ship!.Id, amount = 0, chargeback_stored = 0, chargeback_cap = cap.Value, chargeback_ship_id = target.Ship.Id });
        }
    }

    public void Heal(Fighter target, Fighter source, float value)
    {
        var amount = Math.Min((int)MathF.Round(value), target.MaxHealth - target.Health);
        if (!target.IsAfloat || amount <= 0)
            return;
        target.Health += amount;
        source.HealingDone += amount;
        Send(new HealthChange { object_id = target.Ship!.Id, amount = amount, source_player = source.Id });
        if (target.HealthShare >= ListingHealthShare && target.Buffs.Find(buff => buff.Perk.IDText == "LISTING") is { } listing)
            RemoveBuff(listing);
    }

    private void Sink(Fighter fighter, Fighter? by, ServerSkill? skill)
    {
        Sinking?.Invoke(fighter);
        fighter.Health = 0;
        fighter.Deaths++;
        fighter.SunkBy = by;
        if (by != null && by.Team != fighter.Team)
            by.Kills++;
        // Before anything else changes: a flag is dropped where the ship is.
        foreach (var objective in m_objectives)
            objective.OnSinking(fighter);
        foreach (var buff in fighter.Buffs.ToArray())
            RemoveBuff(buff);
        if (Rules.Respawns())
        {
            fighter.RespawnAt = Frame + RespawnWait;
            Send(MakeRespawnTime(fighter)!);
        }
        fighter.Ship!.Sink(Frame);
        Reveal(fighter);
        var state = fighter.Ship.State;
        var death = new ShipDeath { ship_id = fighter.Ship.Id, position = ToMessage(state.Position), orientation = state.Orientation };
        if (by != null)
            death.source_player = by.Id;
        if (skill != null)
            death.weapon_type_id = skill.Item.TypeID;
        Send(death);
        if (by != null && !m_objectives.Exists(objective => objective.DecidesWinner) && Score(by.Team) is { } score)
            Send(new ScoreChange { team = by.Team, score = score });
        ShipSunk?.Invoke(fighter, by);
    }

    /// <summary>Frames from the sinking of a ship until its captain gets a new one.</summary>
    private uint RespawnWait => Rules.respawn_timerSpecified ? Rules.respawn_timer : 300;

    /// <summary>Makes the message that says when a sunk captain gets a new ship; null for a captain who doesn't wait for one.</summary>
    public PlayerRespawnTime? MakeRespawnTime(Fighter fighter) =>
        fighter.RespawnAt is { } at ? new PlayerRespawnTime { player_id = fighter.Id, frame_id = at, total_frames = RespawnWait } : null;

    /// <summary>Raised when a ship sinks, before anything has changed and before clients are informed.</summary>
    public event Action<Fighter>? Sinking;

    /// <summary>Raised when a ship has sunk, with its captain and the one who sank it, if any.</summary>
    public event Action<Fighter, Fighter?>? ShipSunk;

    /// <summary>Puts a lasting effect on a ship. If it has the same one from the same captain already, that begins anew.</summary>
    public void AddBuff(Fighter target, Fighter? source, ServerSkill? skill, ServerEffect effect)
    {
        var perk = EffectPerksRow.Get(effect.Row.BuffPerk!);
        // Rounded, not cut off: else two per cent more of a short duration would change nothing.
        uint? end = effect.Duration is { } seconds ? Frame + (uint)MathF.Round(seconds * Frames.PerSecond) : null;
        if (target.Buffs.Find(buff => buff.Perk == perk && buff.Source == source) is { } old)
        {
            if (perk.Type != PerksType.Type.DAMAGE_REDIRECTION_BUFF && end is { } newEnd)
            {
                old.End = newEnd;
                Send(new BuffDurationChanged { id = old.Id, end_time = newEnd });
                return;
            }
            RemoveBuff(old);
        }
        var buff = new ServerBuff(++m_lastBuffId, effect, perk, target, source, skill, Frame, end);
        target.Buffs.Add(buff);
        Send(buff.MakeMessage());
        UpdateStats(target);
    }

    public void RemoveBuff(ServerBuff buff)
    {
        if (!buff.Target.Buffs.Remove(buff))
            return;
        Send(new BuffEnded { id = buff.Id, end_time = Frame });
        UpdateStats(buff.Target);
    }

    public void RemoveBuff(Fighter fighter, string perk)
    {
        foreach (var buff in fighter.Buffs.Where(buff => buff.Perk.IDText == perk).ToArray())
            RemoveBuff(buff);
    }

    /// <summary>Computes a ship's stats anew, and sends them if they have changed.</summary>
    private void UpdateStats(Fighter fighter)
    {
        if (fighter.RefreshStats())
            Send(fighter.MakeStats());
    }

    private void StepBuffs()
    {
        foreach (var fighter in m_fighters)
        {
            for (var i = fighter.Buffs.Count - 1; i >= 0 && i < fighter.Buffs.Count; i--)
            {
                var buff = fighter.Buffs[i];
                if (buff.Skill is { } skill && fighter.IsAfloat)
                    ApplyPeriodicEffects(buff, skill);
                if (buff.End <= Frame)
                    RemoveBuff(buff);
            }
        }
    }

    /// <summary>Applies the effects that a skill has at intervals while its buff lasts, if they are due in this frame.</summary>
    private void ApplyPeriodicEffects(ServerBuff buff, ServerSkill skill)
    {
        foreach (var effect in skill.Effects)
        {
            if (effect.Row.Reason != EffectsReason.Reason.PERIODICALLY || (Frame - buff.Start) % Math.Max(1, ServerSkill.ToFrames(effect.Row.TriggerInterval ?? 1)) != 0 || Frame == buff.Start)
                continue;
            if (effect.Row.ProcAction == EffectsProcAction.Action.HEAL)
                Heal(buff.Target, buff.Source ?? buff.Target, skill.Value * effect.Value);
            else if (effect.Row.ProcAction == EffectsProcAction.Action.DAMAGE)
                Damage(buff.Target, buff.Source, skill, skill.Value * effect.Value);
        }
    }
}
