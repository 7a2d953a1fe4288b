/*
 * Takes the market through a whole round of goods: set up, bought, given back, given away and
 * replaced. TellGoods plays the server and builds its message from s_goods each time, so telling
 * the same shop again also undoes what the client marked as bought. Visit drives the shop by taps
 * first and by keys at the end. IsWorking on the Hurry button tells whether the boards are ready,
 * which they are not while goods are being set up or new ones are awaited.
 */
using Zorth.Client.Accounts;
using Zorth.Client.Items;
using Zorth.Client.Meta.Shops;
using Zorth.Client.Ui;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Proto;

namespace Zorth.Scenes;

/// <summary>The market's boards: goods are set up one by one, bought, refused, and replaced by new ones.</summary>
public sealed class ShopMarket : ShopScene
{
    /// <summary>
    /// The list itself stays as it is; purchases change the messages built from it. A price of 0
    /// makes a gift. The last two rows start out locked and bought, so those states are on the
    /// boards from the beginning.
    /// </summary>
    private static readonly (string Item, ResourceType.Type Currency, uint Price, ShopItem.State State)[] s_goods =
    [
        ("HULL_SCREEN_R5_E1", ResourceType.Type.HC, 900, ShopItem.State.NOT_BOUGHT),
        ("STACK_SC_UPGRADE_R1_10", ResourceType.Type.HC, 0, ShopItem.State.NOT_BOUGHT),
        ("STACK_SC_CREW_100", ResourceType.Type.HC, 10, ShopItem.State.NOT_BOUGHT),
        ("PATCH_KIT_R2_E1", ResourceType.Type.SC_ITEM, 600, ShopItem.State.NOT_BOUGHT),
        ("PERK_HEAVY_CHARGE_R3", ResourceType.Type.SC_ITEM, 700, ShopItem.State.NOT_BOUGHT),
        ("STACK_SC_EVOLVE_R2_5", ResourceType.Type.SC_EVOLVE_R1, 15, ShopItem.State.NOT_BOUGHT),
        ("BOX_UNCOMMON", ResourceType.Type.HC, 50, ShopItem.State.NOT_BOUGHT),
        ("LONG_GUN_R3_E1", ResourceType.Type.SC_ITEM, 1500, ShopItem.State.NOT_BOUGHT),
        ("TORPEDO_R4_E1", ResourceType.Type.HC, 180, ShopItem.State.LOCKED),
        ("STACK_SHIP_SC_REAPER_10", ResourceType.Type.HC, 60, ShopItem.State.BOUGHT),
    ];

    /// <param name="pieces">Lies where pieces of a ship have lain.</param>
    private void TellGoods(uint id, bool seen, string pieces = "STACK_SHIP_SC_REAPER_10")
    {
        // The id tells one set of goods from the next, and seen decides whether they are set up
        // one by one or simply stand there.
        var shop = new Proto.Shop { id = id, seen = seen, expiration_time = 30 * 13_300, hurry_cost_multiplier = 1 };
        foreach (var (item, currency, price, state) in s_goods)
        {
            // Pieces of another ship replace the last row alone. Price and state are kept, so a
            // STRIKER's pieces also cost 60 and are already bought.
            var good = new ShopItem { type = IdOf(item == "STACK_SHIP_SC_REAPER_10" ? pieces : item), state = state };
            good.price.Add(new Resource { type = currency, amount = price });
            shop.items.Add(good);
        }
        Tell(shop);
    }

    /// <summary>
    /// Compares type ids, and Single throws unless exactly one icon matches, so an item may lie on
    /// the boards just once.
    /// </summary>
    private ShopItemIcon Good(string item) => Shop.Find("Pages/Market/Goods")!.GetAllInChildren<ShopItemIcon>().Single(good => good.Msg.type == IdOf(item));

    private SceneObject Hurry => Shop.Find("Pages/Market/Counter/Buttons/Hurry")!;

    private static SceneObject Top(string path) => DialogManager.Instance!.TopMostDialog!.Object.Find(path)!;

    /// <summary>
    /// Read from the ControlGroup: a button may be in sight and still take no pointers.
    /// </summary>
    private static bool IsWorking(SceneObject button) => button.Require<ControlGroup>().TakesPointers;

