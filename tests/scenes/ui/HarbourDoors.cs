/*
 * Walks through the harbour's main screen and checks that its doors, badges, labels and side bar
 * follow what the server and the captain's level tell them. Play first sets up controllers,
 * resources and two ships, then puts the hub in the scene, and after that lists its steps. Tell
 * hands over the messages, and the checks read the objects of the hub. The steps build on each
 * other: the event that ends is the one announced at the start, and the level that drops to 1 has
 * to rise again before the lock can go.
 */
using Zorth.Client.Accounts;
using Zorth.Client.Items;
using Zorth.Client.Meta.Achievements;
using Zorth.Client.Meta.Calendars;
using Zorth.Client.Meta.Crews;
using Zorth.Client.Meta.Events;
using Zorth.Client.Net;
using Zorth.Client.Ui;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Prices;
using Zorth.Rules.Tables;

namespace Zorth.Scenes;

/// <summary>The harbour's screen with its doors, what waits, and the side bar.</summary>
public sealed class HarbourDoors : GameScene
{
    protected override void Play()
    {
        Connect();
        // They have been looked at today.
        ZorthPrefs.SetInt("CALENDAR.LAST_SEEN_DAY", 4365);
        // The day is taken from the clock here, while the calendar's day above is a fixed number
        // that has to equal first_day in the calendar told below.
        ZorthPrefs.SetInt("last_login_day", DateUtil.LocalDay());
        var world = SceneObject.Create("Instance");
        var inventory = world.AddComponent<InventoryController>();
        world.AddComponent<CrewController>();
        Listen<EventController>();
        Listen<QuestsController>();
        Listen<CalendarController>();
        Listen<AchievementsController>();
        Listen<DailyBonusController>();
        // An enum lists a value once for each of its names; Distinct keeps one of each.
        foreach (var type in Enum.GetValues<ResourceType.Type>().Distinct())
            ZorthResources.Set(type, 12870);
        (Captain.Level, Captain.XP) = (17, 7820);
        var owned = new Inventory { slots = 60 };
        owned.items.Add(new Item { transient_id = 1, type = BaseItemRow.GetRow<BaseItemRow>("SHIP_SHOOTER")!.ID, context = 0, index = -2 });
        // The same ship as the first, but with experience and in context 1. That makes its gear
        // score the higher one, which the check of the ship's power relies on.
        owned.items.Add(new Item { transient_id = 2, type = BaseItemRow.GetRow<BaseItemRow>("SHIP_SHOOTER")!.ID, xp = 9, context = 1, index = -2 });
        inventory.Receive(owned);
        // It has a canvas of its own, and dialogs of its own in it.
        Dialogs.Parent!.DestroyNow();
        var hub = Content.Load<SceneObject>("Hub")!.CopyDetached();
        Engine.Scenes.Add(hub);
        // These wait for the map.
        hub.Find("Harbour/Ship")!.Active = hub.Find("Harbour/TopBar")!.Active = false;
        // The map counts as shown before the messages come. They are told in one step, which then
        // leaves two seconds for the screen to settle.
        Then("what waits", () =>
        {
            Account.Current.IsMapShown = true;
            Tell(WeekendEvents.MakeEvent());
            Tell(new EventBigKeyRewardProgress { event_id = 1003, progress = 44 });
            // Times are given in frames, 30 to a second, so this is nine hours.
            Tell(new DailyBonusState { num_available = 2, was_active = true, reset_at = 30 * 9 * 3600 });
            var medals = new AchievementData();
            medals.achievements.Add(new Proto.Achievement { id = 12, level = 2, progress = 60 });
            Tell(medals);
            var days = new Proto.Calendar { first_day = 4365 };
            days.days.Add(new Proto.Calendar.Entry { state = Proto.Calendar.Entry.State.UNOPENED });
            Tell(days);
            var book = new QuestState { next_quest_frame = 9 * 3600 * 30 };
            book.quests.AddRange([
                QuestsInHarbour.Make(1, "DAILY_WINS", QuestCategory.Category.DAILY_QUEST, [1], amount: 100),
                QuestsInHarbour.Make(2, "DAILY_SINK", QuestCategory.Category.DAILY_QUEST, [3]),
                QuestsInHarbour.Make(3, "DAILY_TORPEDO", QuestCategory.Category.DAILY_QUEST, [1800], ResourceType.Type.HC, 20),
            ]);
            Tell(book);
        }, 2);
        ThenSee("each has its badge", () => hub.Find("Harbour/BottomMiddleButtons/CalendarButton/New")!.Active && hub.Find("Harbour/Todo")!.Children.Count == 2);
        // Reads the label anew at each call, since the same question is asked again once the event
        // is over.
        string Battle() => hub.Find("Harbour/BottomRight/Mode/Text")!.Require<Label>().Text;
        ThenSee("today's battle is named", () => Battle() == Localization.Instance.Get("MT_TIDE_OF_KEYS"));
        var training = hub.Find("Harbour/BottomMiddleButtons/CrewButton/Progress")!;
        Then("the engineer has learned most", () =>
        {
            // The engineer is at level 3, so the time is that of the row for level 4. A quarter of
            // it is set as still to come: if it were 3600 seconds, 3600 * 30 / 4 = 27000 frames,
            // or 900 seconds, would be left.
            var seconds = CrewController.GetTrainingTime(CrewTrainingCosts.LevelRow(20, 4)!);
            Tell(new Proto.Crew { members = { new CrewMember { id = 20, level = 3, training_finishes_at = RealtimeConnection.Instance!.Frame.Id + (uint)seconds * 30 / 4 } } });
        }, 1.2f);
        // It counts once a second.
        bool TellsTime() => training.Active && Enumerable.Range(CrewController.TrainingTimeRemaining(), 2).Any(left =>
            training.Find("Time")!.Require<Label>().Text == StringUtils.DurationToString(left, 24, true));
        // The label may be up to a second behind the controller, so two values will do: with 89
        // seconds remaining, the text for 89 or for 90 passes.
        ThenSee("the crew's door tells how long it takes", TellsTime);
        // With a quarter of the time to go, three quarters have passed, and the mask is 0.75 of
        // the bar's width. The margin allows for the time that the steps take.
        ThenSee("a quarter of its bar is left", () => MathF.Abs(training.Find("Bar/Mask")!.Rect.Width / training.Find("Bar")!.Rect.Width - 0.75f) < 0.03f);
        // Ninety seconds from now, or 2700 frames. The wait is longer than one second, so that the
        // label has counted at least once since.
        Then("it is shortened", () => Tell(new CrewTraining { crew_member_id = 20, finishes_at = RealtimeConnection.Instance!.Frame.Id + 90 * 30 }), 1.2f);
        ThenSee("the door tells that", TellsTime);
        // The harbour is inactive while the message comes and is switched on again afterwards. So
        // the entry and the battle's name have to be right on return, even though the change came
        // while they were hidden.
        Then("the event ends behind another screen", () =>
        {
            hub.Find("Harbour")!.Active = false;
            Tell(new UpdateEvent { event_id = 1003, state = EventState.State.ENDED, state_end_frame = 30 * 90_000 });
            hub.Find("Harbour")!.Active = true;
        });
        ThenSee("that is over", () => hub.GetInChildren<EventTodoEntry>()!.Object.Find("Over")!.Active && Battle() == Localization.Instance.Get("MI_TEAM_BATTLE"));
        // The ship was switched off at the start, so its label can't be checked before this.
        Then("see the ship's power", () => hub.Find("Harbour/Ship")!.Active = true);
        Then("take a better ship", () => inventory.ActiveShip = 1);
        // The first half makes sure that the two scores differ. Otherwise a label that still
        // showed the old ship would pass.
        ThenSee("hers is shown", () => inventory.GetGearScore(1) > inventory.GetGearScore(0)
            && hub.Find("Harbour/Ship/Head/Power")!.Require<Label>().Text == StringUtils.ToStringWithThousandSeparators(inventory.GetGearScore(1)));
        Then("more", () => Tap(hub.Find("Harbour/SideButton/Open")!), 0.6f);
        ThenSee("the side bar is open", () => hub.Find("Side/Panel")!.Active);
        Then("beside it", () => Tap(hub.Find("Side/Panel/Close")!), 0.6f);
        ThenSee("it is closed", () => !hub.Find("Side/Panel")!.Active);
        Then("long ago", () => Captain.Level = 1);
        // The new level was set in the step before; the event is raised by hand here, and the
        // doors answer to that.
        Then("they hear of it", () => Captain.OnCaptainLevelChanged.Invoke(), 0.3f);
        ThenSee("the calendar is locked", () => hub.Find("Harbour/BottomMiddleButtons/CalendarButton/Lock")!.Active);
        Then("and the crew too", () => Tap(hub.Find("Harbour/BottomMiddleButtons/CrewButton")!), 0.5f);
        ThenSee("which is told", () => DialogManager.Instance!.TopMostDialog is FeatureLockedDialog);
        // The dialog has to go before the level rises, or it would lie over the lock's animation.
        Then("read", () => DialogManager.Instance!.PopDialog());
        Then("and risen again", () =>
        {
            Captain.Level = 17;
            Captain.OnCaptainLevelChanged.Invoke();
        }, 0.9f);
        // Does nothing but let time pass. With the steps on either side, the lock gets 0.9 + 0.35
        // + 0.6 = 1.85 seconds before it is checked.
        Then("the lock falls", () => { }, 0.35f);
        Then("its picture pops up", () => { }, 0.6f);
        ThenSee("it opens", () => !hub.Find("Harbour/BottomMiddleButtons/CalendarButton/Lock")!.Active);
        Then("a quest is done", () => Tell(new QuestComplete { quest_id = 2 }), 0.8f);
        Then("what is locked", () => FeatureLockedDialog.Create().PrepareGuilds().Show(), 0.5f);
    }
}
