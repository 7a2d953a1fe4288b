using Zorth.Engine;
using Zorth.UI;
using State = Zorth.Proto.Calendar.Entry.State;

namespace Zorth.Meta;

/// <summary>A week's prize, and how many of its days are open.</summary>
public sealed class CalendarWeek : Behaviour
{
    [Bound] private RewardLabel m_reward = null!;
    [Bound] private Gauge m_progress = null!;
    [Bound] private Label m_count = null!;
    [Bound] private SceneObject m_claimButton = null!;
    [Bound] private SceneObject m_claimed = null!;
    private int m_week;

    public void Prepare(int week)
    {
        m_week = week;
        var entry = CalendarController.Week(week);
        var active = CalendarController.ActiveDaysInWeek(week);
        var open = CalendarController.OpenDaysInWeek(week) + active - CalendarController.DaysAWeek;
        var isOpen = entry?.state == State.OPENED;
        m_reward.Prepare(entry?.reward, entry?.state == State.CLAIMED ? null
            : new ItemInfoParams { DaysToAvailability = isOpen ? 0 : ItemInfoParams.WithItsWeek, Claim = isOpen ? ClaimWeeklyReward : null });
        m_claimButton.Active = isOpen;
        m_claimed.Active = entry?.state == State.CLAIMED;
        m_progress.Object.Active = !m_claimButton.Active && !m_claimed.Active;
        m_progress.Value = open / (float)Math.Max(active, 1);
        m_count.Text = $"{open} / {active}";
    }

    public void ClaimWeeklyReward() => CalendarDay.TakeFromCalendar(CalendarController.Week(m_week)?.reward, m_reward, () => CalendarController.ClaimWeek(m_week));
}
