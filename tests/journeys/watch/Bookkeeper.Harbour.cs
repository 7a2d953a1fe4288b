/*
 * Reads the harbour's labels, bars and badges and compares them with the practice server's state,
 * and checks that nothing outlives its time. CheckSigns finds the hub, makes sure that its signs
 * can be relied on, and then calls the checks for bars, quest lines, badges and post, which need
 * m_hub to be set. CheckClocks stands apart from the view and asks the client's controllers for
 * their end times. A sign that is hidden is mostly skipped instead of counted as wrong.
 */
using Zorth.Client.Accounts;
using Zorth.Client.Meta.Calendars;
using Zorth.Client.Meta.Leagues;
using Zorth.Client.Meta.Shops;
using Zorth.Client.Net;
using Zorth.Client.Ui;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Practice;
using Zorth.Rules.Quests;
using Zorth.Rules.Tables;

namespace Zorth.Journeys;

// The numbers, badges and clocks that the player reads in the harbour.
public sealed partial class Bookkeeper
{
    /// <summary>Seconds that something may stay after its time.</summary>
    private const double Overdue = 3;

    /// <summary>
    /// Takes the digits and drops the rest, so separators don't matter: "1,234" gives 1234. No
    /// label or no digit gives 0, and a sign or a decimal point is lost.
    /// </summary>
    private static int ReadNumber(Label? label)
    {
        var number = 0;
        foreach (var letter in label?.Text ?? "")
        {
            if (char.IsAsciiDigit(letter))
                number = number * 10 + letter - '0';
        }
        return number;
    }

    /// <summary>
    /// Null when the label is missing or hidden, by which the callers skip their comparison.
    /// </summary>
    private Label? LabelAt(string path) => m_hub!.Find(path) is { ActiveInScene: true } o ? o.Get<Label>() : null;

    /// <summary>Null while something hides what it hangs on.</summary>
    private int? Badge(string path) => m_hub!.Find(path) is not { Parent.ActiveInScene: true } badge ? null : badge.Active ? ReadNumber(badge.GetInChildren<Label>()) : 0;

    private void CheckSigns()
    {
        if (!m_hub.IsAlive())
            m_hub = Scenes.FindOne<HubViewsController>()?.Object;
        // Only a visible harbour outside the tutorial is compared, and only when none of the books
        // is untold.
        if (m_hub?.Find("Harbour") is not { ActiveInScene: true } || Array.Exists(m_books, book => book.IsUntold) || Client.Accounts.Account.Current.IsInTutorial)
            return;
        var profile = Held.Get<Practice.ProfileState>();
        var level = CaptainCurve.CaptainLevel(profile.Xp);
        if (LabelAt("Harbour/TopBar/Captain/Level/Label") is { } shownLevel)
            Compare("The captain's level", ReadNumber(shownLevel), (int)level);
        // At the highest level there is no next one to count towards, so neither text nor bar is
        // compared.
        if (LabelAt("Harbour/TopBar/Captain/Xp/Text") is { } xp && !CaptainCurve.IsCaptainMaxLevel(level))
        {
            var (now, most) = (CaptainCurve.CaptainXP(profile.Xp, level), CaptainCurve.CaptainXPMax(level));
            Compare("The captain's experience", xp.Text, $"{StringUtils.ToStringWithThousandSeparators(now)} / {StringUtils.ToStringWithThousandSeparators(most)}", Counting);
            var bar = m_hub!.Find("Harbour/TopBar/Captain/Xp/Inner")!;
            // The bar's filling is the width of its mask: with 250 of 1000 it should cover 0.25 of
            // the bar, give or take 0.03.
            CompareNearly("The captain's bar", bar.Find("Mask")!.Rect.Width / bar.Rect.Width, now / (double)most, 0.03, Counting);
        }
        if (LabelAt("Harbour/TopBar/Captain/Names/Name") is { } name)
            Compare("The captain's name", name.Text, profile.Name);
        // The greater of both equals the paid level unless the captain has risen above it. Level 7
        // with 6 paid is a difference, level 6 with 7 paid is none.
        Compare("The level that was paid", Math.Max(level, Held.Get<CaptainLevelState>().PaidLevel), Held.Get<CaptainLevelState>().PaidLevel, Overdue);
        if (!DialogManager.Instance!.IsShowingDialog())
        {
            CheckBar("Gold", ResourceType.Type.SC_ITEM);
            CheckBar("Sugar", ResourceType.Type.SC_CREW);
            CheckBar("Pearls", ResourceType.Type.HC);
        }
        CheckQuestLines();
        CheckBadges((int)level);
        CheckPost();
    }

