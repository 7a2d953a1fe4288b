/*
 * Carries a skill from the moment it is used to the end of the last shot it fired. Activate starts
 * the cooldowns, informs the players and runs the effects that belong to the use itself; a SPAWN
 * effect among them puts shots into m_shots. Match.Step then calls StepShots after advancing
 * Frame, and StepShot moves each shot frame by frame and looks for ships, land and water in its
 * way. What a hit does is decided by the skill's effect rows in ApplyShotEffects. EndShot merely
 * marks a shot as over, and StepShots sweeps it from the list afterwards.
 */
using Zorth.Data;
using Zorth.Proto;
using Zorth.Rules.Shots;
using Zorth.Rules.Tables;
using Vector3 = System.Numerics.Vector3;

namespace Zorth.Practice;

// Skills and shots: when a skill may be used, how its shots fly, and what they do where they hit.
public sealed partial class Match
{
    /// <summary>A height that no wave reaches: shots above it needn't be checked against the water.</summary>
    private const float MaxWaveHeight = 1.5f;

    /// <summary>Distance from the middle of the map at which a shot is removed.</summary>
    private const float MapEdge = 200;

    private readonly List<Shot> m_shots = [];
    /// <summary>
    /// Both are raised before use, so the first shot and the first activation get number 1.
    /// </summary>
    private uint m_lastShotId, m_lastSequence;

    public IReadOnlyList<Shot> Shots => m_shots;

    /// <summary>Number of shots that have damaged an enemy, and of all that were fired. Measures how well bots aim.</summary>
    public (int Hits, int All) ShotCounts { get; private set; }

    /// <summary>Returns the first frame in which a skill may be used, by its own and the global cooldown.</summary>
    public uint ReadyAt(Fighter fighter, ServerSkill skill) =>
        skill == fighter.GlobalExempt ? skill.ReadyAt : Math.Max(skill.ReadyAt, fighter.GlobalReadyAt);

    /// <summary>
    /// A skill is ready in the very frame that ReadyAt returns, not one later. Activate doesn't
    /// repeat this check.
    /// </summary>
    public bool CanFire(Fighter fighter, ServerSkill skill) => IsFighting && fighter.IsAfloat && !fighter.IsStunned && ReadyAt(fighter, skill) <= Frame;

    /// <summary>Raised when a shot has hit an enemy's ship.</summary>
    public event Action<Shot, Fighter>? ShotHit;

    /// <summary>Selects the weapon that a ship shows on its deck, and informs the other players. Does nothing for an ability.</summary>
    public void SelectWeapon(Fighter fighter, ServerSkill weapon)
    {
        // Activate calls this on each use, so the second condition also keeps repeated fire with
        // one weapon from sending a message each time.
        if (!weapon.IsAimed || fighter.SelectedIndex == weapon.Index)
            return;
        fighter.SelectedIndex = weapon.Index;
        Send(new SelectedWeapon { player_id = fighter.Id, index = weapon.Index }, except: fighter);
    }

