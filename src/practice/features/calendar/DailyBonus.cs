using Zorth.Proto;
using Zorth.Rules.Tables;

namespace Zorth.Practice;

/// <summary>The first victories of a day pay more; the harbour shows how many are left.</summary>
[HubOrder(HubStep.Rest)]
public sealed class DailyBonus : Feature
{
    private const int BonusesPerDay = 5;
    private const int FirstCaptainLevel = 3;

    /// <summary>What each adds to a new captain's gold; it grows like all pay.</summary>
    private const int Gold = 20;

    /// <summary>A bonus was won since the harbour was last seen.</summary>
    private bool m_wasWon;

    private DailyBattleState Today => Account.Get<DailyBattleState>().ForDay(GameDates.DayOf(UtcNow));

    protected internal override void EnterHub() => SendState();

    protected internal override void Refresh() => SendState();

    private void SendState()
    {
        if (CaptainCurve.CaptainLevel(Account.Get<ProfileState>().Xp) < FirstCaptainLevel)
            return;
        var left = (uint)Math.Max(0, BonusesPerDay - Today.BattlesWon);
        Send(new DailyBonusState { num_available = left, reset_at = Session.FrameAt(GameDates.StartOfDay(Today.Day + 1)), was_active = m_wasWon });
        m_wasWon = false;
    }

    /// <summary>The gold that a victory adds; none once the day's bonuses are won.</summary>
    public int CountVictory()
    {
        m_wasWon |= Today.BattlesWon < BonusesPerDay;
        return Today.BattlesWon++ < BonusesPerDay ? Gold : 0;
    }
}