    private void CheckBar(string bar, ResourceType.Type type)
    {
        // A currency without an entry in the wallet counts as 0.
        if (LabelAt($"Harbour/TopRight/{bar}/Amount") is { } amount)
            Compare(bar, ReadNumber(amount), Held.Get<WalletState>().Amounts.GetValueOrDefault(type), Counting);
    }

    private void CheckQuestLines()
    {
        // Quests of events are left out.
        var done = Held.Get<QuestsState>().Quests.Count(quest => quest is { IsClaimed: false, Event: 0 } && IsDone(quest));
        var lines = m_hub!.Find("Harbour/Quests/Body/Lines")!.Children.Where(line => line.ActiveInScene).ToList();
        // The harbour has room for three, so with five done quests three lines with "Collect" are
        // expected.
        Compare("Quests to collect beside the harbour", lines.Count(line => line.Find("Collect") is { Active: true }), Math.Min(done, 3));
    }

    /// <summary>
    /// Steps count from 0, so of three steps number 2 is the last. A quest whose earlier step is
    /// reached isn't done yet.
    /// </summary>
    private static bool IsDone(PlayerQuest quest)
    {
        var row = QuestRules.RowOf(quest.Type);
        var step = QuestRules.StepOf(row, quest.Step);
        return quest.Step + 1 >= row.Steps.Count && QuestRules.IsReached(quest.Progress, step, QuestRules.ObjectivesOf(step));
    }

    private void CheckBadges(int level)
    {
        var roster = Held.Get<CrewState>();
        // Below the open chat the doors rest.
        if (StaticData.IsUnlocked(Unlock.Bit.TALENTS, level) && m_hub!.Find("Harbour/BottomMiddleButtons/CrewButton") is { ActiveInScene: true } door)
            Compare("The training at the crew's door", door.Find("Progress")!.Active, roster.Training != null, 2);

        var days = Held.Get<CalendarState>();
        // Open days whose gift is not yet taken; none count before the calendar is unlocked.
        var waiting = StaticData.IsUnlocked(Unlock.Bit.CALENDAR, level) ? days.OpenDays.Count(day => !days.ClaimedDays.Contains(day)) : 0;
        // A week that is whole counts as one more, once today's hatch has opened.
        var whole = days.OpenDays.Select(day => (day + 3) / 7).Distinct()
            .Count(week => !days.ClaimedWeeks.Contains(week - 1) && Enumerable.Range(week * 7 - 3, 7).All(day => day < days.FirstDay || days.OpenDays.Contains(day)));
        // By (day + 3) / 7 week 2 holds the days 11 to 17, and ClaimedWeeks knows it as 1. Days
        // before the player's first one don't keep a week from being whole.
        var shown = Badge("Harbour/BottomMiddleButtons/CalendarButton/New");
        // With 2 gifts waiting and 1 whole week, 2 and 3 are both right. A hidden badge is null,
        // for which both comparisons are false, so it raises no fault.
        Deny("The calendar's badge", shown < waiting || shown > waiting + whole ? $"it shows {shown}, and {waiting} gifts wait" : null);

        var deeds = Held.Get<AchievementState>();
        var medals = 0;
        foreach (var (id, progress) in deeds.Progress)
        {
            // The highest tier that the progress reaches. With tiers at 10, 40 and 100 and a
            // progress of 50 this is the second; if only the first was claimed, the badge counts
            // one medal, and no more than one for each achievement.
            var tier = StaticData.Achievements.Where(row => row.ID == id && row.Requirement <= progress).MaxBy(row => row.Tier);
            if (tier is { Status: AchievementRow.AchievementStatus.ENABLED } && tier.Tier > deeds.Claimed.GetValueOrDefault(id))
                medals++;
        }
        if (Badge("Harbour/Quests/Body/Achievements/New") is { } shownMedals)
            Compare("The medals' badge", shownMedals, medals);
    }

