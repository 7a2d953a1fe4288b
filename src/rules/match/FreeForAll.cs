using Zorth.Data;
using Zorth.Proto;

namespace Zorth.Rules.Match;

/// <summary>Who has won a free for all.</summary>
public static class FreeForAll
{
    /// <summary>The last place that counts as a victory.</summary>
    public const int LastWinningPlace = 3;

    /// <summary>Sorts the players of a result, the best first.</summary>
    public static List<ArenaResult.Player> Rank(IEnumerable<ArenaResult.Player> players, ArenaRules? rules) =>
        [.. players.OrderByDescending(p => p.health >= 1 && !rules.Respawns()).ThenByDescending(p => p.alive_time).ThenByDescending(p => p.kills).ThenByDescending(p => p.damage_done)];

    /// <summary>Returns a player's place in a result, from 1; 0 if the player isn't in it.</summary>
    public static int PlaceOf(uint userId, ArenaResult result, ArenaRules? rules) => Rank(result.teams.SelectMany(team => team.players), rules).FindIndex(p => p.user_id == userId) + 1;
}
