/*
 * Runs the shipyard from fitting to upgrading, with the server's answers made up on the spot. Play
 * fills the resources and an inventory, opens the view and lists steps that build on one another:
 * a drag that changes nothing, a swap the server turns down, a boiler refused in the gun's place,
 * and upgrades tried without gold and then without pearls. Slot and Store find a place on the ship
 * or in store by its index, and the checks compare what lies there with the ids and types Play
 * handed out.
 */
using Zorth.Client.Accounts;
using Zorth.Client.Items;
using Zorth.Client.Meta.Shipyard;
using Zorth.Client.Meta.Shops;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Tables;

namespace Zorth.Scenes;

/// <summary>The shipyard with a few ships and things; items are fitted, refused and made better.</summary>
public sealed class Shipyard : GameScene
{
    /// <summary>
    /// The name must have a row; a null here throws as soon as ID is read, so a mistyped item stops
    /// the scene early.
    /// </summary>
    private static uint IdOf(string name) => BaseItemRow.GetRow<BaseItemRow>(name)!.ID;

    protected override void Play()
    {
        var inventory = SceneObject.Create("Inventory").AddComponent<InventoryController>();
        // GetValues gives a value once for each of its names, so Distinct keeps a value with two
        // names from being set twice.
        foreach (var type in Enum.GetValues<ResourceType.Type>().Distinct())
            ZorthResources.Set(type, 5000);
        (Captain.Level, Captain.XP) = (26, 900);
        var owned = new Inventory { slots = 60 };
        // The id is the count before adding, plus one, so ids follow the order of the calls: the
        // ship gets 1 and the deck gun 2. Later steps look for the gun by that 2, so nothing may
        // be put in before it without changing them.
        void Own(string type, int context, int index, uint xp = 0) =>
            owned.items.Add(new Item { transient_id = (uint)owned.items.Count + 1, type = IdOf(type), xp = xp, context = context, index = index });
        // Contexts 0, 1 and 2 stand for the three ships and -1 for the store. An index of -2 marks
        // the ship herself, while 0 to 5 are the slots her things lie in.
        Own("SHIP_SHOOTER", 0, -2, 24);
        Own("DECK_GUN_R1_E1", 0, 0, 3);
        Own("SWIVEL_GUN_R1_E1", 0, 1);
        Own("PATCH_KIT_R1_E1", 0, 2);
        Own("HULL_SCREEN_R1_E1", 0, 3);
        Own("PLATES_R1_E1", 0, 4);
        Own("BOILER_R1_E1", 0, 5);
        Own("SHIP_SPEEDER", 1, -2);
        Own("SHIP_FIXER", 2, -2);
        // Takes every nineteenth row that isn't cosmetic, 22 at most. The i in the loop comes from
        // Index and counts the rows taken, so it serves as the place in store, 0 to 21, and gives
        // an xp from 0 to 7.
        foreach (var (i, row) in StaticData.Items.Where(row => row.SlotCategory != "COSMETIC").Where((_, i) => i % 19 == 0).Take(22).Index())
            Own(row.IDText, -1, i, (uint)i % 8);
        // Perks follow straight after, at places 22 to 25. Place 30 stays free, which the boiler
        // needs later.
        foreach (var (i, row) in StaticData.PerkItems.Where((_, i) => i % 9 == 0).Take(4).Index())
            Own(row.IDText, -1, 22 + i);
        inventory.Receive(owned);

        var yard = Add("Shipyard");
        yard.Active = true;
        Then("the yard", () => { }, 0.5f);
        // The last filled slot is 5, so 6 has to be empty.
        ThenSee("the ship has its things", () => Slot(0).Item is ItemIcon && Slot(6).Item == null);
        ThenTap("Shipyard/Inset/CurrentShip/Stats/Rows/Speed");
        ThenSee("how fast she can ever be", () => Tip.Contains(FittingShip.Instance!.CurrentShipRow!.MaxSpeed.ToString("0.##", StringUtils.Culture)));
        Then("take hold of the gun", () => Press(Slot(0).Item!.Object));
        Then("drag it off", () => DragBy(Slot(0).Item!.Object, new(300, 100)));
        // Reads as (no ControlGroup) == (can be fitted), so it checks both ways: an icon that fits
        // must have no ControlGroup, and one that doesn't fit must have one. OfType drops the
        // empty places.
        ThenSee("what could take its place is bright", () => InventoryArea.Instance!.ItemSlots.Select(slot => slot.Item).OfType<BaseItemIcon>()
            .All(icon => icon.Get<ControlGroup>() == null == icon.Item!.CanBeFittedTo(Slot(0).Slot)));
        // With no offset the drag ends where it began, so letting go in the next step must change
        // nothing.
        Then("put it back", () => DragBy(Slot(0).Item!.Object, default));
        Then("let go", Release);
        // Besides the gun being home, each ControlGroup put on during the drag must be gone again.
        // Empty places pass as well.
        ThenSee("all is as before", () => Slot(0).Item?.TypeID == IdOf("DECK_GUN_R1_E1") && InventoryArea.Instance!.ItemSlots.All(slot => slot.Item?.Get<ControlGroup>() == null));
        Then("swap it for another", () => Slot(0).Drop(Store(0).Item!));
        // The gun has id 2, and the first thing in store came in as id 10, after three ships and
        // six fittings.
        ThenSee("they have changed places", () => Slot(0).Item?.Item?.TemporaryID != 2 && Store(0).Item?.Item?.TemporaryID == 2);
        Then("the server won't have it", () =>
        {
            var truth = new UpdateInventory();
            // The answer puts the same two items back where they were. The first id is read from
            // Slot(0) while the step runs, because the swap still stands there and the store's
            // item is the one on the ship.
            truth.items.Add(new Item { transient_id = Slot(0).Item!.Item!.TemporaryID, context = -1, index = 0 });
            truth.items.Add(new Item { transient_id = 2, context = 0, index = 0 });
            inventory.OnUpdateInventory(truth);
        });
        ThenSee("both are back", () => Slot(0).Item?.Item?.TemporaryID == 2 && Store(0).Item != null);
        Then("take the boiler off", () => Store(30).Drop(Slot(5).Item!));
        ThenSee("it is in store", () => Store(30).Item?.TypeID == IdOf("BOILER_R1_E1") && Slot(5).Item == null);
        // The boiler is taken from store, where the step before left it. A refusal must bring up
        // the error dialog and also leave the gun in its slot.
        Then("put it on the gun's place", () => Slot(0).Drop(Store(30).Item!), 0.5f);
        ThenSee("it is refused", () => Manager.TopMostDialog is ShipyardErrorDialog && Slot(0).Item?.TypeID == IdOf("DECK_GUN_R1_E1"));
        ThenEscape();
        Then("see the gun", () => Slot(0).Item!.Click(), 0.5f);
        ThenSee("all about it", () => Manager.TopMostDialog is ItemInfoDialog);
        ThenEscape();
        Then("back to the ships", () => { }, 0.5f);
        Then("another ship", () => Tap(Find("Shipyard/Inset/Hangar/Ships/Viewport/Content").Children[1]), 0.5f);
        // The SHOOTER has context 0, so any other value proves that the choice has changed.
        ThenSee("it is shown", () => FittingShip.Instance!.CurrentShip!.Context != 0);
        Then("what makes it better", () => FittingShip.Instance!.Upgrade(), 0.5f);
        Then("without enough gold", () =>
        {
            // Gold is cut to 3 so that the price can't be met. The upgrade dialog from the step
            // before must still be on top, or the cast throws.
            ZorthResources.Set(ResourceType.Type.SC_ITEM, 3);
            ((UpgradeShipDialog)Manager.TopMostDialog!).Upgrade();
        }, 0.5f);
        ThenSee("it can be had for pearls", () => Manager.TopMostDialog is BuyMissingResourcesDialog);
        ThenTap("BuyMissingResourcesDialog/Ok", 0.5f);
        Then("she has a moment of her own", () => Tap(Manager.TopMostDialog!.Object), 0.5f);
        Then("on", () => Tap(Manager.TopMostDialog!.Object), 0.5f);
        // Both other ships came in with xp 0, which is level 1, so one upgrade makes 2. It also
        // shows that the missing gold was made up with pearls.
        ThenSee("the ship is better", () => Manager.TopMostDialog is UpgradeShipDialog && FittingShip.Instance!.CurrentShip!.Level == 2);
        Then("without pearls either", () =>
        {
            // Gold was not filled up again, so the upgrade falls back on pearls, and now there are
            // none of those either.
            ZorthResources.Set(ResourceType.Type.HC, 0);
            ((UpgradeShipDialog)Manager.TopMostDialog!).Upgrade();
            // Tapped in the same step, so the dialog must be there as soon as Upgrade returns.
            Tap(Dialogs.Find("BuyMissingResourcesDialog/Ok")!);
        }, 0.5f);
        ThenSee("it says what is missing", () => Manager.TopMostDialog is OutOfPearlsDialog);
        ThenEscape();
        ThenEscape();
        ThenEscape();
    }

    /// <summary>
    /// Looked up anew at each call, so a step sees the slots as they are when it runs. The index is
    /// the one the item was given in Play: 0 for the gun, 5 for the boiler.
    /// </summary>
    private ItemSlot Slot(int index) => Find("Shipyard/Inset/CurrentShip/Slots").GetInChildren<Slots>()!.ItemSlots[index];

    private static ItemSlot Store(int index) => InventoryArea.Instance!.ItemSlots[index];
}
