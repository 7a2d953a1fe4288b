using Zorth.Client.Items;
using Zorth.Data;
using Zorth.Proto;
using Zorth.Rules.Items;
using Zorth.Rules.Maps;
using Zorth.Rules.Motion;
using Zorth.Rules.Shots;
using Zorth.Rules.Tables;
using Vector2 = System.Numerics.Vector2;
using Vector3 = System.Numerics.Vector3;

namespace Zorth.Practice.Tests;

/// <summary>One thing aboard a ship at rest on flat water, beside an enemy and a mate: measures in battle what its dialog tells of it.</summary>
public sealed class ProvingGround : IMatchListener
{
    /// <summary>Nobody sinks here, and shares of it can be told to the last digit.</summary>
    private const int Hull = 10_000_000;

    private const float Frame = 1 / 30f;
    private const float Muzzle = 0.45f;

    private readonly Match m_match;
    private readonly Fighter m_me, m_enemy, m_other, m_mate;
    private readonly ShipRow m_ship = BaseItemRow.GetRow<ShipRow>("SHIP_SPEEDER")!;
    private readonly List<HealthChange> m_changes = [];
    private readonly Vector3 m_berth;
    private InventoryItem m_item = null!;
    private int m_steps;

    public ProvingGround(DataFiles files)
    {
        var map = MapFiles.Load("two-mouths")!;
        var rules = BattleRules.Ranked;
        (rules.capture, rules.time_limit) = (false, uint.MaxValue / 2);
        var flat = MapSimulation.Create(map, Vector2.One, Vector2.Zero, 0, 0);
        m_match = new Match(map, new ShipSimulation(flat.Waves, null, PlaneVector.zero), rules, new MatchTables(files.GetText("effects")), 1, 30) { Listener = this };
        Fighter Add(uint id, uint team) => m_match.Add(new Fighter(id, team, "", 1, new Fitting(m_ship, 1, [])) { FixedMaxHealth = Hull });
        (m_me, m_mate, m_enemy, m_other) = (Add(1, 1), Add(2, 1), Add(3, 2), Add(4, 2));
        m_match.Start(0);
        m_match.Step();
        // Room for the longest shot, past all islands.
        m_berth = Enumerable.Range(-36, 72).Select(z => new Vector3(-38, 0, z)).First(at => Enumerable.Range(-2, 5).All(aside =>
            m_match.Cover.Hit(at + new Vector3(0, 0.1f, aside), at + new Vector3(40, 0.1f, aside)) == null));
    }

    void IMatchListener.OnMessage(object message, Fighter? only, Fighter? except)
    {
        if (message is HealthChange change)
            m_changes.Add(change);
    }

    private ServerSkill Skill => m_me.Skills[0];

    /// <summary>What the battle does, and by how much it may differ since health and frames are whole; null if nothing here measures it.</summary>
    public (float Value, float Slack)? Measure(InventoryItem item, Stat.StatType type)
    {
        m_item = item;
        m_steps = 0;
        try
        {
            return Read(item, type);
        }
        catch (Exception e)
        {
            throw new InvalidOperationException($"{type} of {item.ItemData.IDText} can't be measured, so look at its lines in skills.csv and effects.csv: {e.Message}", e);
        }
    }

    /// <summary>A wrong line can make a shot that never ends.</summary>
    private void Step()
    {
        if (++m_steps > 100_000)
            throw new TimeoutException("it never comes to an end");
        m_match.Step();
    }

