/*
 * Walks through the shop's pages in one long chain of steps, each resting on the state the last
 * one left. A ship is paid for with pieces, refused by a server message, paid for again and
 * delivered; then a paint is tried and bought, the carousel is turned past its end, and goods are
 * filtered by rarity and locked by level. Server answers are played by Tell, so balances and
 * dialogs can be checked before and after each answer. The sums start from the 640 of each
 * resource that ShopScene sets.
 */
using Zorth.Client.Accounts;
using Zorth.Client.Items;
using Zorth.Client.Meta.Shops;
using Zorth.Client.Ui;
using Zorth.Data;
using Zorth.Proto;
using Zorth.Rules.Tables;

namespace Zorth.Scenes;

/// <summary>Ships, paints and goods that are always for sale: looked at, tried, bought, refused.</summary>
public sealed class ShopShips : ShopScene
{
    // The row's ends are cut by its window.
    internal override string[] MeantSo => ["/Afloat/Row/Scroll/"];

    /// <summary>
    /// Null when no dialog is open, so the type checks below then fail instead of throwing.
    /// </summary>
    private static Dialog? Top => DialogManager.Instance!.TopMostDialog;

    private Engine.SceneObject Paint(string name) => Shop.Find("Pages/Paints/Panel/List/Viewport/Content/" + name)!;

    private Engine.SceneObject Ship(string name) => Shop.Find("Pages/Afloat/Row/Scroll/Viewport/Content/" + name)!;

