/*
 * Goes through what a player can do with a gun in its dialog, then looks at other items and at the
 * dialogs that celebrate something new. Play hands over an inventory and lists steps that tap in
 * the dialogs and read the result from the inventory. Each step starts from what the last one
 * left: perks are fitted, swapped and taken out in turn, and the perk that remains has to survive
 * the next stage. ThenHurry takes the player through a celebration and back to what lies under it.
 */
using Zorth.Client.Accounts;
using Zorth.Client.Items;
using Zorth.Client.Ui;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Items;
using Zorth.Rules.Tables;

namespace Zorth.Scenes;

/// <summary>An item's dialog: perks go in and out, it is upgraded, and taken to its next stage.</summary>
public sealed class ItemCare : GameScene
{
    private InventoryController m_inventory = null!;

    private static uint IdOf(string name) => BaseItemRow.GetRow<BaseItemRow>(name)!.ID;

    /// <summary>
    /// Items is asked by transient id, not by place: the ship is 1 and the gun 2. It is looked up
    /// at each use, so a check sees the gun as it is by then.
    /// </summary>
    private InventoryItem Gun => (InventoryItem)m_inventory.Items[2];

    protected override void Play()
    {
        m_inventory = Listen<InventoryController>();
        foreach (var type in Enum.GetValues<ResourceType.Type>().Distinct())
            ZorthResources.Set(type, 5000);
        (Captain.Level, Captain.XP) = (6, 900);
        // Comes after the loop, which gives 5000 of each resource.
        ZorthResources.Set(ResourceType.Type.SC_EVOLVE_R4, 26);
        var owned = new Inventory { slots = 60 };
        // Ids follow the order of the calls: ship 1, gun 2, the eight perks 3 to 10, boiler 11,
        // rusty gun 12. Later steps use these numbers, so a new item belongs at the end.
        void Own(string type, int context, int index, uint xp = 0, params uint[] perks)
        {
            var item = new Item { transient_id = (uint)owned.items.Count + 1, type = IdOf(type), xp = xp, context = context, index = index };
            item.perks.AddRange(perks);
            owned.items.Add(item);
        }
        Own("SHIP_SHOOTER", 0, -2, 4);
        Own("SCATTER_GUN_R4_E2", 0, 0, 800, IdOf("PERK_HEAVY_CHARGE_R4"));
        foreach (var (i, perk) in new[] { "PERK_LONG_BARREL_R5", "PERK_CAREFUL_LOADING_R4", "PERK_FAST_SHELL_R3", "PERK_HEAVY_CHARGE_R3", "PERK_LONG_BARREL_R2", "PERK_HEAVY_CHARGE_R2",
            "PERK_FAST_SHELL_R1", "PERK_STEADY_HANDS_R1" }.Index())
            Own(perk, -1, i);
        Own("BOILER_R1_E1", -1, 20);
        Own("RUSTY_GUN_R3_E1", -1, 21);
        m_inventory.Receive(owned);

        Then("a gun", () => ItemInfoDialog.Create((ItemIcon)BaseItemIcon.Create(Gun)!, ItemInfoDialog.Mode.Sell).Show(), 0.6f);
        ThenTap("ItemInfoDialog/Right/Stats/6");
        ThenSee("what each shot does for it", () => Tip.Contains("Each shot: "));
        Then("its free place", () => Tap(Slot(1)), 0.4f);
        // Seven perks are offered for the place, the rarest first. The next step fits that one
        // without choosing it.
        ThenSee("the rarest perk is chosen", () => Dialogs.Find("ItemInfoDialog/Fit")!.GetAllInChildren<PerkIcon>() is { Count: 7 } all && all[0].PerkData.Rarity == 5);
        ThenTap("ItemInfoDialog/Fit/Content/FitIn", 0.5f);
        ThenSee("it is fitted", () => Gun.Perks.Count == 2 && !Dialogs.Find("ItemInfoDialog/Fit")!.Active);
        Then("its full place", () => Tap(Slot(0)), 0.4f);
        // The third in the list, which has to be the fast shell of rarity 3 that the check looks
        // for. Another order or another set of perks above would change it.
        Then("another perk for it", () => Tap(Dialogs.Find("ItemInfoDialog/Fit/Content/Perks/Viewport/Content")!.Children[2]), 0.4f);
        ThenTap("ItemInfoDialog/Fit/Content/Change", 0.3f);
        // The new perk takes the place of the old one, and the old one lies loose in the inventory
        // again with context -1. The pattern also asks that there is exactly one of it.
        ThenSee("they have changed places", () => Gun.Perks[0] == IdOf("PERK_FAST_SHELL_R3") && m_inventory.GetItemsOfType(IdOf("PERK_HEAVY_CHARGE_R4")) is [{ Context: -1 }]);
        Then("the one in it", () => Tap(Slot(0)), 0.4f);
        ThenTap("ItemInfoDialog/Fit/Content/TakeOut", 0.4f);
        ThenSee("it is out", () => Gun.Perks.Count == 1);
        ThenTap("ItemInfoDialog/Foot/LevelUp", 1);
        Then("its new level", () => { }, 1.5f);
        ThenSee("it is better", () => Gun.Level == 10 && Manager.TopMostDialog is ItemLevelUpDialog);
        ThenHurry();
        ThenSee("the number has leapt", () => Manager.TopMostDialog is ItemInfoDialog);
        ThenSee("the bar says how far it can go", () => Dialogs.Find("ItemInfoDialog/Right/Progress")!.Require<Label>().Text.StartsWith($"{ItemFigures.ValueOf(Gun)} / "));
        // This step and the two empty ones after it give the animation 0.9 + 1.2 + 1.2 = 3.3
        // seconds before the result is checked.
        Then("the next stage", () => Tap(Dialogs.Find("ItemInfoDialog/Foot/Evolve")!), 0.9f);
        Then("all flies into it", () => { }, 1.2f);
        Then("it is done", () => { }, 1.2f);
        // The gun came as E2 and has to be at evolution 3 now, with the one perk that was left in
        // it.
        ThenSee("it has kept its perk", () => Gun.ItemData.Evolution == 3 && Gun.Perks.Count == 1 && Manager.TopMostDialog is ItemEvolvedDialog);
        ThenHurry();
        Then("a part without perks of its own", () =>
        {
            Manager.PopAllDialogs();
            ItemInfoDialog.Create((ItemIcon)BaseItemIcon.Create(m_inventory.Items[11])!, ItemInfoDialog.Mode.Sell).Show();
        }, 0.6f);
        // Item 12, the rusty gun. The dialogs are closed first, so that the paths of the next taps
        // lead to this item's dialog.
        Then("something out of date", () =>
        {
            Manager.PopAllDialogs();
            ItemInfoDialog.Create((ItemIcon)BaseItemIcon.Create(m_inventory.Items[12])!, ItemInfoDialog.Mode.Sell).Show();
        }, 0.6f);
        ThenTap("ItemInfoDialog/Foot/Transmute", 0.6f);
        // Takes the second offer in the list; the check after it expects rarity 3, as the rusty
        // gun has.
        Then("one to trade it for", () => Tap(Dialogs.Find("TransmuteDialog/List/Viewport/Content")!.Children[1].Find("Trade")!), 0.6f);
        ThenSee("what it would be", () => Manager.TopMostDialog is ItemInfoDialog { Item.ItemData.Rarity: 3 });
        // The offer opens a second ItemInfoDialog while the first is still there, and its name
        // with "(Clone)" tells them apart.
        ThenTap("ItemInfoDialog(Clone)/Offer/Buy", 0.4f);
        ThenSee("it is asked for", () => !Manager.IsShowingDialog());

        Then("a new ship", () => NewShipDialog.Create(BaseItemRow.GetRow<ShipRow>("SHIP_STRIKER")!).Show(), 2.5f);
        ThenHurry();
        Then("a better one", () => ShipLevelUpDialog.Create((InventoryShip)m_inventory.Items[1], 4, 4400, 4460).Show(), 2.5f);
        ThenHurry();
        // Old and new value are both 61, so the numbers have to be shown without a gain.
        Then("a level that the whole number doesn't show", () => ItemLevelUpDialog.Create(Gun, Gun.VisualLevel - 1, 61, 61).Show(), 2.5f);
        ThenSee("no gain is told", () => Manager.TopMostDialog!.Object.Find("Numbers") is { ActiveInScene: true } numbers && !numbers.Find("Gain")!.Active);
        ThenHurry();
        Then("pieces too many", () =>
            ShipRefundDialog.Create(new ShipRefund { ship_type_id = IdOf("SHIP_STRIKER"), resource = ResourceType.Type.SC_ITEM, amount = 240, src_amount = 12 }).Show(), 0.6f);
        ThenEscape();
    }

    /// <summary>One tap ends it, the next closes it.</summary>
    private void ThenHurry()
    {
        Then("hurry", () => Tap(Manager.TopMostDialog!.Object), 0.5f);
        // The first tap may already have closed the dialog. Then something else is on top, such as
        // the item's dialog, and it must not be tapped.
        Then("go on", () =>
        {
            if (Manager.TopMostDialog is MomentDialog)
                Tap(Manager.TopMostDialog.Object);
        }, 0.5f);
    }

    /// <summary>
    /// Counts from 0: the gun's first perk is in 0, and 1 is free at the start.
    /// </summary>
    private SceneObject Slot(int index) => Dialogs.Find("ItemInfoDialog/Right/Perks/Row")!.Children[index];
}
