using Zorth.Proto;
using Zorth.Rules.Tables;

namespace Zorth.Practice;

/// <summary>Adds a bonus to the first victories of each day, and sends the client how many are left.</summary>
[HubOrder(HubStep.DailyBonus)]
public sealed class DailyBonus : Feature
{
    private const int BonusesPerDay = 5;

    /// <summary>The captain level from which on the client shows the bonus.</summary>
    private const int FirstCaptainLevel = 3;

    /// <summary>The gold of one bonus, before it grows with the captain's level like all rewards.</summary>
    private const int Gold = 20;

    /// <summary>Whether a bonus was won since the player was last in the harbour.</summary>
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

    /// <summary>Counts a victory and returns its bonus in gold; 0 once the day's bonuses are used up.</summary>
    public int CountVictory()
    {
        m_wasWon |= Today.BattlesWon < BonusesPerDay;
        return Today.BattlesWon++ < BonusesPerDay ? Gold : 0;
    }
}
