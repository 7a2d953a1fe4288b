using Zorth.Data;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Match;
using Zorth.Rules.Motion;
using Zorth.Rules.Tables;
using MatchType = Zorth.Data.MatchType;
using Phase = Zorth.Proto.ArenaState.State;
using Vector2 = System.Numerics.Vector2;
using Vector3 = System.Numerics.Vector3;

namespace Zorth.Practice;

/// <summary>
/// Simulates a battle from the countdown to the result. It needs neither a session nor a clock: the caller steps it frame by frame, and can
/// simulate a whole battle in a moment.
/// </summary>
public sealed partial class Match
{
    /// <summary>Most frames that a battle goes on after its time limit, while it is undecided.</summary>
    private const uint MaxOvertime = 30 * Frames.PerSecond;

    /// <summary>Frames between two checks of which ships each side sees.</summary>
    private const uint FramesPerSightCheck = 6;

    private readonly List<Fighter> m_fighters = [];
    private readonly List<Objective> m_objectives = [];
    /// <summary>Starting places of a free for all, in random order.</summary>
    private readonly MapSpawnPoint[] m_startingPlaces = [];
    private uint m_lastShipId;

    public Match(MapFile map, ShipSimulation simulation, ArenaRules rules, MatchTables tables, int seed, uint frame)
    {
        (Map, Simulation, Rules, Tables, Random, Frame) = (map, simulation, rules, tables, new Random(seed), frame);
        Cover = new Cover(map);
        Routes = new NavigationMesh(map.Routes);
        Medals = new Medals(this);
        if (rules.CaptureTheFlag())
            m_objectives.Add(new FlagGame(this));
        if (rules.Capture() && map.Rings.Length > 0)
            m_objectives.Add(new CapturePoints(this));
        if (!IsFreeForAll)
            return;
        m_objectives.Add(new SafeCircle(this));
        Random.Shuffle(m_startingPlaces = [.. map.FreeForAllStarts]);
    }

    public Medals Medals { get; }

    public MapFile Map { get; }

    public ShipSimulation Simulation { get; }

    public ArenaRules Rules { get; }

    public MatchTables Tables { get; }

    public Random Random { get; }

    public Cover Cover { get; }

    public NavigationMesh Routes { get; }

    /// <summary>The frame that is simulated next.</summary>
    public uint Frame { get; private set; }

    /// <summary>The phase of the battle; 0 until it starts.</summary>
    public Phase Phase { get; private set; }

    /// <summary>The frame in which the phase ends.</summary>
    public uint PhaseEnd { get; private set; }

    /// <summary>The frame in which the countdown ended; 0 until then.</summary>
    public uint BattleStart { get; private set; }

    public IReadOnlyList<Fighter> Fighters => m_fighters;

    public IReadOnlyList<Objective> Objectives => m_objectives;

    public IMatchListener? Listener { get; set; }

    /// <summary>The date and time at which the battle began, by which quests and weeks tell whether it counts for them; null for one that is only simulated.</summary>
    public DateTimeOffset? StartedAt { get; init; }

    public bool IsFreeForAll => Rules.match_type == MatchType.Type.FFA;

    public bool IsFighting => Phase is Phase.BATTLE or Phase.OVERTIME;

    /// <summary>The side that has won; 0 while nobody has, and in a draw.</summary>
    public uint Winner { get; private set; }

    /// <summary>Returns a captain's place in a free for all, from 1: the longer afloat, the better.</summary>
    public int PlaceOf(Fighter fighter) => 1 + m_fighters.Count(other => other != fighter && Rank(other).CompareTo(Rank(fighter)) > 0);

    /// <summary>Whether the battle counts as a victory for this captain. Results, rewards and statistics all go by it.</summary>
    public bool IsWonBy(Fighter fighter) => !fighter.HasDeserted && (IsFreeForAll ? PlaceOf(fighter) <= FreeForAll.LastWinningPlace : Winner == fighter.Team);

    /// <summary>Returns true if this captain has won, false if they have lost, and null for a draw, which a free for all can't have.</summary>
    public bool? OutcomeFor(Fighter fighter) => IsWonBy(fighter) ? true : Winner == 0 && !IsFreeForAll && !fighter.HasDeserted ? null : false;

    /// <summary>Returns what captains are ranked by in a free for all. Time counts in whole seconds, as on the results page, which has the same order.</summary>
    private static (bool, uint, int, int) Rank(Fighter fighter) => (fighter.IsAfloat, fighter.FramesAfloat / Frames.PerSecond, fighter.Kills, fighter.DamageDone);

