using System.Collections;
using Zorth.Client.Adverts;
using Zorth.Client.Audio;
using Zorth.Client.Items;
using Zorth.Client.Ui;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Tables;
using State = Zorth.Proto.Calendar.Entry.State;

namespace Zorth.Client.Meta.Calendars;

/// <summary>A day in the calendar, with its reward: claimed, ready to claim today, missed and to be opened for a price, or still unknown.</summary>
public sealed class CalendarDay : Behaviour
{
    /// <summary>By this factor the question mark gets paler with each day in the future.</summary>
    private const float FadePerDay = 0.75f;
    /// <summary>How long today's day stays closed when the player looks at it.</summary>
    private const float SecondsToday = 1;

    [Bound] private Label m_dayNumberText = null!;
    [Bound] private Label m_todayNumber = null!;
    [Bound] private SceneObject m_today = null!;
    [Bound] private SceneObject m_done = null!;
    [Bound] private SceneObject m_checkmark = null!;
    [Bound] private List<SceneObject> m_boats = [];
    [Bound] private SceneObject m_closed = null!;
    [Bound] private SceneObject m_known = null!;
    [Bound] private ToolTip m_knownTip = null!;
    [Bound] private ControlGroup m_questionmark = null!;
    [Bound] private RewardLabel m_reward = null!;
    [Bound] private SceneObject m_claimButton = null!;
    [Bound] private SceneObject m_buyButton = null!;
    [Bound] private PriceLabel m_price = null!;
    [Bound] private SceneObject m_watchAdButton = null!;
    [Bound] private SceneObject m_vipBadge = null!;
    [Bound] private SceneObject m_season = null!;

    /// <summary>A smaller sign for the day itself and for a past one, which also have a reward to claim.</summary>
    [Bound] private SceneObject m_seasonToday = null!;
    [Bound] private LeagueIcon m_seasonTodayIcon = null!;
    [Bound] private ToolTip m_seasonTodayTip = null!;
    [Bound] private LeagueIcon m_seasonIcon = null!;
    [Bound] private TextLocalizer m_seasonText = null!;
    [Bound] private SceneObject m_burst = null!;
    private int m_day;
    private Routine? m_opening;

    /// <param name="daysPast">How many days ago the day was; negative for future ones.</param>
    public void Prepare(int day, int daysPast, bool seasonBegins, bool seasonEnds, LeagueTierRow? league)
    {
        m_day = day;
        var entry = CalendarController.Day(day);
        var state = entry?.state ?? State.UNOPENED;
        var isToday = daysPast == 0;
        var isDone = state is State.CLAIMED or State.BEFORE_START;
        var isMissed = daysPast > 0 && state is State.UNOPENED or State.UNOPENED_FORCE_VISIBLE && daysPast > 0;
        // A reward that the player can no longer get isn't shown.
        var isShown = entry?.reward != null && !isDone && (!isMissed || CalendarController.BuyWithPearlsEnabled) && (isToday || state is State.OPENED or State.UNOPENED_FORCE_VISIBLE);
        m_dayNumberText.Text = m_todayNumber.Text = $"{CalendarController.DateOf(day).Day}";
        m_dayNumberText.Object.Parent!.Active = !isToday;
        m_today.Active = isToday;
        m_done.Active = isDone && !isToday;
        m_checkmark.Active = state == State.CLAIMED;
        for (var i = 0; i < m_boats.Count; i++)
            m_boats[i].Active = CalendarController.DateOf(day).DayOfYear * 5 % 8 == i;      // a boat on some days, as decoration
        m_known.Active = daysPast < 0 && isShown;
        if (m_known.Active && entry!.reward.resource is { } coming)
        {
            m_knownTip.TextID = daysPast == -1 ? "TOOLTIP_CALENDAR_RESOURCE_TOMORROW" : "TOOLTIP_CALENDAR_RESOURCE_AVAILABLE";
            m_knownTip.SetArguments(coming.amount, new LocalizedText($"RESOURCE_{coming.type}"), -daysPast);
        }
        m_closed.Active = !isToday && !isDone && !m_known.Active;
        m_questionmark.Object.Parent!.Active = !isDone && !isShown && !isMissed;
        m_questionmark.Opacity = daysPast >= 0 ? 1 : MathF.Pow(FadePerDay, -daysPast - 1);
        // Today's reward stays visible after it was claimed.
        var isTaken = isToday && state == State.CLAIMED && entry?.reward != null;
        m_reward.Object.Active = isShown || isTaken;
        m_reward.Prepare(isShown || isTaken ? entry!.reward : null, new ItemInfoParams { DaysToAvailability = -daysPast, Claim = state == State.OPENED ? Claim : null });
        m_claimButton.Active = state == State.OPENED;
        m_buyButton.Active = isMissed && CalendarController.BuyWithPearlsEnabled;
        m_price.Prepare(CalendarController.PriceOfDay ?? -1, ResourceType.Type.HC, overrideColor: true);
        // A video can open only days of the current week.
        m_watchAdButton.Active = m_buyButton.Active && state == State.UNOPENED && day / CalendarController.DaysAWeek == (day + daysPast) / CalendarController.DaysAWeek && Ads.IsDailyLoginAdAvailable;
        m_vipBadge.Active = daysPast < 0 && (-daysPast < CalendarController.SubscriptionDaysLeft() || -daysPast < CalendarController.PremiumDaysLeft());
        // The large sign lies where the button to claim is.
        var isSignSmall = isToday || state == State.OPENED;
        m_season.Active = (seasonBegins || seasonEnds) && !isSignSmall && !isDone && !isMissed;
        m_seasonToday.Active = (seasonBegins || seasonEnds) && isSignSmall;
        // Today's day covers the edges of its neighbours.
        m_seasonToday.Rect.MoveToInset(RectEdge.Right, isToday ? 2 : 24);
        if (league != null)
        {
            m_seasonIcon.Prepare(league);
            m_seasonTodayIcon.Prepare(league);
        }
        m_seasonText.TextID = m_seasonTodayTip.TextID = seasonEnds ? "MI_SEASON_ENDS" : "MI_SEASON_BEGINS";
        if (isToday && state is State.UNOPENED or State.UNOPENED_FORCE_VISIBLE && isToday)
            m_opening ??= StartRoutine(OpenToday());
    }

