/*
 * Changes the health and the buffs of ships and deals with what follows from that. Damage reduces
 * a hit by armour and screen, credits the attacker, sinks the target or makes it list, and lets
 * its shields strike back through a second call of Damage. Buffs come and go through AddBuff and
 * RemoveBuff, which keep the list, the messages and the ship's stats in step. StepBuffs runs once
 * per frame, after the shots, and feeds periodic effects back into Heal and Damage.
 */
using Zorth.Data;
using Zorth.Proto;
using Zorth.Rules.Match;
using Zorth.Rules.Tables;

namespace Zorth.Practice;

// What hits and helps do to ships.
public sealed partial class Match
{
    /// <summary>
    /// The chance that a hit does one and a half times its damage: 1 in 20.
    /// </summary>
    private const float Lucky = 0.05f;

    /// <summary>Below this share of its health a ship lists.</summary>
    private const float ListsBelow = 0.35f;

    private uint m_lastBuffId;

    /// <summary>Takes health: less the armour, less what a screen takes.</summary>
    /// <param name="isReflect">Sent back by a shield, which no shield sends back again.</param>
    public void Damage(Fighter target, Fighter? source, ServerSkill? skill, float value, bool isReflect = false)
    {
        // A ship sunk by an earlier hit of the same frame is turned away here, so it can't sink
        // twice.
        if (!IsFighting || !target.IsAfloat || value <= 0)
            return;
        // The random number is drawn last, so damage that is reflected or has no source uses none
        // up.
        var lucky = !isReflect && source != null && Random.NextSingle() < Lucky;
        // A lucky hit of 100 on a defence of 20 becomes 100 * 1.5 * 0.8 = 120. Shields below work
        // with this value, from before the screen takes its part.
        value *= (lucky ? 1.5f : 1) * (1 - target.Defence / 100);
        var amount = (int)MathF.Max(MathF.Round(Screened(target, value)), 0);
        target.LastHitAt = Frame;
        if (amount > 0)
        {
            // Cuts off what goes beyond the health left, so nobody is credited for it. With 50
            // health, a LeastHealth of 1 and a hit of 80, the amount is 49.
            amount = Math.Min(amount, Math.Max(target.Health - target.LeastHealth, 0));
            target.Health -= amount;
            target.DamageTaken += amount;
            if (source != null && source != target)
                Credit(source, target, skill, amount);
        }
        var store = source != null && source != target && !isReflect ? Keep(target, value) : null;
        if (Listener != null)
        {
            // Sent for an amount of 0 too, as when a screen has taken everything. Losses are
            // negative, and Heal sends gains as positive numbers.
            var message = new HealthChange { object_id = target.Ship!.Id, amount = -amount };
            if (source != null)
                message.source_player = source.Id;
            if (lucky)
                message.crit = true;
            if (isReflect)
                message.is_reflect = true;
            if (store is { } cap)
                (message.chargeback_stored, message.chargeback_cap, message.chargeback_ship_id) = (target.Stored, cap, target.Ship.Id);
            Tell(message);
        }
        if (target.Health <= 0)
        {
            Sink(target, source, skill);
        }
        else if (target.Fraction < ListsBelow && !target.Has("LISTING"))
        {
            foreach (var (row, detail) in Tables.EffectsOf("").Where(effect => effect.Row.BuffPerk == "LISTING"))
                AddBuff(target, null, null, new ServerEffect(row, detail.Value ?? 0, row.Duration, 0));
        }
        // Comes after the sinking, so a ship's shields answer even the hit that sank it. Reflected
        // damage stops here, or two shields would strike each other without end.
        if (source != null && source != target && !isReflect)
            Answer(target, source, value, store);
    }

    /// <summary>
    /// Gets the health really lost, not the strength of the hit. Reflected damage has no skill and
    /// so adds to the total alone.
    /// </summary>
    private void Credit(Fighter source, Fighter target, ServerSkill? skill, int amount)
    {
        source.DamageDone += amount;
        (source.LastVictim, source.LastVictimAt) = (target, Frame);
        if (skill != null)
            source.DamageBy[skill.Row.ID] = source.DamageBy.GetValueOrDefault(skill.Row.ID) + amount;
    }

