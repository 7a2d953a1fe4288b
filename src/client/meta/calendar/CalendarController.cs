using System.Collections;
using Zorth.Client.Accounts;
using Zorth.Client.Net;
using Zorth.Client.Ui;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Tables;
using Entry = Zorth.Proto.Calendar.Entry;
using State = Zorth.Proto.Calendar.Entry.State;

namespace Zorth.Client.Meta.Calendars;

/// <summary>
/// The client's copy of the login calendar: a gift for each day of play and one for each whole week. Days and weeks are counted within
/// what is held; the server's own count may begin a week earlier.
/// </summary>
public sealed class CalendarController : SingletonBehaviour<CalendarController>
{
    public const int DaysAWeek = 7;
    private const string LastSeenDay = "CALENDAR.LAST_SEEN_DAY";

    /// <summary>Day 0, a Thursday.</summary>
    private static readonly DateTime s_dayZero = new(2015, 1, 1, 0, 0, 0, DateTimeKind.Unspecified);

    /// <summary>The calendar or the subscription changed, or a day was asked to open.</summary>
    public static readonly ZorthEvent OnChanged = new();

    private sealed class Held
    {
        public Proto.Calendar? Calendar;
        public bool IsFirstWeekRemoved, IsSeen;
        public bool CanBuy = true;
        public uint? SubscriptionEnd;
    }

    private static Held My => Account.Current.Get<Held>();

    public static Proto.Calendar? CalendarMsg => My.Calendar;

    /// <summary>Whether missed days may be opened.</summary>
    public static bool BuyWithPearlsEnabled => My.CanBuy;

    public static int? PriceOfDay => StaticData.Config.FirstOrDefault(row => row.Key == "CALENDAR_OPEN_OLD_COST") is { } row ? (int)(row.U32Val ?? 0) : null;

    public static bool IsUnlocked => StaticData.IsUnlocked(Unlock.Bit.CALENDAR, (int)Captain.Level);

    private static int TodayNumber => My.Calendar is { } held ? (int)(held.first_day + held.current_day) : 0;

    public static DateTime DateOf(int day) => s_dayZero.AddDays((My.Calendar?.first_day ?? 0) + day);

    protected override void OnStart()
    {
        this.Listen<Proto.Calendar>(OnCalendar);
        this.Listen<SubscriptionDays>(message =>
        {
            My.SubscriptionEnd = message.end_day;
            OnChanged.Invoke();
        });
        StartRoutine(OpenOnceADay());
    }

    /// <summary>By itself it opens once a day, and only once a session.</summary>
    private static IEnumerator OpenOnceADay()
    {
        yield return Wait.Until(() => Account.Current.IsMapShown);
        if (!IsUnlocked || Account.Current.IsInTutorial)
            My.IsSeen = true;
        yield return Wait.Until(() => !Account.Current.IsInTutorial);
        if (My.IsSeen || My.Calendar == null || ZorthPrefs.GetInt(LastSeenDay) >= TodayNumber)
            yield break;
        yield return null;
        CalendarDialog.Create().ShowInTurn();
    }

    private static void OnCalendar(Proto.Calendar message)
    {
        var isShown = DialogManager.Instance?.TopMostDialog is CalendarDialog;
        var wasCut = My.IsFirstWeekRemoved;
        My.Calendar = message;
        if (message.daily_reward_open_disabledSpecified)
            My.CanBuy = !message.daily_reward_open_disabled;
        // A week doesn't go while the player looks at it.
        My.IsFirstWeekRemoved = (wasCut || !isShown) && CheckAndRemoveFirstClaimedWeek();
        OnChanged.Invoke();
    }

    /// <summary>The calendar is looked at: a finished first week makes room for the next.</summary>
    public static void MarkSeen()
    {
        My.IsFirstWeekRemoved = My.IsFirstWeekRemoved || CheckAndRemoveFirstClaimedWeek();
        My.IsSeen = true;
        ZorthPrefs.SetInt(LastSeenDay, TodayNumber);
    }