    protected override void Visit()
    {
        Then("goods are told", () => TellGoods(1, false));
        // The short 0.1 lets the next check fall while the goods are still being set up.
        ThenTapIn(null, "Harbour/BottomMiddleButtons/ShopButton", 0.1f);
        ThenSee("they are being set up", () => !IsWorking(Hurry));
        // The same id, now marked as seen, must cut the setting up short and leave each good fully
        // opaque.
        Then("the same goods again", () => TellGoods(1, true), 0.3f);
        ThenSee("then all are there", () => IsWorking(Hurry) && Good("PATCH_KIT_R2_E1").Object.Require<ControlGroup>().Opacity == 1);
        Then("look at the kit, by its price", () => Tap(Good("PATCH_KIT_R2_E1").Object.Find("Tag")!), 0.8f);
        ThenSee("all about it, and its price", () => DialogManager.Instance!.TopMostDialog is ItemInfoDialog);
        Then("buy it", () => Tap(DialogManager.Instance!.TopMostDialog!.GetInChildren<OfferGroup>()!.GetInChildren<Button>()!.Object), 0.4f);
        // The kit costs 600, so there were 12870 before. The client pays and marks it as bought
        // before any answer comes.
        ThenSee("it is paid and gone", () => ZorthResources.Get(ResourceType.Type.SC_ITEM) == 12270 && Good("PATCH_KIT_R2_E1").Msg.state == ShopItem.State.BOUGHT);
        // There is no message of refusal: the same shop is told again with the kit not bought, and
        // the client must take that over its own guess.
        Then("the server refuses", () => TellGoods(1, true));
        ThenSee("it is back", () => Good("PATCH_KIT_R2_E1").Msg.state == ShopItem.State.NOT_BOUGHT);
        Then("a ship has come, and pieces of another lie there", () => TellGoods(1, true, "STACK_SHIP_SC_STRIKER_10"));
        ThenSee("they are shown", () => Good("STACK_SHIP_SC_STRIKER_10").GetInChildren<BoxIcon>(true)!.BoxData.IDText == "STACK_SHIP_SC_STRIKER_10");
        Then("look at the gift", () => Tap(Good("STACK_SC_UPGRADE_R1_10").Object.Find("Stand/Picture")!), 0.6f);
        Then("take it", () => Tap(Top("Deal/Buy")), 0.3f);
        // The gift's flight is told by particles: any count above 0 across the emitters will do.
        ThenSee("it is gone, and flies to the hold", () => Good("STACK_SC_UPGRADE_R1_10").Msg.state == ShopItem.State.BOUGHT
            && EffectController.Instance!.Object.Parent!.GetAllInChildren<Particles>(true).Sum(plans => plans.Count) > 0);
        Then("new goods, please", () => Tap(Hurry), 0.2f);
        // The button has to rest until new goods come, or one could ask for them twice.
        ThenSee("both sides wait", () => !IsWorking(Hurry));
        // A new id that hasn't been seen brings the setting up back, so this step waits longer
        // than the others before the button is checked.
        Then("they come", () => TellGoods(2, false), 2.5f);
        ThenSee("and stand", () => IsWorking(Hurry));
        // The mouse is laid on the Market door so that the keys start from there: Right goes over
        // to the goods and Enter opens one.
        Then("from the doors", () => Input.PutMouse(CanvasCameras.ToScreen(Shop.Find("Tabs/List/Market")!.Rect.Position, null)), 0.1f);
        ThenPress(Key.Right);
        ThenPress(Key.Enter);
        Then("keys lead to a good", () => { }, 0.5f);
        ThenSee("it tells about itself", () => DialogManager.Instance!.IsShowingDialog());
        ThenEscape();
        Then("and away from it", () => { }, 0.5f);
        ThenSee("the shop is still there", () => !DialogManager.Instance!.IsShowingDialog() && Shop.Active);
        // The first Escape closed the dialog and left the shop open; this second one leaves the
        // shop.
        ThenEscape();
        ThenSee("and out", () => !Shop.Active);
    }
}
