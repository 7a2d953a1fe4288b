using Zorth.Proto;
using Zorth.Rules.Match;

namespace Zorth.Practice;

public sealed partial class Match
{
    /// <summary>Makes the message that loads the map with all captains, for players and spectators.</summary>
    /// <param name="self">The user id of the client that gets the message.</param>
    public LoadMap MakeLoadMap(uint mapId, uint self, uint? eventId = null)
    {
        var map = new LoadMap { map_id = mapId, self_client_id = self, arena_info = MakeInfo(eventId) };
        SeaMap.SetWaves(map, Map);
        if (!Rules.CaptureTheFlag())
            return map;
        for (var team = 1u; team < 3; team++)
        {
            if (Map.Flags[(int)team - 1] is { } area)
                map.team_bases.Add(new Proto.TeamBase { position_x = area.Place.X, position_y = area.Place.Y, team = team, radius = area.Radius });
        }
        return map;
    }

    /// <summary>Makes the message with the items on each ship, which the results show.</summary>
    public ArenaItemInfo MakeItems()
    {
        var info = new ArenaItemInfo();
        foreach (var fighter in m_fighters)
        {
            var player = new ArenaItemInfo.Player { id = fighter.Id };
            player.items.AddRange(fighter.Fitting.MakeItems());
            info.players.Add(player);
        }
        return info;
    }

    private ArenaInfo MakeInfo(uint? eventId)
    {
        var info = new ArenaInfo { arena_rules = Rules, max_game_length = Rules.time_limit / (float)Frames.PerSecond };
        if (eventId is { } id)
            info.event_id = id;
        // Sides are numbered from 1, so the first entry stays empty.
        info.teams.Add(new ArenaInfo.Team());
        foreach (var team in Teams())
        {
            var teamInfo = new ArenaInfo.Team();
            if (Score(team) is { } score)
                teamInfo.score = score;
            teamInfo.players.AddRange(m_fighters.Where(fighter => fighter.Team == team).Select(fighter => fighter.MakeInfo()));
            info.teams.Add(teamInfo);
        }
        return info;
    }
}