    public bool IsOver => Phase is Phase.BATTLE_END or Phase.POST_BATTLE;

    /// <summary>Number of sides; in a free for all each captain is one.</summary>
    public uint TeamCount => IsFreeForAll ? (uint)m_fighters.Count : 2;

    /// <summary>Sends a message to all players, or to one only, or to all but one.</summary>
    public void Send(object message, Fighter? only = null, Fighter? except = null) => Listener?.OnMessage(message, only, except);

    /// <summary>Adds a captain, and puts their ship on the map.</summary>
    public Fighter Add(Fighter fighter)
    {
        m_fighters.Add(fighter);
        Launch(fighter);
        return fighter;
    }

    public IEnumerable<Fighter> Enemies(Fighter of) => m_fighters.Where(other => other.Team != of.Team);

    /// <summary>Gives a captain a new ship, at the side's start or where its sunk captains come back.</summary>
    private void Launch(Fighter fighter)
    {
        var (place, heading) = fighter.Ship == null ? StartPlace(fighter) : RespawnPlace(fighter);
        var ship = new ServerShip(++m_lastShipId, fighter.Id, fighter.Team, fighter.Fitting.Ship, new Vector3(place.X, 0, place.Y), heading, Frame);
        Equip(fighter, ship);
        fighter.Bot?.Reset();
    }

    private void Equip(Fighter fighter, ServerShip ship)
    {
        fighter.Equip(ship, Tables);
        // No enemy has seen the new ship yet.
        foreach (var team in Teams())
            ForgetSight(team, fighter);
    }

    private (Vector2 Place, float Heading) StartPlace(Fighter fighter)
    {
        if (fighter.SpawnPoint is { } spawnPoint)
            return (spawnPoint.Place, spawnPoint.Heading * MathF.PI / 180);
        var mates = m_fighters.Where(other => other.Team == fighter.Team).ToList();
        if (m_startingPlaces.Length > 0)
        {
            var startingPlace = m_startingPlaces[(int)(fighter.Team - 1) % m_startingPlaces.Length];
            return (startingPlace.Place, startingPlace.Heading * MathF.PI / 180);
        }
        var start = Map.Starts[(int)(fighter.Team - 1) % 2] ?? Map.Starts.First(s => s != null)!.Value;
        return (start.SpawnPoint(mates.IndexOf(fighter)), start.Heading * MathF.PI / 180);
    }

    private (Vector2 Place, float Heading) RespawnPlace(Fighter fighter)
    {
        var areas = Map.RespawnAreas[(int)(fighter.Team - 1) % 2];
        if (areas.Length == 0)
            return StartPlace(fighter);
        // The area farthest from enemies, and there the freest of a few random places.
        float DistanceToNearest(Vector2 at, IEnumerable<Fighter> fighters) => fighters.Where(f => f.IsAfloat && f != fighter)
            .Select(f => (f.Ship!.State.Position.ToPlane() - new PlaneVector(at.X, at.Y)).magnitude).DefaultIfEmpty(99).Min();
        var area = areas.MaxBy(area => DistanceToNearest(area.Place, Enemies(fighter)));
        var best = Enumerable.Range(0, 6).Select(_ =>
        {
            var (sin, cos) = MathF.SinCos(Random.NextSingle() * MathF.Tau);
            return area.Place + new Vector2(sin, cos) * (Random.NextSingle() * area.Radius * 0.8f);
        }).MaxBy(at => DistanceToNearest(at, m_fighters));
        return (best, MathF.Atan2(-best.X, -best.Y));
    }

    /// <summary>Begins the countdown.</summary>
    /// <param name="seconds">How long it lasts.</param>
    public void Start(float seconds)
    {
        foreach (var objective in m_objectives)
            objective.Start();
        Enter(Phase.PRE_BATTLE, ServerSkill.ToFrames(seconds));
    }

    /// <summary>Begins a phase that lasts for so many frames, and informs the players.</summary>
    private void Enter(Phase phase, uint frames)
    {
        var wasFighting = IsFighting;
        (Phase, PhaseEnd) = (phase, Frame + frames);
        Send(MakeState());
        if (IsFighting != wasFighting)
            Send(new CombatState { frame_id = Frame, state = IsFighting });
    }