    /// <summary>Uses a skill. The caller has checked that it may be used.</summary>
    public void Activate(Activation use)
    {
        var (fighter, skill) = (use.Fighter, use.Skill);
        // A cooldown begins no earlier than the last one has ended, so that a client that is a little early each time gains nothing.
        var start = Math.Max(use.Frame, ReadyAt(fighter, skill));
        // For a skill that is ready at frame 100 and a use stamped 98, start is 100; for a use
        // stamped 105 it is 105.
        skill.Use(start);
        fighter.UsesBySkill[skill.Row.ID] = fighter.UsesBySkill.GetValueOrDefault(skill.Row.ID) + 1;
        // The rules give this in frames, the configuration in seconds. A skill with a clip is then
        // exempt from the global cooldown that it has just begun, so its next round waits for its
        // own cooldown alone, while the captain's other skills wait for both.
        var cooldown = Rules.global_cooldownSpecified ? Rules.global_cooldown : ServerSkill.ToFrames(StaticData.GetConfigFloat("GLOBAL_COOLDOWN"));
        (fighter.GlobalReadyAt, fighter.GlobalExempt) = (start + cooldown, skill.ClipSize == null ? null : skill);
        SelectWeapon(fighter, skill);
        // Angles that came with the use are kept; they are drawn here just for a skill with
        // several shots that brought none. Messages and effects below must use this copy, so that
        // all agree on sequence and angles.
        use = use with { Sequence = ++m_lastSequence, Angles = skill.Count > 1 && use.Angles.Count == 0 ? DrawAngles(skill) : use.Angles };
        // Without a listener no messages are built, but the angles have been drawn and the effects
        // still run, so the battle itself goes on in the same way.
        if (Listener != null)
        {
            var message = new ItemActivate
            {
                skill_index = skill.Index,
                timestamp = use.Frame,
                position = ToMessage(use.Position),
                velocity = ToMessage(use.Velocity),
                gravity = use.Gravity,
                player_id = fighter.Id,
                cooldown_end = skill.ReadyAt,
                activation_sequence = use.Sequence,
            };
            message.angles.AddRange(use.Angles);
            // The user's client isn't told of its own activation. It gets the sequence number
            // instead, paired with the number that it sent along.
            Send(message, except: fighter);
            if (use.Userdata is { } number)
                Send(new ItemActivationSequence { user_data = number, activation_sequence = use.Sequence }, only: fighter);
        }
        foreach (var effect in skill.Effects)
        {
            if (effect.Row.Reason == EffectsReason.Reason.ACTIVATE)
                ApplyEffect(effect, use);
        }
    }

    /// <summary>
    /// Draws one angle per shot, in radians, from the match's own random numbers. An extra draw
    /// anywhere shifts all later ones for the same seed.
    /// </summary>
    private float[] DrawAngles(ServerSkill skill)
    {
        var angles = new float[skill.Count];
        for (var i = 0; i < angles.Length; i++)
            angles[i] = Ballistics.SpreadAngle(skill.Row, i, Random) * MathF.PI / 180;
        return angles;
    }

    private void ApplyEffect(ServerEffect effect, Activation use)
    {
        var (fighter, skill) = (use.Fighter, use.Skill);
        switch (effect.Row.ProcAction)
        {
            case EffectsProcAction.Action.SPAWN:
                // Shot i is turned by angle i. Where there is no angle for it, as with a single
                // shot, it keeps the velocity of the use.
                for (var i = 0; i < skill.Count; i++)
                    Spawn(effect, i < use.Angles.Count ? use with { Velocity = Ballistics.Turn(use.Velocity, use.Angles[i]) } : use);
                break;
            case EffectsProcAction.Action.SPEEDBOOST:
                fighter.Ship!.Boost += effect.Value * skill.Value;
                break;
            case EffectsProcAction.Action.HEAL:
                Heal(fighter, fighter, effect.Value * skill.Value);
                break;
            case EffectsProcAction.Action.BUFF_SOURCE:
                AddBuff(fighter, fighter, skill, effect);
                break;
            case EffectsProcAction.Action.BUFF_AREA_TEAM or EffectsProcAction.Action.BUFF_AREA_ENEMY:
                var forOwnTeam = effect.Row.ProcAction == EffectsProcAction.Action.BUFF_AREA_TEAM;
                // The comparison reads as (same team) == forOwnTeam: true picks the own side,
                // including the user at distance 0, and false picks enemies. The array fixes who
                // is affected before the first buff changes anything.
                foreach (var other in m_fighters.Where(other => other.IsAfloat && other.Team == fighter.Team == forOwnTeam && Distance(other, fighter) <= effect.Radius).ToArray())
                    AddBuff(other, fighter, skill, effect);
                break;
            case EffectsProcAction.Action.RESET_COOLDOWNS:
                // Activate has begun the used skill's cooldown before its effects run, so this
                // reset comes after it.
                foreach (var other in fighter.Skills)
                    other.Reset();
                break;
        }
    }

