using Zorth.Proto;
using Zorth.Rules.Tables;

namespace Zorth.Client.Meta.Leagues;

/// <summary>A row of a leaderboard.</summary>
public interface ILeaderboardEntryBase
{
    /// <param name="rewards">The rewards for this place at the end of the season; null if the leaderboard has none.</param>
    void Prepare(Leaderboard.Entry entry, Leaderboard.Type type, IReadOnlyList<BundleRow>? rewards);

    /// <summary>Whether an entry is the player's own, or that of the player's guild.</summary>
    bool IsOwn(Leaderboard.Entry entry);
}
