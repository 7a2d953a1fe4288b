using Zorth.Rules.Tables;

namespace Zorth.Practice;

/// <summary>A season of the leagues. Numbers begin with 1.</summary>
public sealed record Season(uint Number, DateTimeOffset Start, DateTimeOffset End);

/// <summary>The world's days, weeks and seasons, in universal time.</summary>
public static class GameDates
{
    /// <summary>Days and the client's calendar count from here, a Thursday.</summary>
    private static readonly DateTimeOffset s_dayZero = new(2015, 1, 1, 0, 0, 0, TimeSpan.Zero);

    /// <summary>Day 0 of the dates in the tables.</summary>
    private static readonly DateTimeOffset s_tableZero = new(1899, 12, 30, 0, 0, 0, TimeSpan.Zero);

    /// <summary>The Monday from which weeks count.</summary>
    private const int FirstMonday = 4;

    public static int DayOf(DateTimeOffset time) => (int)Math.Floor((time - s_dayZero).TotalDays);

    public static DateTimeOffset StartOfDay(int day) => s_dayZero.AddDays(day);

    /// <summary>Weeks begin on Monday.</summary>
    public static int WeekOf(DateTimeOffset time) => (int)Math.Floor((DayOf(time) - FirstMonday) / 7.0);

    public static DateTimeOffset StartOfWeek(int week) => StartOfDay(week * 7 + FirstMonday);

    /// <summary>The number of the span of this length that the moment lies in: what is new every eight hours, say.</summary>
    public static int SpanOf(DateTimeOffset time, TimeSpan length) => (int)Math.Floor((time - s_dayZero) / length);

    public static DateTimeOffset StartOfSpan(int span, TimeSpan length) => s_dayZero + span * length;

    /// <summary>The season that has begun last, which may be over already; null before the first.</summary>
    public static Season? SeasonAt(DateTimeOffset time)
    {
        var (begun, end) = (0, StaticData.Seasons.Count);
        while (begun < end)
        {
            var middle = (begun + end) / 2;
            if (StartOf(StaticData.Seasons[middle]) <= time)
                begun = middle + 1;
            else
                end = middle;
        }
        return SeasonOf(begun);
    }

    private static DateTimeOffset StartOf(SeasonRow row) => s_tableZero.AddMinutes(Math.Round(row.StartDate * 24 * 60));

    public static Season? SeasonOf(int number)
    {
        if (number < 1 || number > StaticData.Seasons.Count)
            return null;
        var row = StaticData.Seasons[number - 1];
        var start = StartOf(row);
        return new Season((uint)number, start, start.AddHours(row.Duration));
    }
}
