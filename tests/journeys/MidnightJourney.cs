/*
 * Moves the clock of a running practice game over midnights, days and years and compares what the
 * client then shows with what should have ended or begun. The tests prepare the account through
 * journey.Server, shift the time with SetAhead and let frames run so that the client can notice.
 * SetAhead counts from the game's present time, so repeated calls add up. Only the test of a
 * captain who was away needs the temporary folder, because its four journeys follow one another on
 * the same account file.
 */
using Zorth.Client.Accounts;
using Zorth.Client.Meta.Calendars;
using Zorth.Client.Meta.Events;
using Zorth.Client.Meta.Leagues;
using Zorth.Client.Meta.Quests;
using Zorth.Client.Meta.Queues;
using Zorth.Client.Meta.Shops;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Practice;
using Zorth.Proto;
using Zorth.Rules.Quests;
using State = Zorth.Proto.Calendar.Entry.State;

namespace Zorth.Journeys;

/// <summary>The end of a day, a week and an event finds the player before the screens that it changes.</summary>
public sealed class MidnightJourney : IDisposable
{
    /// <summary>
    /// xUnit builds the class anew for each test case, so the two rows of
    /// WhoWasAwayFindsATidyHarbour don't meet in one account file.
    /// </summary>
    private readonly DirectoryInfo m_folder = Directory.CreateTempSubdirectory("gullwake");

    public void Dispose() => m_folder.Delete(true);

    [Fact]
    public void OpenScreensFollowTheClock()
    {
        using var journey = new Journey(frameSeconds: 1 / 30f);
        var time = journey.Loop.Time;
        var monday = time.GetUtcNow().Date;
        // The sum lands on a Saturday only because the game's clock begins on a Monday. If the
        // event of this first week has a Mode, the Saturday of the next week is taken, 12 days on
        // instead of 5.
        var saturday = monday.AddDays(WeekendEvent.OfWeek(time.GetUtcNow()).Mode == null ? 5 : 12);
        // Stops 20 seconds before the midnight that ends the given day, so Saturday gives 23:59:40
        // UTC. The waits of 60 that follow then have the change of day well inside them.
        void SleepUntilNight(DateTime day) => time.SetAhead(day.AddDays(1).AddSeconds(-20) - time.GetUtcNow().UtcDateTime);
        var account = journey.Server.Account;
        account.Get<ProfileState>().IsNamed = true;
        account.Get<ProfileState>().Xp = 30_000;
        account.Get<CaptainLevelState>().PaidLevel = 30;
        time.SetAhead(saturday.AddHours(20) - time.GetUtcNow().UtcDateTime);
        journey.ReachHarbour();
        journey.Loop.Run(2);
        var dialogs = DialogManager.Instance!;

        dialogs.PopAllDialogs();
        SleepUntilNight(saturday);
        Doors.Open("calendar");
        var today = (int)CalendarController.CalendarMsg!.current_day;
        // Looks the cell up afresh at each call, since the mark moves to another one at midnight.
        // Assert.Single also fails if two days are marked at once.
        SceneObject Cell() => Assert.Single(dialogs.TopMostDialog!.GetAllInChildren<CalendarDay>(), cell => cell.Object.Find("Today")!.Active).Object;
        var number = Cell().Find("Today/Number")!.Require<Label>().Text;
        journey.Until(() => CalendarController.CalendarMsg.current_day == today + 1 && CalendarController.Day(today + 1)!.state == State.OPENED, "The next day's gift", 60);
        Assert.NotEqual(number, Cell().Find("Today/Number")!.Require<Label>().Text);

        dialogs.PopAllDialogs();
        SleepUntilNight(saturday.AddDays(1));
        journey.Loop.Run(1);
        var weekend = EventController.Instance!.Events.Values.Single(e => e.EventID >= 1000);
        Assert.Equal(EventState.State.ACTIVE, weekend.State);
        // What is done by then can still be fetched afterwards.
        var done = QuestsController.WeeklyQuests[^1].quest_id;
        // The quest is finished in the server's account, not in the client's list, so the client
        // learns of it only through SendQuests.
        journey.Server.RunLocked(() =>
        {
            var held = account.Get<QuestsState>().Quests.Find(quest => quest.Id == done)!;
            // Steps count from zero: a quest with three steps is put on step 2, and each objective
            // there gets its full count.
            held.Step = (uint)QuestRules.RowOf(held.Type).Steps.Count - 1;
            held.Progress = [.. QuestRules.ObjectivesOf(QuestRules.StepOf(QuestRules.RowOf(held.Type), held.Step)).Select(objective => objective.Count)];
            journey.Server.Realtime.Sessions.Single().Get<Quests>().SendQuests();
        });
        journey.Loop.Run(1);
        Doors.Open("quests", false);
        // A second quest stays unfinished. Its disappearance shows below that the week has
        // changed, while the finished one must still be there to claim.
        var ofLastWeek = QuestsController.WeeklyQuests.First(quest => quest.quest_id != done).quest_id;
        string Left() => dialogs.TopMostDialog!.Object.Find("Board/Week/Quest/Words/Left")!.Require<Label>().Text;
        var before = Left();
        // Covers the quest dialog on purpose: both the visible page and the one beneath it have to
        // follow the change.
        EventDialog.Create(weekend).Show();
        journey.Until(() => QuestsController.FindQuest(ofLastWeek) == null && weekend.State == EventState.State.ENDED, "The next week", 60);
        journey.Loop.Run(0.2);
        Assert.Contains(QuestsController.WeeklyQuests, quest => quest.quest_id == done && QuestsController.IsClaimable(quest));
        var page = Assert.IsType<EventDialog>(dialogs.TopMostDialog).Object;
        Assert.True(page.Find("Top/Row/Timer/Over")!.Active && !page.Find("Page/Right/Foot/Battle")!.Active);
        // The season may have ended too.
        while (dialogs.TopMostDialog is not (null or QuestsDialog))
        {
            // Closes what lies above the quest dialog, because Left reads from the topmost one.
            dialogs.PopDialog();
            journey.Loop.Run(0.5);
        }
        Assert.NotEqual(before, Left());
        Assert.Empty(journey.Errors);
    }

