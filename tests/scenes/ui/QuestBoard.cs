/*
 * Runs the quest board from a full book to a locked place. Play sets the stage, then queues named
 * steps: Tell feeds messages to QuestsController, taps act on QuestsDialog, and ThenSee checks
 * both the dialog and the controller's lists. The steps build on one another, since quests claimed
 * or swapped earlier decide which papers are filled later. The same book object is refilled for
 * the new week, and quests come from QuestsInHarbour.Make.
 */
using Zorth.Client.Accounts;
using Zorth.Client.Meta.Quests;
using Zorth.Client.Ui;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Proto;
using Category = Zorth.Data.QuestCategory.Category;

namespace Zorth.Scenes;

/// <summary>The notice board: one quest is done, one new, then a long one, a bare place and a finished week.</summary>
public sealed class QuestBoard : GameScene
{
    /// <summary>
    /// Wraps one progress number in a list for QuestsInHarbour.Make. Quests with several counters,
    /// such as STORY_CAREFUL, call that method directly.
    /// </summary>
    private static Quest Make(uint id, string type, Category category, uint progress,
        ResourceType.Type resource = ResourceType.Type.SC_ITEM, uint amount = 90, string? item = null, Quest.State state = Quest.State.IN_PROGRESS) =>
        QuestsInHarbour.Make(id, type, category, [progress], resource, amount, item, state);

    protected override void Play()
    {
        Listen<QuestsController>();
        Account.Current.IsMapShown = true;
        foreach (var (type, amount) in new[] { (ResourceType.Type.SC_ITEM, 870), (ResourceType.Type.SC_CREW, 630), (ResourceType.Type.HC, 1240) })
            ZorthResources.Set(type, amount);
        Captain.Level = 9;
        // The frame counts are hours times 3600 seconds at 30 frames a second: six hours make
        // 648000.
        var book = new QuestState { next_quest_frame = 6 * 3600 * 30, next_weekly_quest_frame = 81 * 3600 * 30, free_reroll_available = true };
        book.quests.AddRange([
            Make(1, "DAILY_SINK", Category.DAILY_QUEST, 3),
            Make(2, "DAILY_WINS", Category.DAILY_QUEST, 1, amount: 100),
            Make(3, "DAILY_TORPEDO", Category.DAILY_QUEST, 1800, ResourceType.Type.HC, 20, state: Quest.State.NEW),
            Make(5, "WEEKLY_HUNTER_2", Category.WEEKLY_QUEST, 9, item: "BOX_UNCOMMON"),
            Make(6, "WEEKLY_HUNTER_3", Category.WEEKLY_QUEST, 9, item: "BOX_WEEKLY"),
        ]);
        // Looks the paper up anew at each call, so it needs the dialog to be there. Papers count
        // from 1.
        SceneObject Slot(int i) => Dialogs.Find($"QuestsDialog/Board/Papers/Paper{i}")!;
        Then("open the board", () =>
        {
            Tell(book);
            QuestsDialog.Create().Show();
        }, 0.5f);
        // The three dailies fill papers 1 to 3. The weekly quests have their own place under Week
        // and take no paper.
        ThenSee("three quests", () => !Slot(4).Active);
        ThenTap("QuestsDialog/Board/Papers/Paper1/Quest/Claim", 0.8f);
        // Three dailies less the claimed one leave two, so the third paper turns to its waiting
        // face.
        ThenSee("the others move up, one place waits", () => Slot(3).Find("Wait")!.Active && QuestsController.Dailies.Count == 2);
        ThenTap("QuestsDialog/Board/Papers/Paper1/Quest/Swap");
        // The swapped quest leaves the list at once, before a new one is told: two dailies become
        // one.
        ThenSee("one exchange a day", () => !QuestsController.FreeRerollAvailable && QuestsController.Dailies.Count == 1);
        Then("a long quest, and a mark of the week", () =>
        {
            var careful = QuestsInHarbour.Make(8, "STORY_CAREFUL", Category.QUEST, [1, 400, 0], amount: 120);
            Tell(new NewQuest { quest = careful });
            // One daily was left. With these two and the story quest there are four, which is what
            // fills paper 4.
            Tell(new NewDailyQuest { daily = Make(9, "DAILY_GOLD", Category.DAILY_QUEST, 120, ResourceType.Type.HC, 4) });
            Tell(new NewDailyQuest { daily = Make(10, "DAILY_MENDER", Category.DAILY_QUEST, 900, ResourceType.Type.SC_CREW, 60) });
            // Progress is added to what is there, not put in its place: 9 + 3 makes the 12 that
            // WEEKLY_HUNTER_2 asks for.
            Tell(new QuestProgressed { quest_id = 5, progress = 3 });
            Tell(new QuestProgressed { quest_id = 6, progress = 3 });
        });
        ThenSee("each has a place", () => Slot(4).Find("Quest")!.Active);
        ThenTap("QuestsDialog/Board/Week/Quest/Claim/Button");
        ThenSee("one chest is left", () => QuestsController.WeeklyQuests.Count == 1);
        ThenEscape();
        ThenSee("the board is closed", () => !Manager.IsShowingDialog());
        Then("it opens by itself", () => QuestsDialog.Create(true).Show(), 0.5f);
        ThenSee("without exchange", () => !Slot(1).Find("Quest/Swap")!.Active);
        // Does nothing but give the dialog, opened with true, five seconds to close without a tap.
        Then("and goes", () => { }, 5);
        ThenSee("by itself", () => !Manager.IsShowingDialog());
        string Week(string part) => Dialogs.Find("QuestsDialog/Board/Week/Quest/" + part)!.Require<Label>().Text;
        Then("a new week, and a chest of the last", () =>
        {
            // The finished quest of the old week comes together with two unfinished ones, so the
            // dialog has to choose which to name.
            book.quests.Clear();
            book.quests.AddRange([Make(6, "WEEKLY_HUNTER_2", Category.WEEKLY_QUEST, 12, item: "BOX_UNCOMMON"), Make(21, "WEEKLY_VICTOR_1", Category.WEEKLY_QUEST, 0, item: "BOX_COMMON"),
                Make(22, "WEEKLY_VICTOR_3", Category.WEEKLY_QUEST, 0, item: "BOX_WEEKLY")]);
            Tell(book);
            QuestsDialog.Create().Show();
        }, 0.5f);
        ThenSee("all speaks of the last one", () => Week("Words/Name") == Localization.Instance.Get("QUEST_WEEKLY_HUNTER") && Week("Bar/Count") == "12 / 12");
        ThenTap("QuestsDialog/Board/Week/Quest/Claim/Button", 0.8f);
        ThenSee("then of the new one", () => Week("Words/Name") == Localization.Instance.Get("QUEST_WEEKLY_VICTOR") && !Dialogs.Find("QuestsDialog/Board/Week/Quest/Claim")!.Active);
        ThenEscape();
        Then("a new captain's board", () =>
        {
            Captain.Level = 2;
            // An empty state clears the earlier quests, so that at level 2 just the story quest is
            // left beside the locked place.
            Tell(new QuestState());
            Tell(new NewQuest { quest = QuestsInHarbour.Make(23, "STORY_FIRST_GUN", Category.QUEST, [0], amount: 100) });
            QuestsDialog.Create().Show();
        }, 0.5f);
        ThenTap("QuestsDialog/Board/Locked", 0.5f);
        ThenSee("tells when it fills", () => Manager.TopMostDialog is FeatureLockedDialog);
    }
}
