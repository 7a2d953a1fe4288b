/*
 * Plays ten days in a loop, each with a Journey of its own on the same account file, so whatever
 * is to last until tomorrow has to pass through that file. The switch holds what is special to a
 * day, and later days check what earlier ones did: a quest is exchanged, a medal earned and then
 * claimed, a missed day bought back, an event followed until it is gone. Deeds in battle are
 * reported straight to the server's session, while claims and purchases go through the client's
 * controllers and dialogs. In the second case the account file is set back each morning to the
 * bytes read the evening before.
 */
using Zorth.Client.Accounts;
using Zorth.Client.Items;
using Zorth.Client.Meta.Achievements;
using Zorth.Client.Meta.Calendars;
using Zorth.Client.Meta.Events;
using Zorth.Client.Meta.Quests;
using Zorth.Client.Ui;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Practice;
using Zorth.Proto;
using Zorth.Rules.Tables;
using State = Zorth.Proto.Calendar.Entry.State;
using static Zorth.Journeys.Outing;

namespace Zorth.Journeys;

/// <summary>
/// Ten days of a captain who goes to bed each night: quests, the calendar with a missed day, medals, and an event from its announcement to its
/// last prize. The server has its nights too, and some of them it doesn't see coming.
/// </summary>
public sealed class TenDaysJourney : IDisposable
{
    private const ResourceType.Type Pearls = ResourceType.Type.HC;
    private const ResourceType.Type Keys = ResourceType.Type.EVENT_TOKEN;

    /// <summary>
    /// The test framework makes a new instance for each case, so the two cases never share an
    /// account.
    /// </summary>
    private readonly string m_folder = Directory.CreateTempSubdirectory("gullwake").FullName;

    public void Dispose() => Directory.Delete(m_folder, true);

    /// <summary>Does all that a quest asks for, and some more, as the server sees it.</summary>
    private static void Fulfil(Session session, uint quest)
    {
        var tables = session.Server.World.Tables;
        // The id names the quest that this captain holds, its Type the plan in the tables, and
        // Step the part that is due. Each aim is reported with its full count, so what was done
        // before comes on top.
        var held = session.Account.Get<QuestsState>().Quests.Single(held => held.Id == quest);
        foreach (var aim in tables.ObjectivesOf(tables.Quests.First(plan => plan.ID == held.Type), (int)held.Step))
            session.Report(new PlayerAction(aim.Trigger, (int)aim.Count, aim.ConditionValue is { } name ? [name] : []));
    }

    private static void FetchTodaysGift(Journey journey)
    {
        Doors.Open("calendar");
        journey.Until(() => CalendarController.Day(Today)?.state == State.OPENED, "The hatch", 5);
        // Exactly one cell may have its "Today" mark active; Single fails on none or several.
        DialogManager.Instance!.TopMostDialog!.GetAllInChildren<CalendarDay>().Single(cell => cell.Object.Find("Today")!.Active).ClaimDailyReward();
        journey.Loop.Run(0.5);
        // Dialogs about the gift would otherwise lie over those that the day's own steps look for
        // on top.
        DialogManager.Instance.PopAllDialogs();
        Assert.Equal(State.CLAIMED, CalendarController.Day(Today)!.state);
    }

    /// <summary>
    /// Read anew at each call, so it follows the day of the present journey. The calendar's message
    /// must have arrived.
    /// </summary>
    private static int Today => (int)CalendarController.CalendarMsg!.current_day;