    protected override void Visit()
    {
        // Pieces for one purchase: the ship takes 40 of the 46, which leaves the 6 checked below.
        ZorthResources.Set(ResourceType.Type.SHIP_SC_STRIKER, 46);
        Then("the ships", () => Doors.Open("buy-ship"), 1);
        // More than one part is asked for because TrueForAll also holds for an empty list.
        ThenSee("a ship is as round as in the yard", () => Engine.Scenes.FindOne<ShipyardView>()!.Sample.Object.GetAllInChildren<Engine.ModelRenderer>() is { Count: > 1 } parts
            && parts.TrueForAll(part => part.Forced == 0));
        ThenSee("the own one is a ship already had", () => Shop.Find("Pages/Ships/Panel/Owned")!.Active && !Shop.Find("Pages/Ships/Panel/Buy")!.Active);
        // Adds one tap on Next for each ship listed before the striker, which brings her to the
        // front if the carousel starts at the first ship. As third in the list she would need two
        // taps.
        foreach (var _ in ShopController.Ships.TakeWhile(ship => ship.IDText != "SHIP_STRIKER"))
            ThenTapIn(Shop, "Pages/Afloat/Row/Next", 0.8f);
        ThenSee("she costs pieces, which are there", () => Shop.Find("Pages/Ships/Panel/Pieces")!.Active && Shop.Find("Pages/Ships/Panel/Buy/Now")!.Active);
        ThenTapIn(Shop, "Pages/Ships/Panel/Pieces");
        ThenSee("where such pieces come from", () => Top is ResourceInfoDialog);
        Then("good to know", () => DialogManager.Instance!.CloseCurrent(), 0.5f);
        ThenTapIn(Shop, "Pages/Ships/Panel/Buy", 0.8f);
        ThenSee("all about her", () => Top is BuyShipDialog);
        Then("buy her", () => Tap(Top!.Object.Find("Right/Buy")!), 0.5f);
        // The price is gone before any server message: 46 - 40 = 6, while the dialog stays open
        // and waits.
        ThenSee("she is paid and awaited", () => ZorthResources.Get(ResourceType.Type.SHIP_SC_STRIKER) == 6 && Top is BuyShipDialog);
        // The three lists belong together by index. The message sets the pieces back to 46,
        // without which the second try would have just 6 to pay with.
        Then("the server won't have it", () =>
        {
            var truth = new Resources();
            truth.types.Add(ResourceType.Type.SHIP_SC_STRIKER);
            truth.total_amounts.Add(46);
            truth.free_amounts.Add(46);
            Tell(truth);
        }, 0.5f);
        Then("again", () => Tap(Top!.Object.Find("Right/Buy")!), 0.5f);
        // The delivery is what ends the waiting. Its transient_id 9 differs from the 1 of the ship
        // that ShopScene put into the inventory.
        Then("she comes", () =>
        {
            var news = new AddInventory();
            news.items.Add(new Item { transient_id = 9, type = IdOf("SHIP_STRIKER"), context = 1, index = -2 });
            Tell(news);
        }, 0.8f);
        ThenSee("her moment", () => Top is NewShipDialog);
        // The press is held while the moment is skipped to its end, and let go in the next step.
        // The release must not count as the tap that closes the dialog, which the check after it
        // proves.
        Then("hurry, with a long press", () =>
        {
            Press(Top!.Object);
            ((MomentDialog)Top!).SkipToEnd();
        }, 0.5f);
        Then("let go", Release);
        ThenSee("that wasn't meant to close", () => Top is NewShipDialog);
        // Skips once more to leave the moment; if another dialog is already on top, the step does
        // nothing.
        Then("and on", () => { if (Top is MomentDialog moment) moment.SkipToEnd(); }, 0.8f);
        ThenSee("she can be boarded", () => Top is ConfirmationDialog);
        Then("later", () => DialogManager.Instance!.PopAllDialogs(), 0.5f);
        ThenTapIn(Shop, "Tabs/List/Paints", 1);
        ThenTapIn(Shop, "Pages/Afloat/Row/Previous", 1);
        // The paints tapped below belong to this ship, so she has to be chosen before they are
        // looked up.
        Then("a ship with paints", () => Tap(Ship("SHIP_DEFENDER")), 1.5f);
        Then("try the wine", () => Tap(Paint("SKIN_DEFENDER_S2").Find("Try")!), 0.6f);
        ThenSee("it is on the ship", () => Paint("SKIN_DEFENDER_S2").Find("Worn")!.Active);
        Then("buy it", () => Tap(Paint("SKIN_DEFENDER_S2").Find("Buy")!), 0.6f);
        // The captain has no such ship, so a question comes before the payment. It is recognised
        // by its text ID, which doesn't depend on the language.
        ThenSee("that ship isn't there yet", () => Top!.GetAllInChildren<TextLocalizer>().Exists(text => text.TextID == "MI_BUY_SKIN_WITHOUT_SHIP"));
        Then("yes", () => ((GenericConfirmationDialog)Top!).OnYesClicked(), 0.4f);
        // 640 - 120 = 520, taken as soon as the question is answered with yes.
        ThenSee("it is paid", () => ZorthResources.Get(ResourceType.Type.HC) == 520);
        // Set by the callback of the dialog in the next step, and read two steps later to see that
        // Ok reached it.
        var isBought = false;
        Then("where the law asks for it", () =>
            BuySkinDialog.Create(() => isBought = true, new Price(ResourceType.Type.HC, 120), Engine.Content.Load<Engine.Sprite>("models/paint-pot paint=#B3264A")).Show(), 0.6f);
        Then("all is named once more", () => Tap(Top!.Object.Find("Ok")!), 0.3f);
        ThenSee("it is wanted", () => isBought);
        Then("back", () => DialogManager.Instance!.PopAllDialogs(), 0.3f);
        // Starts from index 0 so that a single step back must wrap round to the last ship.
        Then("the first ship", () => Shop.GetInChildren<ShipCarousel>()!.Show(ShopController.Ships[0].IDText), 1.5f);
        ThenTapIn(Shop, "Pages/Afloat/Row/Previous", 1.5f);
        ThenSee("round to the last one", () => Shop.GetInChildren<ShipCarousel>()!.Ship == ShopController.Ships[^1]);
        ThenTapIn(Shop, "Tabs/List/Goods", 1);
        // Children count from 0 and rarities from 1, so the button at index 3 shows rarity 4.
        Then("the epic ones", () => Tap(Shop.Find("Pages/Goods/Panel/Rarities")!.Children[3]), 0.6f);
        ThenSee("others are there", () => Shop.Find("Pages/Goods/Panel/List/Viewport/Content")!.GetInChildren<ItemIcon>()!.ItemData.Rarity == 4);
        Then("the legendary ones, too soon", () =>
        {
            // Lowered from 17 before the tap, so the goods are listed for a captain of level 14
            // and the first of them shows Locked in place of Buy.
            Captain.Level = 14;
            Tap(Shop.Find("Pages/Goods/Panel/Rarities")!.Children[4]);
        }, 0.6f);
        ThenSee("they wait for a greater captain", () => Shop.Find("Pages/Goods/Panel/List/Viewport/Content")!.Children[0] is var good && good.Find("Locked")!.Active && !good.Find("Buy")!.Active);
        ThenTapIn(Shop, "Tabs/List/Market", 0.5f);
        ThenTapIn(null, "Views/Shop/Back");
    }
}
