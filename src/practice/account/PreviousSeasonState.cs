namespace Zorth.Practice;

/// <summary>
/// Stores the season that the player was in before the present one, as it was when that one began; part of the account. The player goes on with it if the machine's
/// clock was wrong and shows its time again.
/// </summary>
public sealed class PreviousSeasonState
{
    public SeasonState? Season;

    /// <summary>When the game was last played in it, in Unix seconds. A clock that shows an earlier time is behind.</summary>
    public long PlayedUntil;
}