    /// <param name="diesAtNight">The server ends without saving anything more.</param>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void SomethingToReturnToEachDay(bool diesAtNight)
    {
        var accountFile = Path.Combine(m_folder, "practice.json");
        // The account as it was last read in the evening. It stays null when the server ends in
        // good order.
        byte[]? kept = null;
        // From the Monday of a week whose event has quests.
        var monday = new MadeUpTime().GetUtcNow();
        // Without quests in this week's event all ten days move on by a week, so they are days 7
        // to 16 instead of 0 to 9.
        var first = WeekendEvent.OfWeek(monday).Mode == null ? 0 : 7;
        // Ids that must outlive a single day: the quest given away on day 1, and the event found
        // on day 3.
        uint exchanged = 0, weekend = 0;
        var sinker = StaticData.Achievements.FirstOrDefault(row => row.IDText == "SINKER")?.ID ?? 12;
        for (var day = 0; day < 10; day++)
        {
            if (day == 2)
                continue;       // ashore
            // The last journey has been disposed by now and may have saved while closing; putting
            // the old bytes back undoes that. Day 0 leaves the loop's body before anything is
            // kept, so its changes always survive.
            if (kept != null)
                File.WriteAllBytes(accountFile, kept);
            using var journey = Begin(accountFile, first + day);
            var session = journey.Server.Realtime.Sessions.Single();
            var wallet = session.Get<Wallet>();
            void Wait(Func<bool> test, string what) => journey.Until(test, what, 10);
            if (day == 0)
            {
                session.Account.Get<ProfileState>().Xp = 30_000;
                session.Account.Get<CaptainLevelState>().PaidLevel = 30;
                wallet.Add(Pearls, 100);
                // All doors open at the next arrival.
                continue;
            }
            Assert.False(Scenes.FindAll<Door>().Single(door => door.To == "calendar").Object.Find("Lock")!.Active);
            FetchTodaysGift(journey);
            Assert.True(QuestsController.FreeRerollAvailable);
            // On day 1 nothing has been exchanged and the id is still 0. From day 3 on this shows
            // that the quest given away stays away after a night.
            Assert.Null(QuestsController.FindQuest(exchanged));
            switch (day)
            {
                case 1:
                    exchanged = QuestsController.Dailies[0].quest_id;
                    QuestsController.Reroll(QuestsController.Dailies[0]);
                    // The old quest goes and another comes, so three dailies mean that the
                    // exchange is complete. Only then is the first of them taken as the one to
                    // fulfil.
                    Wait(() => QuestsController.Dailies.Count == 3, "Another quest");
                    var quest = QuestsController.Dailies[0];
                    Fulfil(session, quest.quest_id);
                    Wait(() => QuestsController.IsClaimable(quest), "The quest's end");
                    DailyQuest.ClaimReward(quest, null);
                    session.Report(new PlayerAction(QuestTrigger.Trigger.DESTROY_SHIP, 12));
                    // Earned but deliberately not claimed, so that day 3 can check that the medal
                    // waited.
                    Wait(() => AchievementsController.GetAchievementStatus(sinker) is { Tier: 1, Claimed: 0 }, "The medal");
                    break;
                case 3:
                    Assert.Equal(1u, AchievementsController.GetAchievementStatus(sinker).Tier);
                    AchievementsController.ClaimAchievement(sinker);
                    // Single demands that just one such event is announced. Its id is kept, since
                    // the later days follow the same event.
                    weekend = EventController.Instance!.Events.Values.Single(e => e.EventID >= 1000 && e.State == EventState.State.ANNOUNCED).EventID;
                    // Yesterday was missed.
                    Assert.Equal(State.UNOPENED_FORCE_VISIBLE, CalendarController.Day(Today - 1)!.state);
                    var pearls = ZorthResources.Get(Pearls);
                    CalendarController.SpendToOpenDay(Today - 1, () => CalendarController.SetDayOpen(Today - 1), false);
                    // The wallet is the server's, so this waits until the price has arrived there.
                    // From 100 pearls it must fall to 95 or less, which leaves room for up to five
                    // that come in meanwhile.
                    Wait(() => wallet[Pearls] <= pearls - 10 + 5, "The price");
                    break;
                case 4:
                    Assert.Equal((1u, 1u), (AchievementsController.GetAchievementStatus(sinker).Tier, AchievementsController.GetAchievementStatus(sinker).Claimed));
                    // Two days back from day 4 is day 2, the one spent ashore and bought
                    // yesterday.
                    Assert.Equal(State.OPENED, CalendarController.Day(Today - 2)!.state);
                    // A copy, because the list may change while frames run between one quest and
                    // the next.
                    foreach (var own in QuestsController.EventQuests.ToArray())
                    {
                        Fulfil(session, own.quest_id);
                        journey.Loop.Run(0.2);
                    }
                    EventDialog.Create(EventController.Instance!.Events[weekend]).Show();
                    for (var i = 0; i < 12; i++)
                    {
                        ((EventDialog)DialogManager.Instance!.FindDialog(dialog => dialog is EventDialog)!).ClaimRewardClicked();
                        // Lets the server answer before the next click. The page is looked up each
                        // time by its type, since a reward may lie on top of it.
                        journey.Loop.Run(0.3);
                    }
                    Wait(() => wallet[Keys] == 18, "All keys");
                    break;
                case 5:
                    Assert.Equal(18, ZorthResources.Get(Keys));
                    // With the 18 from yesterday this makes 40, just what the two prizes below
                    // cost together.
                    wallet.Add(Keys, 22);
                    // The keys were added on the server alone; the client learns of them here,
                    // before it tries to buy.
                    wallet.SendBalances();
                    journey.Loop.Run(0.5);
                    DialogManager.Instance!.PopAllDialogs();
                    var page = EventDialog.Create(EventController.Instance!.Events[weekend]);
                    page.Show();
                    foreach (var prize in new[] { 3, 2 })
                    {
                        page.GetAllInChildren<EventKeyProgressionReward>()[prize].OnClick();
                        ((BoxInfoDialog)DialogManager.Instance.TopMostDialog!).BuyClicked();
                        // The chest is opened over the page, which is there again after it.
                        Wait(() => DialogManager.Instance.TopMostDialog is BoxOpeningDialog, "The chest");
                        var chest = (BoxOpeningDialog)DialogManager.Instance.TopMostDialog!;
                        chest.OpenClicked();
                        Wait(() => chest.Object.Find("Items")!.Children.Count > 0, "What was in it");
                        // The test acts while it waits: each time it is asked, it skips the
                        // rewards on, until the chest is no longer on top.
                        Wait(() =>
                        {
                            chest.Require<RewardTable>().SkipToEnd();
                            return DialogManager.Instance.TopMostDialog != chest;
                        }, "The way on");
                        Assert.Same(page, DialogManager.Instance.TopMostDialog);
                    }
                    // Every key is spent, and the spent ones are what counts towards the great
                    // prize.
                    Assert.Equal((0, 40u), (wallet[Keys], EventController.Instance!.Events[weekend].BigKeyRewardProgress));
                    break;
                case 6:
                    // The first week counts as open although one of its days was missed and bought
                    // later.
                    Assert.Equal(State.OPENED, CalendarController.Week(0)!.state);
                    CalendarController.ClaimWeek(0);
                    break;
                case 7:
                    var ended = EventController.Instance!.Events[weekend];
                    // An event that is over must stay in the list as long as its great prize can
                    // be claimed.
                    Assert.True(ended.State == EventState.State.ENDED && EventController.IsBigRewardReady(ended));
                    var things = session.Account.Get<InventoryState>().Items.Count;
                    EventController.ClaimEventBigKeyReward(ended);
                    Wait(() => session.Account.Get<InventoryState>().Items.Count == things + 1, "The great prize");
                    break;
                case 8:
                    // With the prize taken, the event and its quests are gone. Day 9 has no case
                    // of its own and only goes through the checks common to all days.
                    Assert.DoesNotContain(weekend, EventController.Instance!.Events.Keys);
                    Assert.Empty(QuestsController.EventQuests);
                    break;
            }
            journey.Loop.Run(0.5);
            Assert.Empty(journey.Errors);
            if (!diesAtNight)
                continue;
            // It writes every two seconds.
            journey.Loop.Run(3);
            // Read after more than one writing interval, so the day's deeds are in it. Whatever is
            // saved after this is lost to the next day.
            kept = File.ReadAllBytes(accountFile);
        }
    }
}
