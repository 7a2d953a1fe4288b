/*
 * Draws the calendar's days and weeks from the data in CalendarController. OnEnable subscribes to
 * calendar and advert changes and draws at once; later events run Prepare again over the whole
 * dialog. Prepare creates the day cells on its first run with data and reuses them afterwards. A
 * cell's position in m_cells is its day's number in the calendar, and all lookups by day depend on
 * that.
 */
using Zorth.Client.Accounts;
using Zorth.Client.Adverts;
using Zorth.Client.Net;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Rules.Tables;

namespace Zorth.Client.Meta.Calendars;

/// <summary>The login calendar: two weeks with a reward for each day, and one for each week.</summary>
public sealed class CalendarDialog : Dialog
{
    private const float CurrentWeekHeight = 712, OtherWeekHeight = 510;

    [Bound] private TextLocalizer m_dateHeader = null!;
    [Bound] private List<LayoutElement> m_rows = [];
    [Bound] private List<SceneObject> m_days = [];
    [Bound] private List<CalendarWeek> m_weeks = [];
    private readonly List<CalendarDay> m_cells = [];

    [Door("calendar")]
    private static void Open()
    {
        if (CalendarController.IsUnlocked)
            Create().Show();
        else
            FeatureLockedDialog.Create().PrepareCalendar().Show();
    }

    public static CalendarDialog Create() => GetInstance<CalendarDialog>(DialogAssets.Require(nameof(CalendarDialog)));

    protected override void OnEnable()
    {
        CalendarController.MarkSeen();
        this.Listen(CalendarController.OnChanged, Prepare);
        this.Listen(Ads.OnAdStateChanged, AdStateChanged);
        Prepare();
    }

    private void AdStateChanged(string placement, Orvex.Ads.State state)
    {
        // The advert buttons of the days are shown only through Prepare, so a login advert that
        // becomes ready needs a redraw.
        if (placement == Ads.AdPlacementDailyLogin && state == Orvex.Ads.State.Ready)
            Prepare();
    }

    private void Prepare()
    {
        if (CalendarController.CalendarMsg is not { } calendar)
        {
            Log.Warning("CalendarDialog: no calendar data available");
            return;
        }
        if (m_cells.Count == 0)
            CreateDays();
        var today = (int)calendar.current_day;
        var date = CalendarController.DateOf(today);
        m_dateHeader.SetArguments(new LocalizedText($"MT_MONTH_{date.Month}"), date.Day);
        var (begins, ends) = Seasons();
        for (var i = 0; i < m_cells.Count; i++)
        {
            var at = CalendarController.DateOf(i);
            // The two offsets have opposite signs: if today is 9, day 7 gets 2 days past and -2
            // days ahead.
            m_cells[i].Prepare(i, today - i, begins.Contains(at), ends.Contains(at), LeagueAt(i - today));
            // Today is drawn larger, in front of its neighbours.
            if (i == today)
                m_cells[i].Object.MoveLast();
        }
        for (var i = 0; i < m_weeks.Count; i++)
        {
            m_weeks[i].Prepare(i);
            // Integer division gives today's week: with 7 days a week, day 9 lies in week 1, so
            // the second row is the tall one.
            m_rows[i].PreferredHeight = today / CalendarController.DaysAWeek == i ? CurrentWeekHeight : OtherWeekHeight;
        }
    }

    /// <summary>The league whose sign marks the begin or end of a season: the player's league for the end of the current season, otherwise the one that fits the rating.</summary>
    /// <param name="daysAhead">How many days ahead the season begins or ends.</param>
    private static LeagueTierRow? LeagueAt(int daysAhead)
    {
        // The time left is rounded down to whole days: 129600 seconds are 1.5 days, which matches
        // the cell one day ahead. Without a season or a connection the rating decides.
        if (Captain.Season is { } season && RealtimeConnection.Instance?.SecondsTo(season.EndFrame) is { } left && (int)Math.Floor(left / TimeSpan.SecondsPerDay) == daysAhead)
            return StaticData.LeagueTiers.FirstOrDefault(row => row.TierID == season.League);
        return LeagueTierRow.ForInfamy(Captain.EffectiveInfamy);
    }

    private void CreateDays()
    {
        foreach (var row in m_days)
        {
            for (var i = 0; i < CalendarController.DaysAWeek; i++)
            {
                var cell = Content.Load<SceneObject>(nameof(CalendarDay))!.Copy(row, $"Day{i + 1}");
                (cell.Rect.AnchorMin, cell.Rect.AnchorMax) = (new(i / 7f, 0), new((i + 1) / 7f, 1));
                (cell.Rect.OffsetMin, cell.Rect.OffsetMax) = (new(9, 0), new(-9, 0));
                // Cells are added row by row, so the third cell of the second row gets index 9.
                // Another order would show days in the wrong places.
                m_cells.Add(cell.Require<CalendarDay>());
            }
        }
    }

    /// <summary>The first and the last days of all seasons.</summary>
    private static (HashSet<DateTime> Begins, HashSet<DateTime> Ends) Seasons()
    {
        var seasons = StaticData.Seasons.Select(row => (From: DateTime.FromOADate(row.StartDate), Hours: row.Duration)).ToList();
        // The end is exclusive, hence the day taken off: 48 hours from midnight on the 1st end at
        // midnight on the 3rd, so the last day is the 2nd. Prepare finds a day only if DateOf also
        // gives midnight.
        return ([.. seasons.Select(season => season.From.Date)], [.. seasons.Select(season => season.From.AddHours(season.Hours).AddDays(-1).Date)]);
    }
}
