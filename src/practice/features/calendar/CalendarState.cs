namespace Zorth.Practice;

/// <summary>The days on which the player has logged in, and the rewards claimed; days and weeks as <see cref="GameDates"/> counts them. Part of the account.</summary>
[Formerly("LogOfDays")]
public sealed class CalendarState
{
    /// <summary>The first day on which the player had a calendar; null before it.</summary>
    [Formerly("Start")]
    public int? FirstDay;

    /// <summary>Days whose reward can be claimed: the player has logged in, or has bought the day later.</summary>
    [Formerly("Open")]
    public HashSet<int> OpenDays = [];
    [Formerly("Fetched")]
    public HashSet<int> ClaimedDays = [];
    [Formerly("FetchedWeeks")]
    public HashSet<int> ClaimedWeeks = [];
}
