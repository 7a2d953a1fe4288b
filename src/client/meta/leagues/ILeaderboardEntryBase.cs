using Zorth.Proto;
using Zorth.Rules.Tables;

namespace Zorth.Client.Meta.Leagues;

/// <summary>A row of a board.</summary>
public interface ILeaderboardEntryBase
{
    /// <param name="rewards">What the place brings at the season's end; null where nothing is won.</param>
    void Prepare(Leaderboard.Entry entry, Leaderboard.Type type, IReadOnlyList<BundleRow>? rewards);

    /// <summary>Whether it is the player's own, or that of the player's guild.</summary>
    bool IsOwn(Leaderboard.Entry entry);
}
