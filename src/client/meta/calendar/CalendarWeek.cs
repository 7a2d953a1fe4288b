using System.Collections;
using Zorth.Client.Audio;
using Zorth.Client.Items;
using Zorth.Engine;
using State = Zorth.Proto.Calendar.Entry.State;

namespace Zorth.Client.Meta.Calendars;

/// <summary>A week's reward in the calendar, and how many of its days are open.</summary>
public sealed class CalendarWeek : Behaviour
{
    [Bound] private RewardLabel m_reward = null!;
    [Bound] private Gauge m_progress = null!;
    [Bound] private Label m_count = null!;
    [Bound] private SceneObject m_claimButton = null!;
    [Bound] private SceneObject m_claimed = null!;
    [Bound] private SceneObject m_burst = null!;
    private int m_week;

    /// <summary>Whether the player has seen the week closed. Then its opening is animated.</summary>
    private bool m_wasClosed;
    private Routine? m_opening;

    /// <summary>The share of open days, up to which the bar fills; null before the first call of Prepare.</summary>
    private float? m_share;

    /// <summary>The number of days in the week.</summary>
    private int m_days;

    public void Prepare(int week)
    {
        m_week = week;
        var entry = CalendarController.Week(week);
        m_days = Math.Max(CalendarController.ActiveDaysInWeek(week), 1);
        var open = CalendarController.OpenDaysInWeek(week) + m_days - CalendarController.DaysAWeek;
        var isOpen = entry?.state == State.OPENED;
        m_reward.Prepare(entry?.reward, entry?.state == State.CLAIMED ? null
            : new ItemInfoParams { DaysToAvailability = isOpen ? 0 : ItemInfoParams.AvailableWithWeek, Claim = isOpen ? ClaimWeeklyReward : null });
        if (isOpen && m_wasClosed)
            m_opening = StartRoutine(Open());
        m_wasClosed = entry?.state == State.UNOPENED;
        m_claimButton.Active = isOpen && m_opening == null;
        m_claimed.Active = entry?.state == State.CLAIMED;
        m_progress.Object.Active = !m_claimButton.Active && !m_claimed.Active;
        var share = open / (float)m_days;
        if (m_share == null)
            m_progress.Jump(share);
        m_share = share;
        m_count.Text = $"{open} / {m_days}";
    }

    /// <summary>Fills the bar: it takes a second for each day.</summary>
    protected override void OnUpdate()
    {
        if (m_share is { } share && m_progress.Value < share)
            m_progress.Value = Math.Min(share, m_progress.Value + GameTime.Delta / m_days);
    }

    /// <summary>Opens the week after the bar has filled.</summary>
    private IEnumerator Open()
    {
        yield return Wait.Seconds(1);
        AudioPlayerWrapper.PostEvent(AudioSettings.Instance?.CalendarOpenEvent);
        m_burst.Active = false;
        m_burst.Active = true;
        m_opening = null;
        Prepare(m_week);
    }

    protected override void OnDisable()
    {
        m_opening?.Stop();
        (m_opening, m_share) = (null, null);
        m_wasClosed = m_burst.Active = false;
    }

    public void ClaimWeeklyReward() => CalendarDay.ClaimFromCalendar(CalendarController.Week(m_week)?.reward, m_reward, () =>
    {
        AudioPlayerWrapper.PostEvent(AudioSettings.Instance?.CalendarClaimEvent);
        CalendarController.ClaimWeek(m_week);
    });
}
