using Zorth.Data;
using Zorth.Rules.Maps;
using Zorth.Rules.Motion;
using Zorth.Rules.Tables;

namespace Zorth.Practice;

/// <summary>Makes battles between bots for a player to watch.</summary>
public static class SpectatedBattles
{
    /// <summary>Most seconds of a battle that are simulated before the player sees it: no battle lasts longer.</summary>
    private const uint MaxElapsed = 300;

    /// <summary>Makes a ranked battle for the player to watch, with the captain that the search names or one of the infamy that it asks for.</summary>
    public static ReplayMap Start(Session session, ObserveSearchParameters? search)
    {
        var world = session.Server.World;
        var firstCaptain = search is { user_idSpecified: true } ? world.Find(search.user_id) : null;
        var (minInfamy, maxInfamy) = (search is { min_infamySpecified: true } ? search.min_infamy : 0, search is { max_infamySpecified: true } ? search.max_infamy : float.MaxValue);
        var candidates = world.Ranking().Where(captain => captain.Infamy >= minInfamy && captain.Infamy <= maxInfamy).ToList();
        var prefersLowInfamy = search is { preferenceSpecified: true, preference: ObserveSearchParameters.Preference.LOW_INFAMY };
        firstCaptain ??= (prefersLowInfamy ? candidates.LastOrDefault() : candidates.FirstOrDefault()) ?? world.Captains[0];
        for (var elapsed = search is { time_elapsedSpecified: true } ? Math.Min(search.time_elapsed, MaxElapsed) : 0; ; elapsed /= 2)
        {
            var (match, mapId) = MakeRankedMatch(session, firstCaptain);
            StartMatch(match);
            for (var frame = 0; frame < elapsed * Frames.PerSecond && !match.IsOver; frame++)
                match.Step();
            // A battle that is already over can't be shown, since its result was sent before anybody watched: tries again with half the time.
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
        MatchParticipants.Fill(match, session.Server.World, new() { CaptainLevel = firstCaptain.Level, ShipLevel = ship.Level, Infamy = firstCaptain.Infamy },
            team => MatchParticipants.MakeFighter(firstCaptain, ship, team, ship.Level));
        match.Fighters[0].Bot = new Bot(match, match.Fighters[0], BotSkill.ForCaptain(firstCaptain.Level), firstCaptain.Personality);
        return (match, row.ID);
    }

    /// <summary>Makes a match on a map, still without captains.</summary>
    public static Match MakeMatch(Session session, MapRow row, ArenaRules rules)
    {
        var file = MapFiles.Load(row.FileName) ?? throw new InvalidOperationException($"There is no map file \"{row.FileName}\"");
        return new Match(file, MapSimulation.Create(file), rules, new MatchTables(session.Server.GetTableText("effects")), session.Random.Next(), frame: 30);
    }

    private static void StartMatch(Match match)
    {
        match.Finished += () => match.Send(BattlePay.MakeResult(match));
        match.Start(StaticData.GetConfigFloat("COMBAT_PRE_BATTLE_WAIT"));
    }

    /// <summary>Makes a map on which the player watches a match from this moment on.</summary>
    public static ReplayMap Watch(Session session, Match match, uint mapId) => ReplayMap.Create(session.Server, Record(match, mapId), match);

    /// <summary>Starts a match, and returns a recording that all its messages are added to.</summary>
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

    /// <summary>Makes a recording that begins with the match's present state. The caller passes all later messages on to it.</summary>
    public static ReplayRecording RecordFromNow(Match match, uint mapId)
    {
        var replay = new ReplayRecording(match.MakeLoadMap(mapId, self: 0), match);
        replay.AddShips(match.Fighters);
        replay.OnMessage(match.MakeItems(), null, null);
        replay.OnMessage(match.MakeState(), null, null);
        replay.AddCurrentState();
        return replay;
    }
}
