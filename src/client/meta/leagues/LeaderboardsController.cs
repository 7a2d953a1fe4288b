using Zorth.Client.Net;
using Zorth.Proto;

namespace Zorth.Client.Meta.Leagues;

/// <summary>Requests leaderboards from the server, and keeps the last version of each.</summary>
public sealed class LeaderboardsController : SingletonBehaviour<LeaderboardsController>
{
    /// <summary>Raised when the server has sent a leaderboard, with its type.</summary>
    public static readonly ZorthEvent<Leaderboard.Type> OnLeaderboardData = new();

    private readonly Dictionary<Leaderboard.Type, List<Leaderboard.Entry>> m_leaderboards = [];

    /// <summary>The entries of each leaderboard, the best first.</summary>
    public IReadOnlyDictionary<Leaderboard.Type, List<Leaderboard.Entry>> Leaderboards => m_leaderboards;

    protected override void OnStart() => this.Listen<Leaderboard>(OnLeaderboard);

    private void OnLeaderboard(Leaderboard message)
    {
        m_leaderboards[message.type] = [.. message.entries.OrderBy(entry => entry.rank)];
        OnLeaderboardData.Invoke(message.type);
    }

    public static void Ask(Leaderboard.Type type) => RealtimeConnection.Send(new OpenLeaderboard { type = type });

    /// <summary>Requests the leaderboard of a league in one season.</summary>
    public static void AskForLeague(uint league, uint season) =>
        RealtimeConnection.Send(new OpenLeaderboard { type = Leaderboard.Type.SEASONAL_INFAMY, league_id = league, season_id = season });
}
