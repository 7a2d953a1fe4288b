using Zorth.Data;
using Zorth.Rules.Maps;
using Zorth.Rules.Motion;
using Zorth.Rules.Tables;

namespace Zorth.Practice;

/// <summary>Battles among others that a player watches.</summary>
public static class SpectatedBattle
{
    /// <summary>Longer than any battle, and soon fought.</summary>
    private const uint MostElapsed = 300;

    /// <summary>A ranked battle around one captain: the one asked for, or the best or the last of the infamy asked for.</summary>
    public static ReplayMap Of(Session session, ObserveSearchParameters? wish)
    {
        var world = session.Server.World;
        var star = wish is { user_idSpecified: true } ? world.Find(wish.user_id) : null;
        var (least, most) = (wish is { min_infamySpecified: true } ? wish.min_infamy : 0, wish is { max_infamySpecified: true } ? wish.max_infamy : float.MaxValue);
        var fitting = world.Ranking().Where(captain => captain.Infamy >= least && captain.Infamy <= most).ToList();
        star ??= (wish is { preferenceSpecified: true, preference: ObserveSearchParameters.Preference.LOW_INFAMY } ? fitting.LastOrDefault() : fitting.FirstOrDefault()) ?? world.Captains[0];
        for (var elapsed = wish is { time_elapsedSpecified: true } ? Math.Min(wish.time_elapsed, MostElapsed) : 0; ; elapsed /= 2)
        {
            var (match, mapId) = Around(session, star);
            Begin(match);
            for (var frame = 0; frame < elapsed * Frames.PerSecond && !match.IsOver; frame++)
                match.Step();
            // What is over already has told its result to nobody, and would never end.
            if (!match.IsOver)
                return Join(session, match, mapId);
        }
    }

    /// <summary>A ranked battle, not begun yet, whose first captain is this one.</summary>
    public static (Match Match, uint MapId) Around(Session session, WorldCaptain star)
    {
        var rules = BattleRules.Ranked;
        var maps = session.Get<Events>().MapsFor(rules);
        var row = maps[session.Random.Next(maps.Count)];
        var match = NewMatch(session, row, rules);
        var ship = star.Ships[0];
        MatchParticipants.Fill(match, session.Server.World, team => MatchParticipants.MakeFighter(star, ship, team, ship.Level), star.Level, ship.Level, int.MaxValue, infamy: star.Infamy);
        match.Fighters[0].Bot = new Bot(match, match.Fighters[0], BotSkill.ForCaptain(star.Level), star.Personality);
        return (match, row.ID);
    }

    public static Match NewMatch(Session session, MapRow row, ArenaRules rules)
    {
        var file = MapFiles.Load(row.FileName) ?? throw new InvalidOperationException($"There is no map file \"{row.FileName}\"");
        return new Match(file, MapSimulation.Create(file), rules, new MatchTables(session.Server.GetTableText("effects")), session.Random.Next(), 30);
    }

    private static void Begin(Match match)
    {
        match.Finished += () => match.Tell(BattlePay.Tell(match));
        match.Start(StaticData.GetConfigFloat("COMBAT_PRE_BATTLE_WAIT"));
    }

    /// <summary>Lets the player see a match from this moment on.</summary>
    public static ReplayMap Join(Session session, Match match, uint mapId) => ReplayMap.Of(session.Server, Shoot(match, mapId), match);

    /// <summary>Begins a match and replays all of it.</summary>
    public static ReplayRecording BeginFilm(Match match, uint mapId)
    {
        Begin(match);
        return Shoot(match, mapId);
    }

    private static ReplayRecording Shoot(Match match, uint mapId)
    {
        var replay = BeginNow(match, mapId);
        match.Listener = replay;
        return replay;
    }

    /// <summary>A replay from this moment on; whoever listens to the match tells it the rest.</summary>
    public static ReplayRecording BeginNow(Match match, uint mapId)
    {
        var replay = new ReplayRecording(match.MakeLoadMap(mapId, 0), match);
        replay.Introduce(match.Fighters);
        replay.Tell(match.MakeItems(), null, null);
        replay.Tell(match.MakeState(), null, null);
        replay.DescribeNow();
        return replay;
    }
}
