/*
 * Plays the harbour's tutorials one after another by answering each row as a player would. Visit
 * gives the captain the items and the crew they need, loads the tutorials' object, and then lists
 * steps for each quest: start it, obey row by row, and clear up. The steps are made beforehand
 * from the table, while Obey looks at the controller only when its step runs. So the table's rows
 * and the controller's front tutorial have to move on together.
 */
using Zorth.Client.Accounts;
using Zorth.Client.Items;
using Zorth.Client.Meta.Crews;
using Zorth.Client.Meta.Tutorials;
using Zorth.Client.Ui;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Items;
using Zorth.Rules.Tables;

namespace Zorth.Scenes;

/// <summary>All tutorials of the harbour, row by row, as somebody sees them who does what is asked.</summary>
public sealed class HarbourTutorials : ShopScene
{
    /// <summary>What only the server, a drag or a click beside all things ends.</summary>
    private static readonly TutorialRow.Trigger[] s_others =
        [TutorialRow.Trigger.OPEN_BOX, TutorialRow.Trigger.FIT_ITEM, TutorialRow.Trigger.LEVEL_UP_ITEM, TutorialRow.Trigger.SCRAP_ITEM, TutorialRow.Trigger.SCREEN_CLICKED];

    /// <summary>
    /// They are played in this order. The first of them also gets the box, so a change at the front
    /// moves that gift to another tutorial.
    /// </summary>
    private static readonly uint[] s_tutorials = [200003, 200004, 200001, 200002, 200005, 200006];

    protected override void Visit()
    {
        (Captain.Level, Captain.XP) = (6, 900);
        var owned = new Inventory { slots = 60 };
        // The count is read before the item is added, so the ids run 1, 2, 3 without gaps. The box
        // that comes later has 90, well clear of them.
        void Own(string type, int context, int index) =>
            owned.items.Add(new Item { transient_id = (uint)owned.items.Count + 1, type = IdOf(type), context = context, index = index });
        Own("SHIP_SHOOTER", 0, -2);
        Own("DECK_GUN_R1_E1", 0, 0);
        Own("PATCH_KIT_R1_E1", 0, 2);
        for (var i = 0; i < 4; i++)
            Own("SWIVEL_GUN_R1_E1", InventoryItemBase.Grid, i);
        Own("SKIN_SHOOTER_S1", InventoryItemBase.Skins, 0);
        // For a skin, xp holds the number of the ship it belongs to. This changes the last item in
        // the list, so it has to stay right behind the skin.
        owned.items[^1].xp = ShipNumbers.Of("SHIP_SHOOTER");
        Inventory.Receive(owned);
        var crew = new Crew();
        crew.members.Add(new CrewMember { id = 20, level = 0 });
        Inventory.Require<CrewController>().Receive(crew);
        Engine.Scenes.Add(Content.Load<SceneObject>("Tutorials")!.CopyDetached());

        foreach (var tutorial in s_tutorials)
        {
            Then($"tutorial {tutorial}", () =>
            {
                if (tutorial == s_tutorials[0])
                    Tell(new AddInventory { items = { new Item { transient_id = 90, type = IdOf("BOX_FIRST"), context = InventoryItemBase.Grid, index = 9 } } });
                Tell(new NewQuest { quest = new Quest { quest_id = tutorial, quest_type_id = tutorial, state = Quest.State.IN_PROGRESS, category = QuestCategory.Category.TUTORIAL } });
                Tell(new ShowMap());
            }, 1.5f);
            // Rows without text get no step. The last row with text isn't obeyed either, since the
            // step after the loop leaves the tutorial there: five such rows make four steps.
            foreach (var row in StaticData.Tutorials.Where(row => row.QuestID == tutorial && row.Text != null).SkipLast(1))
                Then($"after {row.Name}", Obey, 1.5f);
            Then("it ends", () =>
            {
                TutorialController.Instance!.Leave();
                Manager.PopAllDialogs();
                // No view is excepted, so each tutorial starts without the views that the one
                // before had opened.
                HubViewsController.Instance!.DisableAllExcept(null!);
            }, 1);
        }
    }

    /// <summary>
    /// Ends the row in front. A trigger from s_others is reported straight to the controller;
    /// otherwise the first active thing is tapped, or the item icon within it if it has one. If
    /// nothing is active, nothing happens.
    /// </summary>
    private static void Obey()
    {
        var (controller, tutorial) = (TutorialController.Instance!, TutorialController.Instance!.Front!);
        if (tutorial.Row.ExitCondition is { } end && s_others.Contains(end))
            controller.OnEnter(end);
        else if (tutorial.CurrentlyActive.FirstOrDefault()?.Root is { } shown)
            Tap(shown.GetInChildren<ItemIcon>()?.Object ?? shown);
    }
}