    /// <summary>On each day there is something that a young captain can play; for the youngest it isn't each against all.</summary>
    [Theory]
    [InlineData(600, 4, "CASUAL CASUAL DEATHMATCH CASUAL CASUAL CONTROL FLAG")]
    [InlineData(900, 5, "FFA CASUAL DEATHMATCH FFA CASUAL CONTROL FLAG")]
    public void TheOpenBattleMenuFollowsTheDays(uint xp, uint level, string battles)
    {
        using var journey = new Journey(frameSeconds: 1 / 30f);
        var (time, captain) = (journey.Loop.Time, journey.Server.Account.Get<ProfileState>());
        (captain.IsNamed, captain.Xp, journey.Server.Account.Get<CaptainLevelState>().PaidLevel) = (true, xp, level);
        // Together with IsNamed this settles in advance what a new captain would be asked.
        Preferences.Set("orvex.terms", Orvex.TosDialog.Version);
        journey.ReachHarbour();
        journey.Loop.Run(1);
        DialogManager.Instance!.PopAllDialogs();
        Doors.Open("battle-menu");
        journey.Loop.Run(1);
        var seen = new List<string>();
        for (var day = 0; day < 7; day++)
        {
            // Takes the part after the last underscore of each active entry. Two active entries
            // would give "FFA CASUAL" as one item and none an empty one, so the comparison also
            // demands exactly one battle a day.
            seen.Add(string.Join(' ', Scenes.FindAll<BattleMenuEntryEvent>(true).Where(entry => entry.Object.Active).Select(entry => entry.Event!.ClientData.event_name.Split('_')[^1])));
            // The menu stays open and isn't opened again, so it has to renew its entries by
            // itself.
            time.SetAhead(TimeSpan.FromDays(1));
            journey.Loop.Run(1);
        }
        Assert.Equal(battles.Split(' '), seen);
        Assert.Empty(journey.Errors);
    }

