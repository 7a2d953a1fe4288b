/*
 * Plays battles between computer captains and prints how many of a hundred aimed shots did damage,
 * gun by gun. Run loads the tables, keeps the arena maps that allow the ranked mode and gives each
 * battle number to Play on up to four threads. Play puts one captain who aims without lead into
 * the first place, steps the match to its end and returns a record for each aimed shot. Run
 * gathers these in a bag that the threads share, and Share turns each selection into a percentage.
 */
using System.Collections.Concurrent;
using System.Numerics;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Practice;
using Zorth.Rules.Maps;
using Zorth.Rules.Motion;
using Zorth.Rules.Tables;

namespace Zorth.Benchmarks;

/// <summary>
/// How often shots hit, by gun and distance: those of captains who only tap the trigger, which points at where the target is, beside the
/// computer's captains in the same battles.
/// dotnet run -c Release --project benchmarks -- aim [COUNT] [LEVEL]
/// </summary>
public static class AimReport
{
    /// <summary>
    /// Range is a share of the gun's greatest range, so 0.5 is half range; IsTap marks the shots of
    /// the captain who aims without lead.
    /// </summary>
    private readonly record struct Fired(string Gun, bool IsTap, float Range, bool Hit);

    public static void Run(int count, int level)
    {
        var files = new DataFiles(Content.Root);
        StaticData.Load(files.GetText);
        var rules = BattleRules.Ranked;
        var maps = StaticData.Maps.Where(row => row.Type == MapType.Type.ARENA).Select(row => MapFiles.Load(row.FileName)!).Where(map => map.Modes.Contains(BattleRules.ModeOf(rules))).ToArray();
        var shots = new ConcurrentBag<Fired>();
        Parallel.For(0, count, new ParallelOptions { MaxDegreeOfParallelism = 4 }, i =>
        {
            // The battle number picks the map in turn and is also the seed, so neither depends on
            // which thread takes the battle.
            foreach (var shot in Play(maps[i % maps.Length], files.GetText("effects"), i, level))
                shots.Add(shot);
        });
        Console.WriteLine($"{count} battles at level {level}: of a hundred shots hit            half range   all");
        foreach (var gun in shots.GroupBy(shot => shot.Gun).OrderByDescending(group => group.Count()))
            Console.WriteLine($"  {gun.Key,-14} taps {Share(gun.Where(s => s.IsTap && s.Range is > 0.4f and < 0.6f)),18} {Share(gun.Where(s => s.IsTap)),18}   captains {Share(gun.Where(s => !s.IsTap)),18}");
        Console.WriteLine($"  {"all",-14} taps {Share(shots.Where(s => s.IsTap && s.Range is > 0.4f and < 0.6f)),18} {Share(shots.Where(s => s.IsTap)),18}   captains {Share(shots.Where(s => !s.IsTap)),18}");
    }

    private static string Share(IEnumerable<Fired> shots)
    {
        var (all, hits) = (shots.Count(), shots.Count(shot => shot.Hit));
        // 37 hits of 120 give "31 % of 120"; without any shot there is nothing to divide by, and a
        // dash stands instead.
        return all == 0 ? "-" : $"{hits * 100f / all:0} % of {all}";
    }

    private static IEnumerable<Fired> Play(MapFile map, string? effects, int seed, int level)
    {
        var match = new Match(map, MapSimulation.Create(map), BattleRules.Ranked, new MatchTables(effects), seed, 30);
        MatchParticipants.Fill(match, BotBattles.World, new() { CaptainLevel = level, ShipLevel = level });
        var tapper = match.Fighters[0];
        tapper.Bot = new Bot(match, tapper, BotSkill.ForCaptain(level) with { AimsWithoutLead = true });
        var fired = new Dictionary<uint, Shot>();
        // A shot that hits within the step that fired it may no longer be in match.Shots when the
        // loop below looks. Both places add by id, so a shot is counted once.
        match.ShotHit += (shot, _) => fired.TryAdd(shot.Id, shot);
        match.Start(1);
        while (!match.IsOver)
        {
            match.Step();
            foreach (var shot in match.Shots)
                fired.TryAdd(shot.Id, shot);
        }
        // This runs only when the caller enumerates it, after the battle, when HasDoneDamage has
        // its last value.
        return fired.Values.Where(shot => shot.Skill.IsAimed).Select(shot => new Fired(shot.Skill.Row.ID, shot.Owner == tapper, Distance(match, shot) / shot.Skill.MaxRange, shot.HasDoneDamage));
    }

    /// <summary>To the enemy that it was most likely meant for: the one nearest to its line when it was fired.</summary>
    private static float Distance(Match match, Shot shot)
    {
        var way = Vector3.Normalize(shot.Velocity with { Y = 0 });
        // Enemies behind the shooter drop out. As the direction has length 1, the cross product is
        // the distance from the line and the dot product the distance along it: flat offsets (3,
        // 40) and (5, 20) from a shot along the second axis give 3 and 5, so the first is chosen
        // and 40 returned. With no enemy ahead the result is 0.
        return match.Enemies(shot.Owner).Select(enemy => enemy.Ship!.StateAt(shot.Start).Position - shot.Origin)
            .Where(to => Vector3.Dot(to, way) > 0)
            .OrderBy(to => Vector3.Cross(to with { Y = 0 }, way).Length()).Select(to => Vector3.Dot(to, way)).FirstOrDefault();
    }
}