    private static Proto.Vector3 ToMessage(Vector3 v) => new() { x = v.X, y = v.Y, z = v.Z };

    /// <summary>
    /// Measured on the plane of the sea, without height. Both captains must have a ship.
    /// </summary>
    public static float Distance(Fighter a, Fighter b) => (a.Ship!.State.Position.ToPlane() - b.Ship!.State.Position.ToPlane()).magnitude;

    private void Spawn(ServerEffect effect, Activation use)
    {
        var shot = new Shot(++m_lastShotId, effect, use);
        m_shots.Add(shot);
        // Each shot counts, so a salvo of three adds 3. Abilities are left out, or they would
        // distort the measure of aim.
        if (use.Skill.IsAimed)
            ShotCounts = (ShotCounts.Hits, ShotCounts.All + 1);
        if (!shot.IsAnnounced || Listener == null)
            return;
        // Builds a new message on each call, because the owner's copy gets userdata that the
        // message for the others must not carry.
        ProjectileCreate Make() => new()
        {
            id = shot.Id,
            state = new ProjectileState { position = ToMessage(use.Position), velocity = ToMessage(use.Velocity), timestamp = use.Frame },
            activation_sequence = use.Sequence,
            effect_id = effect.Row.ID!.Value,
        };
        Send(Make(), except: use.Fighter);
        var forOwner = Make();
        if (use.Userdata is { } number)
            forOwner.userdata = number;
        Send(forOwner, only: use.Fighter);
    }

    /// <summary>
    /// Steps each shot until it has reached the match's frame: one at frame 97 takes three steps
    /// when Frame is 100. The loop reads the count anew each time, so a shot added by a ShotHit
    /// handler is stepped in the same pass, where foreach would throw.
    /// </summary>
    private void StepShots()
    {
        // A shot that was fired some frames ago catches up here.
        for (var i = 0; i < m_shots.Count; i++)
        {
            var shot = m_shots[i];
            while (shot.Frame < Frame && !shot.IsOver)
                StepShot(shot);
        }
        m_shots.RemoveAll(shot => shot.IsOver);
    }