    /// <summary>Stops the routine that opens the day. The next time the calendar is shown it starts again.</summary>
    protected override void OnDisable()
    {
        m_opening?.Stop();
        m_opening = null;
        m_burst.Active = false;
    }

    private IEnumerator OpenToday()
    {
        yield return Wait.Seconds(SecondsToday);
        m_opening = null;
        OpenDay();
    }

    private void OpenDay()
    {
        AudioPlayerWrapper.PostEvent(AudioSettings.Instance?.CalendarOpenEvent);
        m_burst.Active = false;
        m_burst.Active = true;
        CalendarController.SetDayOpen(m_day);
    }

    /// <summary>Claims the reward. For an item, opens its dialog instead, which has a button for that.</summary>
    public void ClaimDailyReward()
    {
        if (!m_reward.Explain())
            Claim();
    }

    private void Claim() => ClaimFromCalendar(CalendarController.Day(m_day)?.reward, m_reward, () =>
    {
        AudioPlayerWrapper.PostEvent(AudioSettings.Instance?.CalendarClaimEvent);
        CalendarController.ClaimDay(m_day);
    });

    /// <summary>Claims a reward, and closes the dialog of the item if the player has done so there.</summary>
    internal static void ClaimFromCalendar(Reward? reward, RewardLabel label, Action claim)
    {
        if (reward == null)
            return;
        var info = DialogManager.Instance?.TopMostDialog is { } top and not CalendarDialog ? top : null;
        RewardClaim.Take(reward, () =>
        {
            info?.Pop();
            claim();
        }, label.Point);
    }

    public void PurchaseOpen()
    {
        var price = CalendarController.PriceOfDay ?? -1;
        var dialog = ConfirmationDialog.Create();
        dialog.SetTitle("MB_OPEN");
        dialog.SetText("MI_CALENDAR_OPEN_DAY_CONFIRMATION", price);
        dialog.SetButtonText("MB_OPEN");
        dialog.ShowPrice(true);
        dialog.Price?.Prepare(price, ResourceType.Type.HC);
        dialog.SetOk(() =>
        {
            dialog.Pop();
            CalendarController.SpendToOpenDay(m_day, OpenDay, false);
        });
        dialog.Show();
    }

    public void OpenSeason()
    {
        if (Doors.Exists("season"))
            Doors.Open("season");
    }

    public void WatchAdPurchaseOpen()
    {
        m_watchAdButton.Active = false;
        Ads.Instance?.WatchDailyLoginAd(result =>
        {
            if (result is Orvex.Ads.RewardResult.RewardCompleted or Orvex.Ads.RewardResult.RewardConfirmed)
                CalendarController.SpendToOpenDay(m_day, OpenDay, true);
        }, null);
    }
}