    /// <summary>Screens don't add up: the strongest takes what it can.</summary>
    private float Screened(Fighter target, float value)
    {
        var screen = target.Buffs.Where(buff => buff.Perk.Type == PerksType.Type.DAMAGE_REDIRECTION_BUFF).MaxBy(buff => buff.Strength);
        if (screen == null)
            return value;
        // A screen of 30 takes 30 of a hit of 50, is removed, and lets 20 through. A weaker second
        // screen doesn't take part until the next hit.
        var taken = MathF.Min(screen.Strength, value);
        screen.Strength -= taken;
        if (screen.Strength <= 0)
            RemoveBuff(screen);
        return value - taken;
    }

    /// <summary>A charge-back shield keeps a share of each hit; tells how much it can hold.</summary>
    private static float? Keep(Fighter target, float value)
    {
        if (target.Fitting.Store is not { Share: > 0 } store)
            return null;
        // What goes beyond the cap is lost: with a share of 0.2, a hit of 100 adds 20 at most.
        target.Stored = MathF.Min(target.Stored + value * store.Share, store.Cap);
        return store.Cap;
    }

    /// <summary>Shields give back: the one a share at once, the other all that it kept once it is full.</summary>
    private void Answer(Fighter target, Fighter source, float value, float? cap)
    {
        if (target.Fitting.Reflection > 0)
            Damage(source, target, null, value * target.Fitting.Reflection, true);
        // A null cap, from a ship without such a shield, makes the comparison false. The store is
        // emptied before it strikes, and the message with an amount of 0 then shows clients that
        // it is empty.
        if (cap > 0 && target.Stored >= cap)
        {
            target.Stored = 0;
            Damage(source, target, null, cap.Value, true);
            Tell(new HealthChange { object_id = target.Ship!.Id, amount = 0, chargeback_stored = 0, chargeback_cap = cap.Value, chargeback_ship_id = target.Ship.Id });
        }
    }

    public void Heal(Fighter target, Fighter source, float value)
    {
        // Heals no more than is missing: 50 points for a ship that lacks 30 give 30, and the
        // healer is credited with 30.
        var amount = Math.Min((int)MathF.Round(value), target.MaxHealth - target.Health);
        if (!target.IsAfloat || amount <= 0)
            return;
        target.Health += amount;
        source.HealingDone += amount;
        Tell(new HealthChange { object_id = target.Ship!.Id, amount = amount, source_player = source.Id });
        if (target.Fraction >= ListsBelow && target.Buffs.Find(buff => buff.Perk.IDText == "LISTING") is { } listing)
            RemoveBuff(listing);
    }

    /// <summary>
    /// The order matters. Handlers of Sinking and the objectives still find the ship in place; then
    /// it loses its buffs and becomes a wreck. Reveal shows it to sides that didn't see it before
    /// they are told of its death.
    /// </summary>
    private void Sink(Fighter fighter, Fighter? by, ServerSkill? skill)
    {
        Sinking?.Invoke(fighter);
        fighter.Health = 0;
        fighter.Deaths++;
        if (by != null && by.Team != fighter.Team)
        {
            by.Kills++;
            by.Score++;
        }
        // While the ship is still there.
        foreach (var objective in m_objectives)
            objective.Sunk(fighter);
        // Goes through a copy, since RemoveBuff takes entries out of the list.
        foreach (var buff in fighter.Buffs.ToArray())
            RemoveBuff(buff);
        if (Rules.Respawns())
        {
            // Must be set before the message is made, which is null without it. If the rules have
            // no respawns it stays null, and Step never brings the captain back.
            fighter.RespawnAt = Frame + RespawnWait;
            Tell(MakeRespawnTime(fighter)!);
        }
        fighter.Ship!.Sink(Frame);
        Reveal(fighter);
        var state = fighter.Ship.State;
        var death = new ShipDeath { ship_id = fighter.Ship.Id, position = ToMessage(state.Position), orientation = state.Orientation };
        if (by != null)
            death.source_player = by.Id;
        if (skill != null)
            death.weapon_type_id = skill.Item.TypeID;
        Tell(death);
        // Score is null if ships don't come back, and then no score is sent.
        if (by != null && !m_objectives.Exists(objective => objective.Decides) && Score(by.Team) is { } score)
            Tell(new ScoreChange { team = by.Team, score = score });
        ShipSunk?.Invoke(fighter, by);
    }

    private uint RespawnWait => Rules.respawn_timerSpecified ? Rules.respawn_timer : 300;

