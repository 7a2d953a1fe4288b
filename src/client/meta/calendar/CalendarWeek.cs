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
        m_reward.Prepare(entry?.reward);
        m_claimButton.Active = entry?.state == State.OPENED;
        m_claimed.Active = entry?.state == State.CLAIMED;
        m_progress.Object.Active = !m_claimButton.Active && !m_claimed.Active;
        m_progress.Value = open / (float)Math.Max(active, 1);
        m_count.Text = $"{open} / {active}";
    }

    public void ClaimWeeklyReward()
    {
        if (CalendarController.Week(m_week)?.reward is { } reward)
            RewardClaim.Take(reward, () => CalendarController.ClaimWeek(m_week), m_reward.Point);
    }
}
