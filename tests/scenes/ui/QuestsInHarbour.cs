/*
 * Runs the harbour's quest panel through finishing and collecting, up to a reward that finds no
 * room. Play adds the panel before any quest is told, then tells a book and taps the first line,
 * where finished quests come to stand. Each collected quest shifts the lines below it, so later
 * checks depend on the earlier taps. Make builds quest messages for this scene and for QuestBoard.
 */
using Zorth.Client.Accounts;
using Zorth.Client.Items;
using Zorth.Client.Ui;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Prices;
using Zorth.Rules.Tables;
using Category = Zorth.Data.QuestCategory.Category;

namespace Zorth.Scenes;

/// <summary>The harbour's panel of quests: one is done and collected, others go on.</summary>
public sealed class QuestsInHarbour : GameScene
{
    /// <summary>
    /// The type must match exactly one row of StaticData.Quests, or Single throws. The category is
    /// taken as given and not compared with that row.
    /// </summary>
    internal static Quest Make(uint id, string type, Category category, uint[] progress,
        ResourceType.Type resource = ResourceType.Type.SC_ITEM, uint amount = 90, string? item = null, Quest.State state = Quest.State.IN_PROGRESS)
    {
        var quest = new Quest { quest_id = id, quest_type_id = StaticData.Quests.Single(row => row.TextID == type).ID, category = category, state = state };
        quest.progress.AddRange(progress);
        // An item name wins: resource and amount are then left unused. Without one the reward is
        // that amount of the resource.
        quest.reward.Add(item == null ? new Reward { resource = new Proto.Resource { type = resource, amount = amount } } : new Reward { item_id = BaseItemRow.GetRow<BaseItemRow>(item)!.ID });
        return quest;
    }

    protected override void Play()
    {
        Listen<QuestsController>();
        ZorthResources.Set(ResourceType.Type.SC_ITEM, 870);
        Captain.Level = 9;
        var book = new QuestState { next_quest_frame = 9 * 3600 * 30 };
        book.quests.AddRange([
            Make(1, "DAILY_WINS", Category.DAILY_QUEST, [1], amount: 100),
            Make(2, "DAILY_SINK", Category.DAILY_QUEST, [3]),
            Make(3, "DAILY_TORPEDO", Category.DAILY_QUEST, [1800], ResourceType.Type.HC, 20),
            Make(4, "WEEKLY_HUNTER_1", Category.WEEKLY_QUEST, [3], item: "BOX_COMMON"),
            Make(5, "WEEKLY_HUNTER_2", Category.WEEKLY_QUEST, [3], item: "BOX_UNCOMMON"),
        ]);
        var panel = Add("QuestPanel");
        panel.Rect.AnchoredPosition = new System.Numerics.Vector2(0, 300);
        // Reads the label when a check runs, so it tells what the line shows at that moment.
        string Shown(int line) => panel.Find($"Body/Lines/Line{line}/Name")!.Require<Label>().Text;
        ThenSee("an empty book shows nothing", () => !panel.Find("Body")!.Active);
        Then("the quests come", () => Tell(book));
        // DAILY_SINK was second in the book and is the finished one, so it has to be moved to the
        // front.
        ThenSee("what is done stands first", () => Shown(1) == Localization.Instance.Get("QUEST_DAILY_SINK") && panel.Find("Body/Lines/Line1/Done")!.Active);
        Then("collect it", () => Tap(panel.Find("Body/Lines/Line1")!));
        ThenSee("the weekly one moves up", () => QuestsController.FindQuest(2) == null && Shown(3) == Localization.Instance.Get("QUEST_WEEKLY_HUNTER"));
        // Adds to the count: DAILY_WINS had 1 and is done with 2.
        Then("another battle is won", () => Tell(new QuestProgressed { quest_id = 1, progress = 1 }));
        ThenSee("that one is done too", () => panel.Find("Body/Lines/Line1/Done")!.Active);
        Then("collect it, and the weekly one is done while the store room is full", () =>
        {
            // Collected before the store room is filled below, so this reward doesn't meet the
            // full inventory.
            Tap(panel.Find("Body/Lines/Line1")!);
            var box = BaseItemRow.GetRow<BaseItemRow>("BOX_COMMON")!.ID;
            var owned = new Inventory { slots = (uint)GridRows.FirstSlots };
            // As many boxes as there are slots, with indexes from 0 and ids from 1, leave no slot
            // free. They are the same kind as the reward of quest 4, and still it finds no place.
            owned.items.AddRange(Enumerable.Range(0, GridRows.FirstSlots).Select(i => new Item { transient_id = (uint)i + 1, type = box, context = -1, index = i }));
            Listen<InventoryController>().Receive(owned);
            Tell(new QuestProgressed { quest_id = 4, progress = 100 });
        });
        Then("collect that", () => Tap(panel.Find("Body/Lines/Line1")!), 0.5f);
        ThenSee("its reward is said to wait", () => Manager.TopMostDialog!.GetAllInChildren<TextLocalizer>().Exists(text => text.TextID == "MI_BUY_INVENTORY_SLOTS_REWARD"));
        ThenEscape();
        // The refused claim must not use up the quest: it stays in the book, finished, and can be
        // collected later.
        ThenSee("it does", () => QuestsController.FindQuest(4) != null && panel.Find("Body/Lines/Line1/Done")!.Active);
    }
}
