/*
 * Plays whole battles between computer captains, as fast as they can be computed, and prints
 * statistics of them. Run loads the tables, spreads the battles over up to four threads and
 * collects each finished match with the time it took; Report then reads lengths, hits, winners and
 * ship types from the matches. What is costly to build, the world and the sea of each map, is kept
 * for each thread and used again by its later battles. Play can also be called alone, with a sea
 * made from the same map.
 */
using System.Collections.Concurrent;
using System.Diagnostics;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Practice;
using Zorth.Rules.Maps;
using Zorth.Rules.Motion;
using Zorth.Rules.Tables;

namespace Zorth.Benchmarks;

/// <summary>
/// Battles of bots by the hundred: how long they last, how often shots hit, which ship types win.
/// dotnet run -c Release --project benchmarks -- battles [MODE] [COUNT] [LEVEL] [BATTLES]
/// </summary>
public static class BotBattles
{
    /// <summary>
    /// Cost is in seconds of real time, not of battle time.
    /// </summary>
    private sealed record Played(Match Match, double Cost);

    /// <summary>One for each thread.</summary>
    internal static World World => s_world.Value!;

    /// <summary>
    /// Made when a thread first asks for it, so battles that run at the same time do not share a
    /// world.
    /// </summary>
    private static readonly ThreadLocal<World> s_world = new(() => new World(new Account(null), 1, new MadeUpTime(), new DataFiles(Content.Root).GetText));

    /// <param name="battles">That the left side's captain has fought: the first ones are helped.</param>
    public static void Run(string mode, int count, int level, int battles)
    {
        var files = new DataFiles(Content.Root);
        StaticData.Load(files.GetText);
        var rules = Rules(mode);
        // At least one map must remain, since the battles choose theirs by the remainder of a
        // division by this count.
        var maps = StaticData.Maps.Where(row => row.Type == MapType.Type.ARENA).Select(row => MapFiles.Load(row.FileName)!).Where(map => map.Modes.Contains(BattleRules.ModeOf(rules))).ToArray();
        var watch = Stopwatch.StartNew();
        var all = new ConcurrentBag<Played>();
        // A sea serves one battle after another on its own thread; two threads on the same map
        // have one each.
        var seas = new ThreadLocal<Dictionary<MapFile, ShipSimulation>>(() => []);
        Parallel.For(0, count, new ParallelOptions { MaxDegreeOfParallelism = 4 }, i =>
        {
            var map = maps[i % maps.Length];
            if (!seas.Value!.TryGetValue(map, out var sea))
                seas.Value[map] = sea = MapSimulation.Create(map);
            // The clock starts when the sea is there, so the first battle on a map is not charged
            // for building it.
            var start = Stopwatch.GetTimestamp();
            var match = Play(map, sea, Rules(mode), files.GetText("effects"), i, level, battles);
            all.Add(new Played(match, Stopwatch.GetElapsedTime(start).TotalSeconds));
        });
        Report(mode, [.. all], watch.Elapsed.TotalSeconds);
    }

    /// <summary>
    /// Any other word, or none that is known, gives the ranked rules.
    /// </summary>
    private static ArenaRules Rules(string mode) => mode switch
    {
        "deathmatch" => BattleRules.Deathmatch,
        "point" => BattleRules.PointControl(),
        "flags" => BattleRules.CaptureTheFlag,
        "alone" => BattleRules.FreeForAll,
        _ => BattleRules.Ranked,
    };

    public static Match Play(MapFile map, ShipSimulation sea, ArenaRules rules, string? effects, int seed, int level, int battles = 99)
    {
        // The number of points depends on the map, so rules with retain_capture are made anew with
        // as many points as it has rings.
        if (rules.retain_capture)
            rules = BattleRules.PointControl(map.Rings.Length);
        // Report divides frames by the same 30 to get seconds; change both together.
        var match = new Match(map, sea, rules, new MatchTables(effects), seed, 30);
        MatchParticipants.Fill(match, World, new() { CaptainLevel = level, ShipLevel = level, Battles = battles });
        // A newcomer stands in for the player: sails about, is slow and misses a lot.
        if (battles < BotSkill.HelpedBattles)
            match.Fighters[0].Bot = new Bot(match, match.Fighters[0], new BotSkill(-0.4f + level * 0.1f));
        // The bots must be in their places before this. The newcomer's skill above rises with the
        // level: -0.3 at level 1, 0.1 at level 5.
        match.Start(1);
        while (!match.IsOver)
            match.Step();
        return match;
    }

    /// <summary>
    /// Needs at least one battle, as the averages and maxima throw on an empty array. The order of
    /// the battles does not matter.
    /// </summary>
    private static void Report(string mode, Played[] all, double seconds)
    {
        // Counted from BattleStart, so what comes before it is left out: 5400 frames are 180 s.
        // The quarters below are read by position and need the sorting; of 8 battles they are
        // those at 2, 4 and 6.
        var lengths = all.Select(p => (p.Match.Frame - p.Match.BattleStart) / 30f).Order().ToArray();
        Console.WriteLine($"{all.Length} battles ({mode}) in {seconds:0.0} s; one takes {all.Average(p => p.Cost):0.00} s, at most {all.Max(p => p.Cost):0.00}");
        Console.WriteLine($"length: mean {lengths.Average():0} s; quarters {lengths[lengths.Length / 4]:0}, {lengths[lengths.Length / 2]:0}, {lengths[lengths.Length * 3 / 4]:0}; within 2 to 4 minutes {lengths.Count(s => s is >= 120 and <= 240) * 100 / lengths.Length} %");
        // Whole numbers round down, so 2 of 3 is 66 %. Max keeps the division valid when no shot
        // was fired. Winner is 0 for a draw and 1 for the left side.
        Console.WriteLine($"hits: {all.Sum(p => p.Match.ShotCounts.Hits) * 100 / Math.Max(1, all.Sum(p => p.Match.ShotCounts.All))} % of shots; draws {all.Count(p => p.Match.Winner == 0) * 100 / all.Length} %; left side wins {all.Count(p => p.Match.Winner == 1) * 100 / all.Length} %");
        Console.WriteLine($"ended with all of a side sunk: {all.Count(p => p.Match.Fighters.GroupBy(f => f.Team).Any(t => t.All(f => !f.IsAfloat))) * 100 / all.Length} %; sunk ships a battle {all.Average(p => p.Match.Fighters.Sum(f => f.Deaths)):0.0}");
        foreach (var map in all.GroupBy(p => p.Match.Map.Name).OrderBy(g => g.Key))
            Console.WriteLine($"  {map.Key,-14} {map.Average(p => (p.Match.Frame - p.Match.BattleStart) / 30f),4:0} s, left wins {map.Count(p => p.Match.Winner == 1) * 100 / map.Count(),3} %");
        // Each ship counts for itself, so a type that sails on both sides of a decided battle gets
        // a win and a loss from it, which draws its share towards 50 %.
        foreach (var type in all.SelectMany(p => p.Match.Fighters.Select(f => (p.Match.Winner, f))).GroupBy(x => x.f.Fitting.Ship.IDText).OrderBy(g => g.Key))
        {
            Console.WriteLine($"  {type.Key,-18} {type.Count(),5} ships, wins {type.Count(x => x.Winner == x.f.Team) * 100f / type.Count(),5:0.0} %, damage {type.Average(x => x.f.DamageDone),5:0}, healing {type.Average(x => x.f.HealingDone),4:0}, sank {type.Average(x => x.f.Kills):0.00}");
        }
    }
}
