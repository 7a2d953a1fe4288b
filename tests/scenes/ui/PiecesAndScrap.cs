/*
 * Gives the player five things and takes them through the inventory's dialogs: pieces are
 * combined, a gun is scrapped and a perk is sold. The scene plays the server with Tell, so
 * combining and scrapping first show a waiting dialog and go on only when the answer is told. Show
 * opens the dialog of one thing by its transient id. The checks on SC_ITEM build on each other, so
 * the order of the three parts matters.
 */
using Zorth.Client.Accounts;
using Zorth.Client.Items;
using Zorth.Client.Ui;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Tables;

namespace Zorth.Scenes;

/// <summary>Pieces that become an item, and things that are taken apart or sold.</summary>
public sealed class PiecesAndScrap : GameScene
{
    private InventoryController m_inventory = null!;

    private static uint IdOf(string name) => BaseItemRow.GetRow<BaseItemRow>(name)!.ID;

    protected override void Play()
    {
        m_inventory = Listen<InventoryController>();
        // The later sums start from these 5000: combining takes 300 and leaves 4700, and selling
        // the perk adds 25 and makes 4725.
        foreach (var type in Enum.GetValues<ResourceType.Type>().Distinct())
            ZorthResources.Set(type, 5000);
        (Captain.Level, Captain.XP) = (6, 900);
        var owned = new Inventory { slots = 60 };
        // The id is the count before adding, plus one, so the calls below number their things from
        // 1 to 5 in order. Show and the told messages use these numbers: 1 and 2 are harpoon
        // pieces, 3 the gun, 4 the perk, 5 the pieces of any kind. A new call between them would
        // shift the ids after it.
        void Own(string type, int index, uint stack = 0, uint xp = 0) =>
            owned.items.Add(new Item { transient_id = (uint)owned.items.Count + 1, type = IdOf(type), context = -1, index = index, stack_size = stack, xp = xp });
        Own("PIECE_HARPOON_R3", 0, 4);
        Own("PIECE_HARPOON_R4", 1, 2);
        Own("DECK_GUN_R2_E1", 2, xp: 300);
        Own("PERK_LONG_BARREL_R2", 3);
        Own("PIECE_ANY_R3", 4, 2);
        m_inventory.Receive(owned);

        Then("some pieces", () => Show(2), 0.5f);
        // Thing 2 is a stack of two R4 pieces. Thing 1, with four R3 pieces, is the one that can
        // be combined further down.
        ThenSee("too few", () => !Dialogs.Find("PieceInfoDialog/Foot/Combine")!.Require<ControlGroup>().Interactable);
        ThenEscape();
        Then("some that become one of many things", () => Show(5), 0.5f);
        ThenSee("nobody knows yet what they make", () => Dialogs.Find("PieceInfoDialog/Title")!.Require<TextLocalizer>().TextID == "PIECE_ANY");
        // The long list must not push the Close button out of reach, which is why both are checked
        // together.
        ThenSee("all of them lie in their list", () => Dialogs.Find("PieceInfoDialog/Results/Viewport/Content")!.Children.Count > 20
            && Pointers.IsAtHand(Dialogs.Find("PieceInfoDialog/Close")!));
        ThenEscape();
        Then("enough of them", () => Show(1), 0.5f);
        ThenTap("PieceInfoDialog/Foot/Combine", 0.5f);
        // The price is already gone although the server hasn't answered yet.
        ThenSee("they wait for the server", () => Manager.TopMostDialog is ItemCombinedDialog && ZorthResources.Get(ResourceType.Type.SC_ITEM) == 4700);
        Then("it has made something of them", () =>
        {
            // The item comes into the inventory before the result names it by id 9, so the dialog
            // can find it there. It takes the place at index 0 that the pieces have just left.
            Tell(new RemoveInventory { items = { new Item { transient_id = 1 } } });
            Tell(new AddInventory { items = { new Item { transient_id = 9, type = IdOf("HARPOON_R3_E1"), context = -1, index = 0 } } });
            Tell(new CombineStackResult { transient_id = { 9 } });
        }, 1);
        // Does nothing but give the dialog time to reveal its parts, since the ribbon is checked
        // next.
        Then("one after the other", () => { }, 2.2f);
        ThenSee("it is there", () => Dialogs.Find("ItemCombinedDialog/Ribbon")!.Active && Dialogs.Find("ItemCombinedDialog/Ribbon/Rarity")!.Require<Label>().Text.Length > 0);
        Then("go on", () => Tap(Manager.TopMostDialog!.Object), 0.4f);
        ThenSee("back", () => !Manager.IsShowingDialog());

        Then("an old gun", () => Show(3), 0.5f);
        ThenTap("ItemInfoDialog/Foot/Scrap", 0.5f);
        ThenTap("ScrapItemDialog/Scrap", 0.5f);
        ThenSee("it is asked again", () => Manager.TopMostDialog is ConfirmationDialog);
        Then("a moment to think", () => { }, 3);
        ThenTap("ConfirmationDialog/Foot/Ok", 0.8f);
        ThenSee("it waits", () => Manager.TopMostDialog is ScrapResultDialog);
        Then("what is left of it", () =>
        {
            // The gun is removed first, then the result names two resources. These become the two
            // cards of the next check, and at least one of them has to be marked as lucky.
            Tell(new RemoveInventory { items = { new Item { transient_id = 3 } } });
            Tell(new SalvageItemResult { resources = { new Resource { type = ResourceType.Type.SC_UPGRADE_R2, amount = 4 }, new Resource { type = ResourceType.Type.SC_EVOLVE_R3, amount = 1 } } });
        }, 0.6f);
        ThenSee("one beats the promise", () => Manager.TopMostDialog!.Object.GetAllInChildren<UnrevealedGachaReward>() is { Count: 2 } cards && cards.Exists(card => card.Lucky));
        Then("turn them", () => Tap(Manager.TopMostDialog!.Object), 0.8f);
        Then("on", () => Tap(Manager.TopMostDialog!.Object.Find("Close")!), 0.3f);

        Then("a perk to sell", () => Show(4), 0.5f);
        ThenTap("PerkInfoDialog/Sell", 0.5f);
        ThenTap("ConfirmationDialog/Foot/Ok", 0.3f);
        // No RemoveInventory is told here: the sale takes the perk out of the inventory and pays
        // for it without waiting for an answer.
        ThenSee("it is sold", () => !Manager.IsShowingDialog() && !m_inventory.Items.ContainsKey(4) && ZorthResources.Get(ResourceType.Type.SC_ITEM) == 4725);
    }

    /// <summary>
    /// Opens a thing's dialog the way a click in the inventory does. The id must be in the
    /// inventory at that time.
    /// </summary>
    private void Show(uint id)
    {
        var icon = BaseItemIcon.Create(m_inventory.Items[id])!;
        icon.OpenInfoFromClick(ItemInfoDialog.Mode.Sell);
        // The icon only serves for the click. It is put on the canvas first and hidden right
        // after, so it doesn't lie over the dialog.
        icon.Object.SetParent(Canvas);
        icon.Click();
        icon.Object.Active = false;
    }
}