    /// <summary>Makes the message with the present phase and its end.</summary>
    public ArenaState MakeState() => new() { state = Phase, end_frame_id = PhaseEnd };

    /// <summary>Simulates one frame.</summary>
    public void Step()
    {
        if (Phase != 0 && Frame >= PhaseEnd)
            EndPhase();
        Simulation.Waves?.Cover(ShipSimulation.WaveTime(Frame), MapSimulation.WaveSeconds);
        foreach (var fighter in m_fighters)
        {
            if (fighter.IsAfloat)
                Sail(fighter);
            else if (IsFighting && fighter.RespawnAt <= Frame)
                Respawn(fighter);
        }
        Frame++;
        StepShots();
        StepBuffs();
        if (Frame % FramesPerSightCheck == 0)
            UpdateSight();
        if (!IsFighting)
            return;
        foreach (var objective in m_objectives)
            objective.Step();
        CheckEnd();
    }

    /// <summary>Moves a captain's ship by one frame, and lets its bot act.</summary>
    private void Sail(Fighter fighter)
    {
        // Nobody moves before the start.
        if (Phase is Phase.PRE_BATTLE or 0)
        {
            if (fighter.StepHelm == null)
                fighter.Ship!.Place(fighter.Ship.State.Position, fighter.Ship.State.Orientation, Frame + 1);
            else
                fighter.StepHelm();
            return;
        }
        fighter.Bot?.Step();
        if (fighter.StepHelm != null && fighter.Bot == null)
            fighter.StepHelm();
        else
            fighter.Ship!.Step(Simulation);
        if (IsFighting)
            fighter.FramesAfloat++;
    }

    private void Respawn(Fighter fighter)
    {
        fighter.RespawnAt = null;
        var wreckId = fighter.Ship!.Id;
        TakeNextShip(fighter);
        Launch(fighter);
        Send(new MessageBatch([new RemoveBoat { object_id = wreckId }, fighter.MakeBoat()]));
        Send(fighter.MakeStats());
        foreach (var skill in fighter.Skills)
            Send(skill.MakeData(fighter.Id));
        Send(new SelectedWeapon { player_id = fighter.Id, index = fighter.SelectedIndex });
        CaptainReturned?.Invoke(fighter);
        foreach (var (row, detail) in Tables.MatchEffects.Where(effect => effect.Row.Reason == EffectsReason.Reason.RESPAWN))
        {
            // All ships come back with protection, so that enemies don't wait for them there; other effects only if the rules have them.
            if (row.ProcAction == EffectsProcAction.Action.BUFF_SOURCE && (row.BuffPerk == "FRESH_PLATES" || Rules.effects.Exists(effect => effect.effect_id == row.ID)))
                AddBuff(fighter, null, null, new ServerEffect(row, detail.Value ?? 0, row.Duration, 0));
        }
    }

    /// <summary>Changes to the ship that the player chose for the next launch, if any. Clients remove the buttons of the old ship's skills only while that ship is still there.</summary>
    private void TakeNextShip(Fighter fighter)
    {
        if (fighter.NextFitting is not { } next || next == fighter.Fitting)
            return;
        fighter.Fitting = next;
        Send(new ClearSkills { player_id = fighter.Id });
    }

    /// <summary>Raised when a sunk captain has a new ship.</summary>
    public event Action<Fighter>? CaptainReturned;

    private void EndPhase()
    {
        switch (Phase)
        {
            case Phase.PRE_BATTLE:
                Starting?.Invoke();
                BattleStart = Frame;
                Enter(Phase.BATTLE, Rules.time_limitSpecified ? Rules.time_limit : ServerSkill.ToFrames(StaticData.GetConfigFloat("COMBAT_TIME_LIMIT")));
                break;
            case Phase.BATTLE when Leader() == 0 || m_objectives.Exists(objective => objective.IsContested):
                Enter(Phase.OVERTIME, MaxOvertime);
                break;
            case Phase.BATTLE or Phase.OVERTIME:
                EndNow();
                break;
            case Phase.BATTLE_END:
                Enter(Phase.POST_BATTLE, 60 * Frames.PerSecond);
                break;
            case Phase.POST_BATTLE:
                PhaseEnd = uint.MaxValue;
                break;
        }
    }

    /// <summary>Raised when the countdown is over, just before the battle begins: the last moment to change a ship.</summary>
    public event Action? Starting;