    private void StepShot(Shot shot)
    {
        // The step covers the way between these two points. Once the frame is raised, ships are
        // looked up at the shot's own frame, so a shot that catches up meets them where they were
        // then.
        var (from, to) = (shot.PositionAt(shot.Frame), shot.PositionAt(shot.Frame + 1));
        shot.Frame++;
        // A shot at rest, such as a mine, touches only ships.
        var moves = from != to;
        var land = moves ? Cover.Hit(from, to) : null;
        // Null means no water hit. A step from height 3 to 2 skips the costly search, one from 3
        // to 1.2 doesn't. The search takes the frame in which the step began, hence the 1 less.
        var water = !shot.Row.RunsOnWater && moves && MathF.Min(from.Y, to.Y) < MaxWaveHeight && Simulation.Waves is { } waves ? ShotHits.FindWaterHit(waves, from, to, shot.Frame - 1) : null;
        // Before and after the fighting, shots still fly and end on land or water, but pass
        // through ships.
        if (IsFighting)
        {
            // Hits are given as shares of the way from 0 to 1, and the smallest is the earliest.
            // The starting value is above all of them.
            var hitShare = float.MaxValue;
            Fighter? hit = null;
            var time = Zorth.Frame.FramesToSecondsWrapped(shot.Frame);
            foreach (var other in m_fighters)
            {
                // A wreck stops shots whose hits clients compute themselves; others, such as torpedoes, pass through it.
                if (other.Team != shot.Owner.Team && (other.IsAfloat || !shot.IsAnnounced)
                    && ShotHits.FindShipHit(shot.Row, from, to, other.Ship!.StateAt(shot.Frame), other.Ship.HitBox, Simulation.Waves, time) is { } share && share < hitShare)
                    (hitShare, hit) = (share, other);
            }
            // A comparison with null is false, so the negated form lets the ship win when there is
            // no land or water in the way; land >= hitShare would fail then. With a ship at 0.4
            // and land at 0.3, the ship is spared and the land is handled below.
            if (hit != null && !(land < hitShare) && !(water < hitShare))
            {
                if (hit.IsAfloat)
                    ShotHit?.Invoke(shot, hit);
                // Whether this ends the shot is up to a REMOVE effect. Without one it flies on,
                // and land and water are still examined in this step.
                ApplyShotEffects(shot, EffectsReason.Reason.COLLISION_ENEMY, hit, Vector3.Lerp(from, to, hitShare), ProjectileDestroy.Reason.HIT_PLAYER);
                if (shot.IsOver)
                    return;
            }
        }
        if (land is { } rock && !(water < rock))
            ApplyShotEffects(shot, EffectsReason.Reason.COLLISION_TERRAIN, null, Vector3.Lerp(from, to, rock), ProjectileDestroy.Reason.HIT_TERRAIN);
        if (!shot.IsOver && water is { } splash)
            ApplyShotEffects(shot, EffectsReason.Reason.COLLISION_WATER, null, Vector3.Lerp(from, to, splash), ProjectileDestroy.Reason.HIT_WATER);
        if (!shot.IsOver && shot.IsExpired)
            ApplyShotEffects(shot, EffectsReason.Reason.LIFETIME, null, to, ProjectileDestroy.Reason.TIMEOUT);
        // Height counts double: the limit is 200 to each side but 100 up or down. This needs no
        // effect row, so a shot can't fly on for ever for want of one.
        if (!shot.IsOver && MathF.Max(MathF.Abs(to.X), MathF.Max(MathF.Abs(to.Z), MathF.Abs(to.Y) * 2)) > MapEdge)
            EndShot(shot, ProjectileDestroy.Reason.OUT_OF_BOUNDS, to, null);
    }

    /// <summary>
    /// Conditions not listed count as met. At exactly the given distance MAX_DISTANCE holds and
    /// MIN_DISTANCE doesn't, so a pair of rows with the same value never applies twice. Distances
    /// are taken at the end of the step, not at the point of the hit.
    /// </summary>
    private bool IsConditionMet(EffectsCondition.Condition condition, string? value, Shot? shot, Fighter? target) => condition switch
    {
        EffectsCondition.Condition.MIN_LIFETIME => shot != null && shot.AgeAt(shot.Frame) >= ParseNumber(value),
        EffectsCondition.Condition.MIN_DISTANCE => shot != null && Vector3.Distance(shot.Origin, shot.PositionAt(shot.Frame)) > ParseNumber(value),
        EffectsCondition.Condition.MAX_DISTANCE => shot != null && Vector3.Distance(shot.Origin, shot.PositionAt(shot.Frame)) <= ParseNumber(value),
        EffectsCondition.Condition.TARGET_BUFFED or EffectsCondition.Condition.TARGET_BUFFED_TAG => target?.HasBuff(value ?? "") == true,
        EffectsCondition.Condition.SOURCE_BUFFED => shot?.Owner.HasBuff(value ?? "") == true,
        EffectsCondition.Condition.PROJECTILE => shot?.Row.ProjectileID == value,
        _ => true,
    };

    /// <summary>
    /// The invariant culture reads "1.5" alike on systems that write a decimal comma. Null gives 0;
    /// text that is no number throws.
    /// </summary>
    private static float ParseNumber(string? value) => float.Parse(value ?? "0", System.Globalization.CultureInfo.InvariantCulture);

