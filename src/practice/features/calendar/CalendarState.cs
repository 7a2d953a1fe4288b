using Zorth.Data;
using Zorth.Proto;
using Zorth.Rules.Tables;
using State = Zorth.Proto.Calendar.Entry.State;

namespace Zorth.Practice;

/// <summary>The days on which the player was here, and what was fetched; days and weeks as <see cref="GameDates"/> counts them. Part of the account.</summary>
[Formerly("LogOfDays")]
public sealed class CalendarState
{
    /// <summary>The first day with a calendar; null before.</summary>
    [Formerly("Start")]
    public int? FirstDay;

    /// <summary>Days that are open: the player was here, or has paid for it later.</summary>
    [Formerly("Open")]
    public HashSet<int> OpenDays = [];
    [Formerly("Fetched")]
    public HashSet<int> ClaimedDays = [];
    [Formerly("FetchedWeeks")]
    public HashSet<int> ClaimedWeeks = [];
}
