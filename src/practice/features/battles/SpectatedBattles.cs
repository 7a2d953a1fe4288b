using Zorth.Data;
using Zorth.Rules.Maps;
using Zorth.Rules.Motion;
using Zorth.Rules.Tables;

namespace Zorth.Practice;

/// <summary>Makes battles between bots for a player to watch.</summary>
public static class SpectatedBattles
{
    /// <summary>Most seconds that a battle is fought before it is shown: longer than any lasts, and soon simulated.</summary>
    private const uint MostElapsed = 300;

    /// <summary>Starts a ranked battle around one captain: the one asked for, or the best or the last of the infamy asked for.</summary>
    public static ReplayMap Start(Session session, ObserveSearchParameters? wish)
    {
        var world = session.Server.World;
        var firstCaptain = wish is { user_idSpecified: true } ? world.Find(wish.user_id) : null;
        var (least, most) = (wish is { min_infamySpecified: true } ? wish.min_infamy : 0, wish is { max_infamySpecified: true } ? wish.max_infamy : float.MaxValue);
        var fitting = world.Ranking().Where(captain => captain.Infamy >= least && captain.Infamy <= most).ToList();
        firstCaptain ??= (wish is { preferenceSpecified: true, preference: ObserveSearchParameters.Preference.LOW_INFAMY } ? fitting.LastOrDefault() : fitting.FirstOrDefault()) ?? world.Captains[0];
        for (var elapsed = wish is { time_elapsedSpecified: true } ? Math.Min(wish.time_elapsed, MostElapsed) : 0; ; elapsed /= 2)
        {
            var (match, mapId) = MakeRankedMatch(session, firstCaptain);
            StartMatch(match);
            for (var frame = 0; frame < elapsed * Frames.PerSecond && !match.IsOver; frame++)
                match.Step();
            // What is over already has told its result to nobody, and would never end.
            if (!match.IsOver)
                return Watch(session, match, mapId);
        }
    }

    /// <summary>Makes a ranked match, not started yet, whose first fighter is this captain.</summary>
    public static (Match Match, uint MapId) MakeRankedMatch(Session session, WorldCaptain firstCaptain)
    {
        var rules = BattleRules.Ranked;
        var maps = session.Get<Events>().MapsFor(rules);
        var row = maps[session.Random.Next(maps.Count)];
        var match = MakeMatch(session, row, rules);
        var ship = firstCaptain.Ships[0];
        MatchParticipants.Fill(match, session.Server.World, team => MatchParticipants.MakeFighter(firstCaptain, ship, team, ship.Level),
            firstCaptain.Level, ship.Level, int.MaxValue, infamy: firstCaptain.Infamy);
        match.Fighters[0].Bot = new Bot(match, match.Fighters[0], BotSkill.ForCaptain(firstCaptain.Level), firstCaptain.Personality);
        return (match, row.ID);
    }

    public static Match MakeMatch(Session session, MapRow row, ArenaRules rules)
    {
        var file = MapFiles.Load(row.FileName) ?? throw new InvalidOperationException($"There is no map file \"{row.FileName}\"");
        return new Match(file, MapSimulation.Create(file), rules, new MatchTables(session.Server.GetTableText("effects")), session.Random.Next(), 30);
    }

    private static void StartMatch(Match match)
    {
        match.Finished += () => match.Send(BattlePay.MakeResult(match));
        match.Start(StaticData.GetConfigFloat("COMBAT_PRE_BATTLE_WAIT"));
    }

    /// <summary>Makes a map on which the player watches a match from this moment on.</summary>
    public static ReplayMap Watch(Session session, Match match, uint mapId) => ReplayMap.Create(session.Server, Record(match, mapId), match);

    /// <summary>Starts a match and records all of it.</summary>
    public static ReplayRecording StartRecorded(Match match, uint mapId)
    {
        StartMatch(match);
        return Record(match, mapId);
    }

    private static ReplayRecording Record(Match match, uint mapId)
    {
        var replay = RecordFromNow(match, mapId);
        match.Listener = replay;
        return replay;
    }

    /// <summary>Makes a recording that begins with the match as it stands. The caller passes all later messages on to it.</summary>
    public static ReplayRecording RecordFromNow(Match match, uint mapId)
    {
        var replay = new ReplayRecording(match.MakeLoadMap(mapId, 0), match);
        replay.AddShips(match.Fighters);
        replay.OnMessage(match.MakeItems(), null, null);
        replay.OnMessage(match.MakeState(), null, null);
        replay.AddCurrentState();
        return replay;
    }
}