    /// <summary>Applies the skill's effects for something that has happened to one of its shots.</summary>
    private void ApplyShotEffects(Shot shot, EffectsReason.Reason reason, Fighter? hit, Vector3 at, ProjectileDestroy.Reason end)
    {
        // Removal is only noted during the loop, so that a REMOVE row doesn't cut off the rows
        // after it.
        var (removed, hasDoneDamage) = (false, false);
        foreach (var effect in shot.Skill.Effects)
        {
            var row = effect.Row;
            if (row.Reason != reason || !IsConditionMet(row.Condition1, row.ConditionValue1, shot, hit) || !IsConditionMet(row.Condition2, row.ConditionValue2, shot, hit))
                continue;
            switch (row.ProcAction)
            {
                case EffectsProcAction.Action.REMOVE:
                    removed = true;
                    break;
                // A wreck takes no damage, yet a REMOVE row still stops the shot there. The check
                // is made for each row, since an earlier one may have sunk the ship.
                case EffectsProcAction.Action.DAMAGE or EffectsProcAction.Action.PIERCING_DAMAGE when hit is { IsAfloat: true }:
                    hasDoneDamage = true;
                    Damage(hit, shot.Owner, shot.Skill, shot.Skill.Value * effect.Value * shot.Skill.DamageShareAt(Vector3.Distance(shot.Origin, at)));
                    break;
                case EffectsProcAction.Action.BUFF_TARGET when hit is { IsAfloat: true }:
                    AddBuff(hit, shot.Owner, shot.Skill, effect);
                    break;
                case EffectsProcAction.Action.AREA_OF_EFFECT:
                    // The operator |= calls Explode even if damage was done already; with || the
                    // explosion would be skipped.
                    hasDoneDamage |= Explode(shot, effect, at, hit);
                    break;
            }
        }
        shot.HasDoneDamage |= hasDoneDamage;
        // One event adds one hit, however many rows or ships took part in it.
        if (hasDoneDamage && shot.Skill.IsAimed)
            ShotCounts = (ShotCounts.Hits + 1, ShotCounts.All);
        if (removed)
            EndShot(shot, end, at, hit);
    }

    /// <summary>Applies the effects of an explosion to the enemies around a place, and returns whether there were any.</summary>
    /// <param name="hit">The ship that the shot has hit, if any: it gets the full damage.</param>
    private bool Explode(Shot shot, ServerEffect area, Vector3 at, Fighter? hit)
    {
        var hasHit = false;
        foreach (var other in m_fighters.Where(other => other.Team != shot.Owner.Team && other.IsAfloat).ToArray())
        {
            // Measured from the hull, so a long ship is caught by its bow as well as by its
            // middle. A distance equal to the radius still counts.
            var distance = ShotHits.DistanceFromHull(at, other.Ship!.StateAt(shot.Frame), other.Ship.HitBox);
            if (distance > area.Radius)
                continue;
            foreach (var effect in shot.Skill.Effects)
            {
                if (effect.Row.Reason != EffectsReason.Reason.AREA_OF_EFFECT_ENEMY)
                    continue;
                hasHit = true;
                // There are two steps and no gradual loss: 100 points stay 100 for the ship that
                // was hit or a hull within 1, and become 60 for others in the radius.
                if (effect.Row.ProcAction == EffectsProcAction.Action.DAMAGE)
                    Damage(other, shot.Owner, shot.Skill, shot.Skill.Value * effect.Value * (other == hit || distance <= 1 ? 1 : 0.6f));
                else if (effect.Row.ProcAction == EffectsProcAction.Action.BUFF_TARGET && other.IsAfloat)
                    AddBuff(other, shot.Owner, shot.Skill, effect);
            }
        }
        return hasHit;
    }

    private void EndShot(Shot shot, ProjectileDestroy.Reason reason, Vector3 at, Fighter? hit)
    {
        // Set before the early return, as shots that aren't announced must end too.
        shot.IsOver = true;
        if (!shot.IsAnnounced || Listener == null)
            return;
        var message = new ProjectileDestroy { id = shot.Id, reason = reason, position = ToMessage(at), timestamp = shot.Frame };
        if (hit != null)
            message.ship_id = hit.Ship!.Id;
        Send(message);
    }
}