    private (float Value, float Slack)? Read(InventoryItem item, Stat.StatType type) =>
        type switch
        {
            Stat.StatType.PRIMARY => item.ItemData.ValueName switch
            {
                "VALUE_DAMAGE" => (Hit(), 0.51f),
                "VALUE_HEAL" => Mended(),
                "VALUE_SCREEN" => (Hull / 10 - Taken(Hull / 10, Use), 0.6f),
                "VALUE_SECONDS" => (Lasts(), 1.1f * Frame),
                "VALUE_DEFENCE" => (100 - Taken(Hull / 10) * 1000f / Hull, 0.001f),
                "VALUE_HULL" => (Gain(fitting => fitting.HitPoints), 0.05f),
                "VALUE_SPEED" => (Gain(_ => m_me.Ship!.Stats.Speed), 0.001f),
                "VALUE_TURNING" => (Gain(_ => m_me.Ship!.Stats.Agility), 0.001f),
                "VALUE_TURRET" => (Gain(_ => m_me.Ship!.Stats.TurretAngularVelocity), 0.001f),
                "VALUE_REFLECT" => (ThrownBack() * 100, 0.001f),
                "VALUE_CHARGE" => (Released(), 0.51f),
                _ => null,
            },
            Stat.StatType.COOLDOWN => (Reload().Seconds, 1.1f * Frame),
            Stat.StatType.MAX_RANGE => Reach(),
            Stat.StatType.PROJECTILE_SPEED => (Speed(), 0.01f),
            Stat.StatType.PROJECTILE_COUNT => (Shots(), 0),
            Stat.StatType.CLIP_SIZE => (Reload().Shots, 0),
            Stat.StatType.AIMING_SPREAD => (Spread(), 0.3f),
            Stat.StatType.DURATION => (Lasts(), 1.1f * Frame),
            Stat.StatType.BLAST_RADIUS => (Radius(), 0.11f),
            Stat.StatType.REFLECTION => (ThrownBack(), 0.00001f),
            Stat.StatType.CHARGEBACK_STORE => (Kept(), 0.00001f),
            Stat.StatType.CHARGEBACK_CAP => (Released(), 0.51f),
            Stat.StatType.DPS => (Hit() / Reload().Cycle, 0.51f + Hit() * Frame),
            _ => null,
        };

    /// <summary>All is as at the beginning, with the item aboard.</summary>
    private void Begin()
    {
        while (m_match.Shots.Count > 0)
            Step();
        foreach (var (fighter, x, z) in new[] { (m_me, 0, 0), (m_mate, -9, 20), (m_enemy, 30, 12), (m_other, 30, 16) })
        {
            fighter.NextFitting = new Fitting(m_ship, 1, fighter == m_me ? [m_item] : []);
            m_match.ChangeShip(fighter);
            Put(fighter, x, z);
        }
        Step();
        m_changes.Clear();
    }

    private void Put(Fighter fighter, float x, float z = 0) => fighter.Ship!.Place(m_berth + new Vector3(x, 0, z), 0, fighter.Ship.Frame);

    /// <summary>Towards a place ahead, the farthest one if there is none.</summary>
    private void Use(float distance = 100, float[]? angles = null)
    {
        var muzzle = m_me.Ship!.State.Position + new Vector3(0, Muzzle, 0);
        var target = muzzle + new Vector3(distance, Skill.Row.Aiming == SkillAiming.Type.LINE ? 0 : -0.3f, 0);
        m_match.Activate(Activation.Aim(m_me, Skill, m_match.Frame, muzzle, target) with { Angles = angles ?? new float[Skill.Count > 1 ? Skill.Count : 0] });
    }

    private void Use() => Use(100);

    /// <param name="withLuck">One hit in twenty is half as strong again.</param>
    private float Amount(Fighter of, bool withLuck = false) =>
        m_changes.Where(change => change.object_id == of.Ship!.Id).Select(change => -change.amount / (change.crit && !withLuck ? 1.5f : 1)).FirstOrDefault();

    /// <summary>The first hit of a shot on a ship at a good distance; whatever lies in wait is sailed onto.</summary>
    private float Hit()
    {
        Begin();
        var isAimed = Skill.IsAimed;
        Put(m_enemy, isAimed ? Skill.MaxRange * 0.7f : 6);
        Use(Skill.MaxRange * 0.7f);
        for (var i = 0; i < 300 && m_changes.Count == 0; i++)
        {
            if (!isAimed && i > 60)
                Put(m_enemy, 6 - (i - 60) * 0.1f);
            Step();
        }
        return Amount(m_enemy);
    }

    private (float, float) Mended()
    {
        Begin();
        m_match.Damage(m_me, null, null, Hull / 10);
        m_changes.Clear();
        Use();
        for (var i = 0; i < 300; i++)
            Step();
        return (m_changes.Sum(change => change.amount), 0.51f * m_changes.Count);
    }

    /// <summary>What a hit takes from the ship after something was done.</summary>
    private float Taken(float value, Action? before = null)
    {
        Begin();
        before?.Invoke();
        m_match.Damage(m_me, null, null, value);
        return Amount(m_me);
    }

    private float ThrownBack()
    {
        Begin();
        m_match.Damage(m_me, m_enemy, null, Hull / 10);
        return Amount(m_enemy) / Amount(m_me, withLuck: true);
    }

    private float Kept()
    {
        Begin();
        m_match.Damage(m_me, m_enemy, null, 100);
        return m_me.StoredDamage / Amount(m_me, withLuck: true);
    }