    /// <summary>Replaces a captain's ship by the one chosen, at the same place.</summary>
    public void ChangeShip(Fighter fighter)
    {
        if (fighter.NextFitting is not { } next || next == fighter.Fitting)
            return;
        var oldState = fighter.Ship!.State;
        fighter.Fitting = next;
        Equip(fighter, new ServerShip(++m_lastShipId, fighter.Id, fighter.Team, next.Ship, oldState.Position, oldState.Orientation, Frame));
    }

    /// <summary>Raised when the result is certain, before clients are informed of the end.</summary>
    public event Action? Finished;

    /// <summary>Ends the battle if a side has won.</summary>
    private void CheckEnd()
    {
        var winner = m_objectives.Select(objective => objective.Winner).FirstOrDefault(team => team != 0);
        if (winner == 0 && !Rules.CaptureTheFlag() && Rules.kill_limitSpecified)
            winner = Teams().FirstOrDefault(team => Kills(team) >= Rules.kill_limit);
        if (winner == 0 && !Rules.Respawns())
        {
            var afloat = m_fighters.Where(fighter => fighter.IsAfloat).Select(fighter => fighter.Team).Distinct().Take(2).ToList();
            if (afloat.Count == 0)
            {
                Finish(BreakTie());
                return;
            }
            winner = afloat.Count == 1 ? afloat[0] : 0;
        }
        if (winner == 0 && Phase == Phase.OVERTIME && !m_objectives.Exists(objective => objective.IsContested))
            winner = Leader();
        if (winner != 0)
            Finish(winner);
    }

    /// <summary>Ends the battle at once; the side that is ahead wins.</summary>
    public void EndNow() => Finish(Leader() is var leader and not 0 ? leader : BreakTie());

    private void Finish(uint winner)
    {
        Winner = winner;
        Medals.GiveFinalMedals();
        // Before the phase changes: the client needs the result then, for the right music.
        Finished?.Invoke();
        Enter(Phase.BATTLE_END, ServerSkill.ToFrames(StaticData.GetConfigFloat("COMBAT_END_WAIT")));
    }

    public IEnumerable<uint> Teams() => Enumerable.Range(1, (int)TeamCount).Select(team => (uint)team);

    /// <summary>Returns the number of enemies that a side has sunk.</summary>
    public int Kills(uint team) => m_fighters.Where(fighter => fighter.Team == team).Sum(fighter => fighter.Kills);

    /// <summary>Returns a side's score so far; null if ships don't come back, since then clients count the sunk ships themselves.</summary>
    public uint? Score(uint team) =>
        team != 0 && Rules.Respawns() ? m_objectives.Find(objective => objective.DecidesWinner)?.Score(team) ?? (uint)Kills(team) : null;

    /// <summary>Returns the side that is ahead by what the mode counts; 0 if none is.</summary>
    public uint Leader()
    {
        var objective = m_objectives.Find(objective => objective.DecidesWinner);
        return TeamWithMost(Teams(), team => objective?.Points(team) ?? (Rules.Respawns() ? Kills(team) : CountAfloat(team)));
    }

    private float CountAfloat(uint team) => m_fighters.Count(fighter => fighter.Team == team && fighter.IsAfloat);

    /// <summary>Returns the winner by the rules' tiebreakers; 0 if it is still a draw.</summary>
    private uint BreakTie()
    {
        if (IsFreeForAll)
            return m_fighters.MaxBy(Rank)!.Team;
        foreach (var breaker in Rules.tiebreakers.DefaultIfEmpty(ArenaRules.Tiebreaker.SCORE))
        {
            var best = TeamWithMost(Teams(), breaker switch
            {
                ArenaRules.Tiebreaker.KILLS => team => Kills(team),
                ArenaRules.Tiebreaker.CAPTURE => team => m_fighters.Where(f => f.Team == team).Sum(f => f.CapturePoints),
                _ => team => m_fighters.Where(f => f.Team == team).Sum(f => f.DamageDone + f.HealingDone / 2f),
            });
            if (best != 0)
                return best;
        }
        return 0;
    }

    /// <summary>Returns the side with most points; 0 if several share the most.</summary>
    private static uint TeamWithMost(IEnumerable<uint> teams, Func<uint, float> points)
    {
        var (best, bestPoints) = (0u, float.MinValue);
        foreach (var team in teams)
        {
            var teamPoints = points(team);
            if (teamPoints > bestPoints)
                (best, bestPoints) = (team, teamPoints);
            else if (teamPoints == bestPoints)
                best = 0;
        }
        return best;
    }
}
