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
/// Keeps the login calendar as the server sends it, with a reward for each day and each complete week, and claims these. Days and weeks are counted from
/// the first one shown; the server's numbers may start a week earlier.
/// </summary>
public sealed class CalendarController : SingletonBehaviour<CalendarController>
{
    public const int DaysAWeek = 7;
    private const string LastSeenDay = "CALENDAR.LAST_SEEN_DAY";

    /// <summary>The date of day 0, a Thursday, in the server's count.</summary>
    private static readonly DateTime s_dayZero = new(2015, 1, 1, 0, 0, 0, DateTimeKind.Unspecified);

    /// <summary>Raised when the calendar or the premium subscription has changed, or the player opens a missed day.</summary>
    public static readonly ZorthEvent OnChanged = new();

    /// <summary>The data that is kept for a session.</summary>
    private sealed class Held
    {
        public Proto.Calendar? Calendar;
        public bool IsFirstWeekRemoved, IsSeen;
        public bool CanBuy = true;
        public uint? SubscriptionEnd;
    }

    private static Held My => Account.Current.Get<Held>();

    public static Proto.Calendar? CalendarMsg => My.Calendar;

    /// <summary>Whether missed days can be opened for pearls.</summary>
    public static bool BuyWithPearlsEnabled => My.CanBuy;

    /// <summary>The price in pearls of opening a missed day; null if it isn't configured.</summary>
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

    /// <summary>Opens the calendar's dialog on the first arrival in the harbour of a day.</summary>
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
        // The first week isn't removed while the player looks at it.
        My.IsFirstWeekRemoved = (wasCut || !isShown) && CheckAndRemoveFirstClaimedWeek();
        OnChanged.Invoke();
    }

    /// <summary>Called when the dialog opens. If everything in the first week was claimed, removes that week.</summary>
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

    /// <summary>Converts a day to the server's count.</summary>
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

    /// <summary>Asks the server to open a missed day, for pearls or because the player has watched a video.</summary>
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

    /// <summary>The number of open days in a week. Days before the player's first login count as open.</summary>
    public static int OpenDaysInWeek(int week) => week > 1 ? 0 : DaysOf(week).Count(day => day?.state is State.OPENED or State.CLAIMED or State.BEFORE_START);

    /// <summary>The number of days in a week, without those before the player's first login.</summary>
    public static int ActiveDaysInWeek(int week) => week == 0 ? DaysOf(0).Count(day => day?.state != State.BEFORE_START) : DaysAWeek;

    /// <summary>Marks a day as open, so that its reward can be claimed. The last one of a week opens that, too.</summary>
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

    /// <summary>The number of rewards that can be claimed, with today's, even if its day isn't open yet.</summary>
    public static int CountUnclaimedRewards() => My.Calendar is not { } held ? 0
        : held.days.Count(day => day.state == State.OPENED) + held.weeks.Count(week => week.state == State.OPENED)
            + (Day((int)held.current_day) is { state: State.UNOPENED } ? 1 : 0);

    /// <summary>The days until the premium subscription ends; negative once it has ended.</summary>
    public static int SubscriptionDaysLeft() => My is { SubscriptionEnd: { } end, Calendar: not null } ? (int)end - TodayNumber : 0;

    /// <summary>The days until premium ends; 0 if it renews itself or there is none.</summary>
    public static float PremiumDaysLeft() => Account.Current is { PremiumIsAutoRenew: false, PremiumExpiresAt: > 0 } account && account.IsPremium() && RealtimeConnection.Instance is { } connection
        ? (float)(connection.SecondsTo(account.PremiumExpiresAt) / TimeSpan.SecondsPerDay) + 1 : 0;
}
