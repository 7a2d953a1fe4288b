using Zorth.Proto;
using Zorth.Rules.Tables;

namespace Zorth.Practice;

/// <summary>The first victories of a day pay more; the harbour shows how many are left.</summary>
[HubOrder(HubStep.Rest)]
public sealed class DailyBonus : Feature
{
    private const int Most = 5;
    private const int FirstCaptainLevel = 3;

    /// <summary>What each adds to a new captain's gold; it grows like all pay.</summary>
    private const int Gold = 20;

    /// <summary>A bonus was won since the harbour was last seen.</summary>
    private bool m_isNews;

    private DailyBattleState Today => Account.Get<DailyBattleState>().On(GameDates.DayOf(UtcNow));

    protected internal override void EnterHub() => Tell();

    protected internal override void Refresh() => Tell();

    private void Tell()
    {
        if (CaptainCurve.CaptainLevel(Account.Get<ProfileState>().Xp) < FirstCaptainLevel)
            return;
        Send(new DailyBonusState { num_available = (uint)(Most - Math.Min(Today.Won, Most)), reset_at = Session.FrameAt(GameDates.StartOfDay(Today.Day + 1)), was_active = m_isNews });
        m_isNews = false;
    }

    /// <summary>The gold that a victory adds; none once the day's bonuses are won.</summary>
    public int Take()
    {
        m_isNews |= Today.Won < Most;
        return Today.Won++ < Most ? Gold : 0;
    }
}