    /// <summary>When a sunk captain returns; null for all others.</summary>
    public PlayerRespawnTime? MakeRespawnTime(Fighter fighter) =>
        fighter.RespawnAt is { } at ? new PlayerRespawnTime { player_id = fighter.Id, frame_id = at, total_frames = RespawnWait } : null;

    /// <summary>A ship is about to sink; nobody has heard of it yet.</summary>
    public event Action<Fighter>? Sinking;

    /// <summary>A ship has sunk, by whom.</summary>
    public event Action<Fighter, Fighter?>? ShipSunk;

    /// <summary>
    /// Renewing sets the end afresh instead of adding to it: 10 seconds renewed after 4 end 14
    /// after the beginning. A null duration gives a buff without end.
    /// </summary>
    public void AddBuff(Fighter target, Fighter? source, ServerSkill? skill, ServerEffect effect)
    {
        var perk = EffectPerksRow.Get(effect.Row.BuffPerk!);
        // To the nearest frame, or a fiftieth more of a short one would be nothing.
        uint? end = effect.Duration is { } seconds ? Frame + (uint)MathF.Round(seconds * Frames.PerSecond) : null;
        // The same from the same hand begins anew.
        if (target.Buffs.Find(buff => buff.Perk == perk && buff.Source == source) is { } old)
        {
            // A screen is replaced instead of prolonged, because hits have used up part of its
            // strength.
            if (perk.Type != PerksType.Type.DAMAGE_REDIRECTION_BUFF && end is { } later)
            {
                old.End = later;
                Tell(new BuffDurationChanged { id = old.Id, end_time = later });
                return;
            }
            RemoveBuff(old);
        }
        var made = new ServerBuff(++m_lastBuffId, effect, perk, target, source, skill, Frame, end);
        target.Buffs.Add(made);
        Tell(made.MakeMessage());
        Refresh(target);
    }

    public void RemoveBuff(ServerBuff buff)
    {
        // A second removal of the same buff ends here without a message. StepBuffs relies on it
        // when a pulse has already removed the buff that it is about to end.
        if (!buff.Target.Buffs.Remove(buff))
            return;
        Tell(new BuffEnded { id = buff.Id, end_time = Frame });
        Refresh(buff.Target);
    }

    public void RemoveBuff(Fighter fighter, string perk)
    {
        foreach (var buff in fighter.Buffs.Where(buff => buff.Perk.IDText == perk).ToArray())
            RemoveBuff(buff);
    }

    private void Refresh(Fighter fighter)
    {
        // Players get the stats only if the change of buffs has altered them.
        if (fighter.RefreshStats())
            Tell(fighter.MakeStats());
    }

    private void StepBuffs()
    {
        foreach (var fighter in m_fighters)
        {
            // Runs backwards so that a removal doesn't shift the entries still to come. A pulse
            // can sink the ship and clear the whole list, hence the second bound.
            for (var i = fighter.Buffs.Count - 1; i >= 0 && i < fighter.Buffs.Count; i--)
            {
                var buff = fighter.Buffs[i];
                // Pulses before the end is checked, so a pulse due in the buff's last frame still
                // takes effect.
                if (buff.Skill is { } skill && fighter.IsAfloat)
                    Pulse(buff, skill);
                if (buff.End <= Frame)
                    RemoveBuff(buff);
            }
        }
    }

    /// <summary>What a skill does again and again while its buff lasts.</summary>
    private void Pulse(ServerBuff buff, ServerSkill skill)
    {
        foreach (var effect in skill.Effects)
        {
            // With a start at frame 100 and 30 frames between pulses, they come at 130, 160 and so
            // on. The start itself is left out, as a shot may have added the buff earlier in this
            // same frame. The lower bound of 1 prevents a division by zero.
            if (effect.Row.Reason != EffectsReason.Reason.PERIODICALLY || (Frame - buff.Start) % Math.Max(1, ServerSkill.Length(effect.Row.TriggerInterval ?? 1)) != 0 || Frame == buff.Start)
                continue;
            // Healing without a source is credited to the ship itself, while damage without one
            // stays without.
            if (effect.Row.ProcAction == EffectsProcAction.Action.HEAL)
                Heal(buff.Target, buff.Source ?? buff.Target, skill.Value * effect.Value);
            else if (effect.Row.ProcAction == EffectsProcAction.Action.DAMAGE)
                Damage(buff.Target, buff.Source, skill, skill.Value * effect.Value);
        }
    }
}