    /// <summary>What comes back when the shield can hold no more.</summary>
    private float Released()
    {
        Begin();
        while (Amount(m_enemy) == 0)
            m_match.Damage(m_me, m_enemy, null, 100);
        return Amount(m_enemy);
    }

    /// <summary>Per cent by which the ship is better than without.</summary>
    private float Gain(Func<Fitting, float> figure)
    {
        Begin();
        var with = figure(m_me.Fitting);
        m_me.NextFitting = new Fitting(m_ship, 1, []);
        m_match.ChangeShip(m_me);
        return (with / figure(m_me.Fitting) - 1) * 100;
    }

    /// <summary>From its use until nothing of it is left on any ship, or on the water.</summary>
    private float Lasts()
    {
        Begin();
        var isAfloat = Skill.Effects.Any(effect => effect.Row.EffectID == Skill.Row.DurationEffect && effect.Row.ProcAction == EffectsProcAction.Action.SPAWN);
        bool IsThere() => isAfloat ? m_match.Shots.Count > 0 : m_me.Buffs.Count + m_enemy.Buffs.Count > 0;
        Put(m_enemy, 5);
        Use(5);
        if (isAfloat)
            Put(m_enemy, 30, 12);
        for (var i = 0; i < 60 && !IsThere(); i++)
            Step();
        var begin = m_match.Frame;
        while (IsThere())
            Step();
        return (m_match.Frame - begin) * Frame;
    }

    /// <summary>Shots until it reloads, how long that takes, and how long a whole round does.</summary>
    private (int Shots, float Seconds, float Cycle) Reload()
    {
        Begin();
        var (shots, begin) = (0, m_match.Frame);
        do
        {
            while (!m_match.CanFire(m_me, Skill))
                Step();
            Use();
            shots++;
        }
        while (Skill.ClipLeft != (Skill.ClipSize ?? 0));
        var last = m_match.Frame;
        while (!m_match.CanFire(m_me, Skill))
            Step();
        return (shots, (m_match.Frame - last) * Frame, (m_match.Frame - begin) * Frame);
    }

    private Shot Fire()
    {
        Begin();
        Use();
        return m_match.Shots[^1];
    }

    private int Shots()
    {
        Fire();
        return m_match.Shots.Count;
    }

    private float Speed()
    {
        var shot = Fire();
        return Flat(shot.PositionAt(shot.Start + 1) - shot.Origin) / Frame;
    }

    private static float Flat(Vector3 way) => new Vector2(way.X, way.Z).Length();

    /// <summary>From the muzzle to where it is down at the same height, or to where it ends.</summary>
    private (float, float) Reach()
    {
        var shot = Fire();
        if (Skill.Row.Aiming == SkillAiming.Type.LINE)
        {
            while (!shot.IsOver)
                Step();
            return (Flat(shot.PositionAt(shot.Frame) - shot.Origin), Skill.Speed * 1.1f * Frame);
        }
        var frame = shot.Start + 1;
        while (shot.PositionAt(frame).Y > shot.Origin.Y)
            frame++;
        var (before, after) = (shot.PositionAt(frame - 1), shot.PositionAt(frame));
        return (Flat(Vector3.Lerp(before, after, (before.Y - shot.Origin.Y) / (before.Y - after.Y)) - shot.Origin), 0.05f);
    }

    private float Spread()
    {
        Begin();
        for (var i = 0; i < 100; i++)
            Use(100, []);
        var angles = m_match.Shots.Select(shot => MathF.Atan2(shot.Velocity.X, shot.Velocity.Z)).ToList();
        return (angles.Max() - angles.Min()) * 180 / MathF.PI;
    }

    /// <summary>The farthest that a ship may be, by tenths, and is still reached: a mate by help, the hull of an enemy by a blast.</summary>
    private float Radius()
    {
        for (var distance = 0.5f; ; distance += 0.1f)
        {
            Begin();
            if (Skill.Row.Group.Contains("WEAPON"))
            {
                var middle = Skill.IsAimed ? 15 : 0;
                Put(m_other, middle + distance + m_other.Ship!.HitBox.Extents.X);
                Use(middle);
                for (var i = 0; i < 60; i++)
                    Step();
                // Who sails onto a mine.
                if (!Skill.IsAimed)
                    Put(m_enemy, -0.5f);
                while (m_match.Shots.Count > 0)
                    Step();
                if (Amount(m_other) == 0)
                    return distance;
            }
            else
            {
                Put(m_mate, distance);
                Use();
                if (m_mate.Buffs.Count == 0)
                    return distance;
            }
        }
    }
}
