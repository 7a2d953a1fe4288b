namespace Zorth.Practice;

/// <summary>Stores when the game was last played, to within some minutes, and when premium ran; part of the account.</summary>
[Formerly("LastPlayed")]
public sealed class LastPlayedState
{
    [Formerly("At")]
    public DateTimeOffset Time;

    /// <summary>The periods in which premium ran, by the machine's clock at the time, the earliest first.</summary>
    [Formerly("Premium")]
    public List<PremiumTime> PremiumTimes = [];
}
