using Zorth.Client.Accounts;
using Zorth.Client.Adverts;
using Zorth.Client.Net;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Rules.Tables;

namespace Zorth.Client.Meta.Calendars;

/// <summary>The calendar: a hatch for each day of two weeks, and each week's prize.</summary>
public sealed class CalendarDialog : Dialog
{
    private const float TallRow = 712, LowRow = 510;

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
            Lay();
        var today = (int)calendar.current_day;
        var date = CalendarController.DateOf(today);
        m_dateHeader.SetArguments(new LocalizedText($"MT_MONTH_{date.Month}"), date.Day);
        var (begins, ends) = Seasons();
        for (var i = 0; i < m_cells.Count; i++)
        {
            var at = CalendarController.DateOf(i);
            m_cells[i].Prepare(i, today - i, begins.Contains(at), ends.Contains(at), LeagueAt(i - today));
            // Today leans out of its row, over its neighbours.
            if (i == today)
                m_cells[i].Object.MoveLast();
        }
        for (var i = 0; i < m_weeks.Count; i++)
        {
            m_weeks[i].Prepare(i);
            m_rows[i].PreferredHeight = today / CalendarController.DaysAWeek == i ? TallRow : LowRow;
        }
    }

    /// <summary>The season that runs ends in the league that the player is in; for the others only the rating can tell.</summary>
    /// <param name="daysAhead">Of the day that shows a season's begin or end.</param>
    private static LeagueTierRow? LeagueAt(int daysAhead)
    {
        if (Captain.Season is { } season && RealtimeConnection.Instance?.SecondsTo(season.EndFrame) is { } left && (int)Math.Floor(left / TimeSpan.SecondsPerDay) == daysAhead)
            return StaticData.LeagueTiers.FirstOrDefault(row => row.TierID == season.League);
        return StaticData.LeagueTiers.Where(row => row.MinInfamy <= Captain.EffectiveInfamy).MaxBy(row => row.MinInfamy);
    }

    private void Lay()
    {
        foreach (var row in m_days)
        {
            for (var i = 0; i < CalendarController.DaysAWeek; i++)
            {
                var cell = Content.Load<SceneObject>(nameof(CalendarDay))!.Copy(row, $"Day{i + 1}");
                (cell.Rect.AnchorMin, cell.Rect.AnchorMax) = (new(i / 7f, 0), new((i + 1) / 7f, 1));
                (cell.Rect.OffsetMin, cell.Rect.OffsetMax) = (new(9, 0), new(-9, 0));
                m_cells.Add(cell.Require<CalendarDay>());
            }
        }
    }

    /// <summary>First and last days of the seasons.</summary>
    private static (HashSet<DateTime> Begins, HashSet<DateTime> Ends) Seasons()
    {
        var seasons = StaticData.Seasons.Select(row => (From: DateTime.FromOADate(row.StartDate), Hours: row.Duration)).ToList();
        return ([.. seasons.Select(season => season.From.Date)], [.. seasons.Select(season => season.From.AddHours(season.Hours).AddDays(-1).Date)]);
    }
}
