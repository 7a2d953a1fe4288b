using Zorth.Client.Net;
using Zorth.Proto;

namespace Zorth.Client.Meta.Leagues;

/// <summary>Keeps the last page of each board that the server sent.</summary>
public sealed class LeaderboardsController : SingletonBehaviour<LeaderboardsController>
{
    /// <summary>Raised with the kind of board whenever one came.</summary>
    public static readonly ZorthEvent<Leaderboard.Type> OnLeaderboardData = new();

    private readonly Dictionary<Leaderboard.Type, List<Leaderboard.Entry>> m_leaderboards = [];

    /// <summary>The entries of each board, the best first.</summary>
    public IReadOnlyDictionary<Leaderboard.Type, List<Leaderboard.Entry>> Leaderboards => m_leaderboards;

    protected override void OnStart() => this.Listen<Leaderboard>(OnLeaderboard);

    private void OnLeaderboard(Leaderboard message)
    {
        m_leaderboards[message.type] = [.. message.entries.OrderBy(entry => entry.rank)];
        OnLeaderboardData.Invoke(message.type);
    }

    public static void Ask(Leaderboard.Type type) => RealtimeConnection.Send(new OpenLeaderboard { type = type });

    /// <summary>Asks for the table of a league in one season.</summary>
    public static void AskForLeague(uint league, uint season) =>
        RealtimeConnection.Send(new OpenLeaderboard { type = Leaderboard.Type.SEASONAL_INFAMY, league_id = league, season_id = season });
}
