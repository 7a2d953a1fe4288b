using Zorth.Rules.Tables;

namespace Zorth.Practice;

/// <summary>Numbers days, weeks and seasons, and tells when they start; all in UTC.</summary>
public static class GameDates
{
    /// <summary>Day 0 of this class and of the client's calendar, a Thursday.</summary>
    private static readonly DateTimeOffset s_firstDay = new(2015, 1, 1, 0, 0, 0, TimeSpan.Zero);

    /// <summary>Day 0 of the dates in the tables.</summary>
    private static readonly DateTimeOffset s_firstTableDay = new(1899, 12, 30, 0, 0, 0, TimeSpan.Zero);

    /// <summary>The day number of the Monday on which week 0 starts.</summary>
    private const int FirstMonday = 4;

    /// <summary>The number of the day that a time is in.</summary>
    public static int DayOf(DateTimeOffset time) => (int)Math.Floor((time - s_firstDay).TotalDays);

    public static DateTimeOffset StartOfDay(int day) => s_firstDay.AddDays(day);

    /// <summary>The number of the week that a time is in; weeks begin on Monday.</summary>
    public static int WeekOf(DateTimeOffset time) => (int)Math.Floor((DayOf(time) - FirstMonday) / 7.0);

    public static DateTimeOffset StartOfWeek(int week) => StartOfDay(week * 7 + FirstMonday);

    /// <summary>The number of the period that a time is in, for things that change at fixed intervals, such as every eight hours.</summary>
    public static int SpanOf(DateTimeOffset time, TimeSpan length) => (int)Math.Floor((time - s_firstDay) / length);

    /// <summary>The time at which a period starts, by its number from <see cref="SpanOf"/>.</summary>
    public static DateTimeOffset StartOfSpan(int span, TimeSpan length) => s_firstDay + span * length;

    /// <summary>Finds the latest season that has started, which may be over already; null before the first.</summary>
    public static Season? SeasonAt(DateTimeOffset time)
    {
        var (startedCount, end) = (0, StaticData.Seasons.Count);
        while (startedCount < end)
        {
            var middle = (startedCount + end) / 2;
            if (StartOf(StaticData.Seasons[middle]) <= time)
                startedCount = middle + 1;
            else
                end = middle;
        }
        return FindSeason(startedCount);
    }

    private static DateTimeOffset StartOf(SeasonRow row) => s_firstTableDay.AddMinutes(Math.Round(row.StartDate * 24 * 60));

    /// <summary>Finds a season by its number, or null.</summary>
    public static Season? FindSeason(int number)
    {
        if (number < 1 || number > StaticData.Seasons.Count)
            return null;
        var row = StaticData.Seasons[number - 1];
        var start = StartOf(row);
        return new Season((uint)number, start, start.AddHours(row.Duration));
    }
}