    private static bool CheckAndRemoveFirstClaimedWeek()
    {
        if (My.Calendar is not { current_day: >= DaysAWeek, days.Count: >= DaysAWeek, weeks.Count: > 0 } held || held.weeks[0].state != State.CLAIMED
            || !held.days.Take(DaysAWeek).All(day => day.state is State.CLAIMED or State.BEFORE_START))
            return false;
        held.days.RemoveRange(0, DaysAWeek);
        held.weeks.RemoveAt(0);
        held.first_day += DaysAWeek;
        held.current_day -= DaysAWeek;
        return true;
    }

    public static Entry? Day(int day) => My.Calendar?.days.ElementAtOrDefault(day);

    public static Entry? Week(int week) => My.Calendar?.weeks.ElementAtOrDefault(week);

    private static uint ServerDay(int day) => (uint)(day + (My.IsFirstWeekRemoved ? DaysAWeek : 0));

    public static void ClaimDay(int day)
    {
        RealtimeConnection.Send(new ClaimCalendarDailyReward { day = ServerDay(day) });
        Day(day)!.state = State.CLAIMED;
        OnChanged.Invoke();
    }

    public static void ClaimWeek(int week)
    {
        RealtimeConnection.Send(new ClaimCalendarWeeklyReward { week = (uint)(week + (My.IsFirstWeekRemoved ? 1 : 0)) });
        Week(week)!.state = State.CLAIMED;
        OnChanged.Invoke();
    }

    /// <summary>Pays for a missed day, or has watched a video for it, and asks the server to open it.</summary>
    public static void SpendToOpenDay(int day, Action success, bool isAdView)
    {
        if (PriceOfDay is not { } price)
        {
            Log.Warning("CalendarController: no cost found for opening a day!");
            return;
        }
        ZorthResources.Spend(() =>
        {
            RealtimeConnection.Send(new OpenCalendarDailyReward { day = ServerDay(day), is_ad_view = isAdView });
            success();
        }, null, new Price(ResourceType.Type.HC, isAdView ? 0 : price));
        OnChanged.Invoke();
    }

    private static IEnumerable<Entry?> DaysOf(int week) => Enumerable.Range(week * DaysAWeek, DaysAWeek).Select(Day);

    /// <summary>Days before the player's first count as open.</summary>
    public static int OpenDaysInWeek(int week) => week > 1 ? 0 : DaysOf(week).Count(day => day?.state is State.OPENED or State.CLAIMED or State.BEFORE_START);

    /// <summary>Those that belong to the player's calendar.</summary>
    public static int ActiveDaysInWeek(int week) => week == 0 ? DaysOf(0).Count(day => day?.state != State.BEFORE_START) : DaysAWeek;

    /// <summary>A hatch has opened before the player's eyes; with the seventh its week opens too.</summary>
    public static void SetDayOpen(int day)
    {
        if (Day(day) is not { state: not State.CLAIMED } entry)
            return;
        entry.state = State.OPENED;
        var week = day / DaysAWeek;
        if (OpenDaysInWeek(week) == DaysAWeek && Week(week) is { state: not State.CLAIMED } whole)
            whole.state = State.OPENED;
        OnChanged.Invoke();
    }

    /// <summary>Today's gift counts, though its hatch opens only when it is looked at.</summary>
    public static int CountUnclaimedRewards() => My.Calendar is not { } held ? 0
        : held.days.Count(day => day.state == State.OPENED) + held.weeks.Count(week => week.state == State.OPENED)
            + (Day((int)held.current_day) is { state: State.UNOPENED } ? 1 : 0);

    /// <summary>Negative once it has ended.</summary>
    public static int SubscriptionDaysLeft() => My is { SubscriptionEnd: { } end, Calendar: not null } ? (int)end - TodayNumber : 0;

    /// <summary>None while premium renews itself, since then it has no end to show.</summary>
    public static float PremiumDaysLeft() => Account.Current is { PremiumIsAutoRenew: false, PremiumExpiresAt: > 0 } account && account.IsPremium() && RealtimeConnection.Instance is { } connection
        ? (float)(connection.SecondsTo(account.PremiumExpiresAt) / TimeSpan.SecondsPerDay) + 1 : 0;
}
