using Zorth.Data;
using Zorth.Proto;
using Zorth.Rules.Tables;
using DayState = Zorth.Proto.Calendar.Entry.State;

namespace Zorth.Practice;

/// <summary>Gives a reward for each day on which the player logs in, and one for each whole week. A missed day can be bought while its week is shown.</summary>
[HubOrder(HubStep.Calendar)]
public sealed class Calendar : Feature
{
    private const int Weeks = 3;
    private const int DaysAWeek = 7;

    /// <summary>The first week that the client shows. Its messages count days and weeks from there.</summary>
    private int m_firstWeek;

    /// <summary>The day that the client was last sent as today.</summary>
    private int m_today;

    private CalendarState State => Account.Get<CalendarState>();

    private int Level => (int)CaptainCurve.CaptainLevel(Account.Get<ProfileState>().Xp);

    private bool IsUnlocked => StaticData.IsUnlocked(Unlock.Bit.CALENDAR, Level);

    /// <summary>The first week to show: the previous one if the player had a calendar then, since its rewards may still be claimed or bought.</summary>
    private int FirstWeek => GameDates.WeekOf(UtcNow) is var week && State.FirstDay < GameDates.DayOf(GameDates.StartOfWeek(week)) ? week - 1 : week;

    private int FirstDay => GameDates.DayOf(GameDates.StartOfWeek(m_firstWeek));

    protected internal override void Start()
    {
        On<OpenCalendarDailyReward>(BuyMissedDay);
        On<ClaimCalendarDailyReward>(message => ClaimDay(message.day));
        On<ClaimCalendarWeeklyReward>(message => ClaimWeek(message.week));
        (m_today, m_firstWeek) = (GameDates.DayOf(UtcNow), FirstWeek);
    }

    protected internal override void EnterHub() => SendDays();

    protected internal override void Refresh() => SendDays();

    private void SendDays()
    {
        m_today = GameDates.DayOf(UtcNow);
        if (IsUnlocked)
        {
            // If the computer's clock was ahead before, the stored first day may be in the future.
            State.FirstDay = Math.Min(State.FirstDay ?? m_today, m_today);
            State.OpenDays.Add(m_today);
        }
        var week = GameDates.WeekOf(UtcNow);
        m_firstWeek = FirstWeek;
        RemovePastDays();
        var message = new Proto.Calendar { first_day = (uint)FirstDay, current_day = (uint)(m_today - FirstDay), unix_epoch = (ulong)UtcNow.ToUnixTimeSeconds() };
        for (var day = FirstDay; day < FirstDay + Weeks * DaysAWeek; day++)
            message.days.Add(Describe(day));
        for (var i = m_firstWeek; i < m_firstWeek + Weeks; i++)
        {
            // Today's entry is sent unopened, so that the client can show how it opens; so is the week that it completes.
            var state = StateOfWeek(i) is DayState.OPENED && i == week && !State.ClaimedDays.Contains(m_today) ? DayState.UNOPENED : StateOfWeek(i);
            message.weeks.Add(new Proto.Calendar.Entry { state = state, reward = LoginCalendar.ForWeek(i) });
        }
        Send(message);
    }

    /// <summary>Removes the days and weeks that aren't shown any more, and gives the rewards that weren't claimed there.</summary>
    private void RemovePastDays()
    {
        var days = State.OpenDays.Where(day => day < FirstDay && !State.ClaimedDays.Contains(day)).Select(day => LoginCalendar.ForDay(day, Level)).ToList();
        var weeks = State.OpenDays.Select(day => GameDates.WeekOf(GameDates.StartOfDay(day))).Distinct().Where(week => week < m_firstWeek && StateOfWeek(week) == DayState.OPENED);
        foreach (var reward in days.Concat(weeks.Select(LoginCalendar.ForWeek)).ToList())
            Get<PlayerInventory>().Give(reward, isClaimed: false);
        if (days.Count > 0)
            Get<Wallet>().SendBalances();
        State.OpenDays.RemoveWhere(day => day < FirstDay);
        State.ClaimedDays.RemoveWhere(day => day < FirstDay);
        State.ClaimedWeeks.RemoveWhere(week => week < m_firstWeek);
    }

    /// <summary>True for days before the player had a calendar.</summary>
    private bool IsBeforeStart(int day) => day < (State.FirstDay ?? m_today);

    private Proto.Calendar.Entry Describe(int day)
    {
        if (IsBeforeStart(day))
            return new Proto.Calendar.Entry { state = DayState.BEFORE_START };
        var reward = LoginCalendar.ForDay(day, Level);
        if (State.ClaimedDays.Contains(day))
            return new Proto.Calendar.Entry { state = DayState.CLAIMED, reward = reward };
        // Sent unopened, so that the client can show how it opens.
        if (day == m_today)
            return new Proto.Calendar.Entry { state = DayState.UNOPENED, reward = reward };
        if (day < m_today)
            return new Proto.Calendar.Entry { state = State.OpenDays.Contains(day) ? DayState.OPENED : DayState.UNOPENED_FORCE_VISIBLE, reward = reward };
        // Of the rewards to come, players see only pearls.
        return reward.resource.type == ResourceType.Type.HC
            ? new Proto.Calendar.Entry { state = DayState.UNOPENED_FORCE_VISIBLE, reward = reward }
            : new Proto.Calendar.Entry { state = DayState.UNOPENED };
    }

    private DayState StateOfWeek(int week)
    {
        if (State.ClaimedWeeks.Contains(week))
            return DayState.CLAIMED;
        var days = Enumerable.Range(GameDates.DayOf(GameDates.StartOfWeek(week)), DaysAWeek).Where(day => !IsBeforeStart(day)).ToList();
        return days.Count > 0 && days.TrueForAll(State.OpenDays.Contains) ? DayState.OPENED : DayState.UNOPENED;
    }

    private void BuyMissedDay(OpenCalendarDailyReward message)
    {
        var day = FirstDay + (int)Math.Min(message.day, Weeks * DaysAWeek);
        // Days can also be opened by watching an advert, but this server has none.
        if (IsUnlocked && day < m_today && !IsBeforeStart(day) && !State.OpenDays.Contains(day) && !message.is_ad_view
            && Get<Wallet>().Pay(ResourceType.Type.HC, StaticData.GetConfigInt("CALENDAR_OPEN_OLD_COST")))
        {
            State.OpenDays.Add(day);
            return;
        }
        Get<Wallet>().SendBalances();
        SendDays();
    }

    private void ClaimDay(uint index)
    {
        var day = FirstDay + (int)Math.Min(index, Weeks * DaysAWeek);
        if (IsUnlocked && State.OpenDays.Contains(day) && State.ClaimedDays.Add(day))
            Get<PlayerInventory>().Give(LoginCalendar.ForDay(day, Level));
        else
            SendDays();
        Get<Wallet>().SendBalances();
    }

    private void ClaimWeek(uint index)
    {
        var week = m_firstWeek + (int)Math.Min(index, Weeks);
        if (IsUnlocked && StateOfWeek(week) == DayState.OPENED && State.ClaimedWeeks.Add(week))
            Get<PlayerInventory>().Give(LoginCalendar.ForWeek(week));
        else
            SendDays();
        Get<Wallet>().SendBalances();
    }
}
