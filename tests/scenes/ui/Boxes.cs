/*
 * Stocks an inventory with two boxes and three things, then looks into boxes and opens four in
 * turn, two from the inventory and two made straight from their rows. The scene plays the server
 * itself: Answer hands the open dialog a result that names what was won. Find looks inside the
 * topmost dialog, so each step relies on the one before having opened or closed the right one.
 */
using System.Collections;
using Zorth.Client.Accounts;
using Zorth.Client.Items;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Items;
using Zorth.Rules.Tables;

namespace Zorth.Scenes;

/// <summary>Boxes: what they hold, a plain one opened, and a chest that turns its contents up card by card.</summary>
public sealed class Boxes : GameScene
{
    private InventoryController m_inventory = null!;

    private static uint IdOf(string name) => BaseItemRow.GetRow<BaseItemRow>(name)!.ID;

    protected override void Play()
    {
        m_inventory = SceneObject.Create("Inventory").AddComponent<InventoryController>();
        // GetValues repeats a value that goes by two names, hence Distinct.
        foreach (var type in Enum.GetValues<ResourceType.Type>().Distinct())
            ZorthResources.Set(type, 500);
        var owned = new Inventory { slots = 60 };
        // Ids are the index plus 1, and Items is asked by id below: 1 and 2 are the boxes, 3 the
        // gun, 4 the torpedo and 5 the perk. Another order here would change what the answers
        // give.
        foreach (var (i, type) in new[] { "BOX_UNCOMMON", "BOX_RARE", "DECK_GUN_R1_E1", "TORPEDO_R5_E1", "PERK_HEAVY_CHARGE_R3" }.Index())
            owned.items.Add(new Item { transient_id = (uint)i + 1, type = IdOf(type), context = -1, index = i });
        m_inventory.Receive(owned);

        Then("a box in the store room", () => BoxInfoDialog.Create((BoxIcon)BaseItemIcon.Create(m_inventory.Items[1])!, ItemInfoDialog.Mode.Sell).Show(), 0.6f);
        ThenSee("it tells what it holds", () => Manager.TopMostDialog is BoxInfoDialog);
        Then("the shop's chests change", Deal.OnChanged.Invoke, 0.3f);
        ThenSee("this one isn't the shop's", () => Manager.TopMostDialog is BoxInfoDialog);
        Then("any item?", () => Tap(Manager.TopMostDialog!.Object.GetAllInChildren<Client.Items.BoxContent>()
            .Find(line => line.Object.Name.StartsWith("Odds", StringComparison.Ordinal))!.Object), 0.6f);
        ThenSee("that may be many", () => Manager.TopMostDialog is UnknownItemInfoDialog dialog
            && dialog.Object.GetAllInChildren<ItemIcon>() is { Count: > 9 } all && all.TrueForAll(icon => icon.ItemData.Rarity == 2));
        ThenEscape();
        ThenTap("GachaBoxInfoDialog/Left/Open", 0.5f);
        ThenTap("BoxOpeningDialog/Stage/Box", 0.4f);
        // One thing and two resources make the three children counted below.
        Then("the server has opened it", () => Answer(1, [3], (ResourceType.Type.SC_UPGRADE_R2, 6), (ResourceType.Type.SC_EVOLVE_R2, 2)), 0.35f);
        // A press without a release: the finger stays down until "let go", so Close comes up under
        // it, and that release must not close the dialog.
        Then("hurry", () => Press(Manager.TopMostDialog!.Object), 0.45f);
        ThenSee("the last thing comes up under the finger", () => Find("Close").Active);
        Then("let go", Release, 0.3f);
        ThenSee("all is shown", () => Find("Items").Children.Count == 3 && Find("Close").Active);
        Then("on", () => Tap(Find("Close")), 0.3f);
        ThenSee("it is closed", () => !Manager.IsShowingDialog());

        Then("a better one", () => BoxOpeningDialog.Create((InventoryBox)m_inventory.Items[2], 1, 2, null).Show(), 0.5f);
        ThenTap("BoxOpeningDialog/Stage/Box", 0.4f);
        Then("its cards lie down", () => Answer(2, [4, 5], (ResourceType.Type.SC_UPGRADE_R5, 6), (ResourceType.Type.SC_EVOLVE_R3, 2)), 0.6f);
        ThenSee("one beats the promise", () => Find("Items").GetAllInChildren<UnrevealedGachaReward>() is { Count: 4 } cards && cards.Exists(card => card.Lucky) && Find("Grade").Active
            && !Find("Close").Active);
        Then("turn one", () => Tap(Find("Items").Children[0]), 0.8f);
        // The dialog has to outlast this: the second tap comes 0.1 seconds after the first and
        // must not count as leaving.
        Then("turn them all, in a hurry", () => Manager.StartRoutine(TurnInAHurry()), 0.9f);
        ThenSee("that was all", () => Manager.TopMostDialog is BoxOpeningDialog && Find("Close").Active);
        Then("on again", () => Tap(Find("Close")), 0.3f);

        // This box comes from its row and the id 77 instead of the inventory, so the answer below
        // carries 77 too.
        Then("one that the server has opened", () => BoxOpeningDialog.Create(BaseItemRow.GetRow<ItemBoxRow>("BOX_RARE")!, 1, 1, 77).Show(), 0.5f);
        ThenPress(Key.Enter);
        Then("it opens", () => { }, 0.4f);
        // The box is open before an answer has come, so the stage has to wait empty.
        ThenSee("nobody has told yet what was in it", () => Find("Items").Children.Count == 0);
        Then("now it is told", () => Answer(77, [3, 4], (ResourceType.Type.SC_UPGRADE_R2, 6)), 0.6f);
        ThenSee("its cards lie down too", () => Find("Items").GetAllInChildren<UnrevealedGachaReward>().Count == 3 && !Find("Close").Active);
        Then("turn all", () => Tap(Manager.TopMostDialog!.Object), 0.9f);
        Then("and leave it", () => Tap(Find("Close")), 0.3f);
        Then("one with many things", () => BoxOpeningDialog.Create(BaseItemRow.GetRow<ItemBoxRow>("BOX_UNCOMMON")!, 1, 1, 78).Show(), 0.5f);
        ThenPress(Key.Enter);
        // Two things and five resources make seven, enough to test how they are laid out.
        Then("they are told", () => Answer(78, [3, 4], (ResourceType.Type.SC_ITEM, 150), (ResourceType.Type.SC_CREW, 60), (ResourceType.Type.SC_UPGRADE_R1, 5), (ResourceType.Type.SC_UPGRADE_R2, 2),
            (ResourceType.Type.SC_EVOLVE_R1, 2)), 1.6f);
        // Each is compared with each other one; a thing and itself are passed over, since their
        // distance is 0.
        ThenSee("none lies over another or its name", () => Find("Items").Children is { Count: 7 } won && won.All(a => won.All(b => a == b || AreApart(a, b))));
        Then("and out", () => Tap(Find("Close")), 0.3f);
        Then("what the perk does", () => PerkInfoDialog.Create((PerkIcon)BaseItemIcon.Create(m_inventory.Items[5])!, ItemInfoDialog.Mode.View).Show(), 0.5f);
        ThenEscape();
    }