    /// <summary>What ends by the clock has ended, and what begins by it is there.</summary>
    private void CheckClocks()
    {
        // Two clocks are in use: the server's time of day for its own state, and the connection
        // for times that the client holds as frames, where less than 0 seconds means past.
        var (now, line) = (Journey.Server.Clock.GetUtcNow(), RealtimeConnection.Instance!);
        var roster = Held.Get<CrewState>();
        Deny("The training", roster.Training != null && roster.TrainingEnds < now ? "it goes on after its end" : null, Overdue);
        // Both sides are day numbers; the client's is its first day plus the index of today.
        // Without a calendar it counts as 0.
        Compare("The calendar's day", CalendarController.CalendarMsg is { } days ? (int)(days.first_day + days.current_day) : 0, GameDates.DayOf(now), Overdue);
        foreach (var e in EventController.Instance!.Events.Values)
            Deny("An event", line.SecondsTo(e.StateEndFrame) < 0 ? $"{e.ClientData.event_name} is over and still there" : null, Overdue);
        foreach (var offer in OfferController.Instance!.TargetedOffers)
            Deny("An offer", line.SecondsTo(offer.expires_at) < 0 ? $"{offer.client_data.name} is over and still there" : null, Overdue);
        Deny("The market", ShopController.Shop is { } shop && line.SecondsTo(shop.expiration_time) < 0 ? "its goods are over and still there" : null, Overdue);
        // What runs by the calendar's clock, which a machine's sleep sets ahead.
        Deny("The market's goods", Held.Get<MarketState>() is { Goods.Count: > 0 } load && load.Until < now ? "they are over and still there" : null, Overdue);
        foreach (var chest in ShopController.Gacha?.gachas ?? [])
            Deny($"Chest {chest.id}", FindWrongTime(chest, now), Overdue);
        // While no time is set for the next quest there is nothing to be late.
        Deny("The next quest", QuestsController.NextDailyQuestFrame is { } daily && line.SecondsTo(daily) < 0 ? "it is due and doesn't come" : null, Overdue);
        Deny("The quests of the week", QuestsController.NextWeeklyQuestFrame is { } weekly && line.SecondsTo(weekly) < 0 ? "they are due and don't come" : null, Overdue);
        // In the hours between two seasons the last one stays.
        var isOver = SeasonController.Instance?.ActiveSeason is { } season && line.SecondsTo(season.end_time) < 0;
        // An ended season is a fault only when another one runs at this time. Without one,
        // SeasonAt gives null and the comparison is false.
        Deny("The season", isOver && GameDates.SeasonAt(now)?.End > now ? "it is over and still runs" : null, Overdue);
    }

    /// <summary>Each waits for its own time, and no longer.</summary>
    private string? FindWrongTime(Proto.Gacha chest, DateTimeOffset now)
    {
        // A chest that can be had has nothing left to wait, so the test for too long a wait can't
        // strike it.
        var (wait, left) = (Journey.Server.World.Tables.Gachas.First(plan => plan.ID == chest.id).Wait, chest.available ? 0 : RealtimeConnection.Instance!.SecondsTo(chest.available_at));
        // A chest without an entry has the earliest date there is, and so is due.
        var isDue = Held.Get<GachaShopState>().NextAvailable.GetValueOrDefault(chest.id) <= now;
        // First whether it can be had just when it is due, then whether its wait is too long: with
        // a wait of 3600, 3602 seconds left are accepted and 3604 are not.
        return isDue != chest.available ? $"it {(isDue ? "is due and can't be had" : "can be had before its time")}" : left > wait + Overdue ? $"it comes in {left:0} s, and takes {wait}" : null;
    }
}