    /// <summary>
    /// The days pass in one leap, so the client gets no frame at the moment when a sale or an offer
    /// ends. The start is reckoned by weeks: from week 5, 5 | 3 is 7, and 40 hours before week 8
    /// begins is the Saturday of week 7.
    /// </summary>
    [Fact]
    public void WhatEndedWhileTheMachineSleptIsOver()
    {
        using var journey = new Journey(frameSeconds: 1 / 30f);
        var (time, account) = (journey.Loop.Time, journey.Server.Account);
        account.Get<ProfileState>().IsNamed = true;
        (account.Get<ProfileState>().Xp, account.Get<CaptainLevelState>().PaidLevel) = (30_000, 30);
        // The last Saturday of four weeks.
        time.SetAhead(GameDates.StartOfWeek((GameDates.WeekOf(time.GetUtcNow()) | 3) + 1).AddHours(-40) - time.GetUtcNow());
        journey.ReachHarbour();
        journey.Loop.Run(2);
        Assert.NotNull(IAPSaleController.IAPSale);
        var ends = OfferController.Instance!.TargetedOffers.Select(offer => offer.expiration_timestamp).ToList();
        // Without this the check for expired offers below would pass on an empty list.
        Assert.True(ends.Count > 0, "No offers to end");

        time.SetAhead(TimeSpan.FromDays(5));
        journey.Loop.Run(1);
        Assert.Null(IAPSaleController.IAPSale);
        Assert.DoesNotContain(OfferController.Instance!.TargetedOffers, offer => offer.expiration_timestamp <= time.GetUtcNow().ToUnixTimeSeconds());
        Assert.Empty(journey.Errors);
    }

    /// <summary>The machine began in another year and finds the right one: more frames pass at once than a signed number can count.</summary>
    [Fact]
    public void AClockPutRightByYearsDoesNotStopTheHarbour()
    {
        using var journey = new Journey(frameSeconds: 1 / 30f);
        journey.Loop.Time.SetAhead(TimeSpan.FromDays(-900));
        journey.Server.Account.Get<ProfileState>().IsNamed = true;
        journey.ReachHarbour();
        // 900 days are 77,760,000 seconds, at 30 frames a second 2,332,800,000 frames, which is
        // more than the 2,147,483,647 that an int holds.
        journey.Loop.Time.SetAhead(TimeSpan.FromDays(900));
        journey.Loop.Run(1);
        Assert.Empty(journey.Errors);
    }

    /// <summary>Of the days that passed only what still matters is told.</summary>
    [Theory]
    [InlineData(3, "CalendarDialog")]
    [InlineData(16, "SeasonRewardDialog NewSeasonDialog CalendarDialog")]
    public void WhoWasAwayFindsATidyHarbour(int days, string opens)
    {
        var file = Path.Combine(m_folder.FullName, "practice.json");
        // The block ends this journey before the next one opens the same file, which is how the
        // experience and level set here are passed on.
        using (var first = Outing.Begin(file))
        {
            first.Server.Account.Get<ProfileState>().Xp = 30_000;
            first.Server.Account.Get<CaptainLevelState>().PaidLevel = 30;
        }
        // Each journey begins with settings of its own.
        string[] settings = ["seasons.seen", "seasons.result"];
        string[] kept;
        using (Outing.Begin(file, 1))
            kept = [.. settings.Select(name => Preferences.GetString(name))];
        // Reads kept when it is called, not when it is declared, so the second return starts with
        // the settings that the first one left. The last visit was on day 1, so 3 days away means
        // day 4.
        Journey Return()
        {
            var journey = new Journey(file, frameSeconds: 1 / 30f);
            Preferences.Set("orvex.terms", Orvex.TosDialog.Version);
            foreach (var (name, value) in settings.Zip(kept).Where(setting => setting.Second.Length > 0))
                Preferences.Set(name, value);
            journey.Loop.Time.SetAhead(TimeSpan.FromDays(1 + days));
            journey.ReachHarbour();
            return journey;
        }
        // Who closes the game at the first greeting finds all of them next time.
        using (Return())
            kept = [.. settings.Select(name => Preferences.GetString(name))];
        using var journey = Return();
        journey.Loop.Run(4);
        var seen = new List<string>();
        // The limit of 9 ends the loop if a dialog keeps coming back; the comparison then fails
        // and shows the names in their order.
        while (DialogManager.Instance!.TopMostDialog is { } top && seen.Count < 9)
        {
            seen.Add(top.Object.Name);
            DialogManager.Instance.CloseCurrent();
            journey.Loop.Run(1);
        }
        Assert.Equal(opens, string.Join(" ", seen));
    }
}