    /// <summary>The second click falls on what lies open already.</summary>
    private static IEnumerator TurnInAHurry()
    {
        Tap(Manager.TopMostDialog!.Object);
        yield return Wait.Seconds(0.1);
        // Taps whatever lies at the first card's middle by now, found by its place as a pointer
        // would, not the card itself.
        Tap(Pointers.ObjectAt(Pointers.MiddleOf(Find("Items").Children[0]))!);
    }

    /// <summary>
    /// One direction is enough: 400 across and 0 up is apart, 300 both ways is not.
    /// </summary>
    private static bool AreApart(SceneObject a, SceneObject b)
    {
        var way = a.Rect.AnchoredPosition - b.Rect.AnchoredPosition;
        return Math.Abs(way.X) >= 390 || Math.Abs(way.Y) >= 390;
    }

    /// <summary>
    /// Hides the inherited Find, so that short names such as "Close" are looked up in the topmost
    /// dialog. It fails when no dialog is open.
    /// </summary>
    private static new SceneObject Find(string name) => Manager.TopMostDialog!.Object.Find(name)!;

    /// <summary>
    /// The box is the id of the one being opened, and things are ids from the inventory. The cast
    /// fails if another kind of dialog lies on top.
    /// </summary>
    private static void Answer(uint box, uint[] things, params (ResourceType.Type Type, uint Amount)[] resources)
    {
        var result = new OpenResult { box_transient_id = box };
        result.transient_id.AddRange(things);
        result.resources.AddRange(resources.Select(won => new Resource { type = won.Type, amount = won.Amount }));
        ((BoxOpeningDialog)Manager.TopMostDialog!).OnOpenResult(result);
    }
}
