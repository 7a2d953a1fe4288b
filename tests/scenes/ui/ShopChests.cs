/*
 * Follows chests in the harbour's list and on the shop's landing, with the test speaking for the
 * server. TellChests sends the full set of five, and placement decides where each of them stands.
 * Visit then saves up tokens for the harbour's chest, buys one for pearls until it is delivered,
 * and has the free one taken away while its dialog is open. Payment and delivery are separate
 * steps, since the chest itself comes in a message of its own.
 */
using Zorth.Client.Accounts;
using Zorth.Client.Items;
using Zorth.Client.Meta.Shops;
using Zorth.Client.Ui;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Proto;

namespace Zorth.Scenes;

/// <summary>Chests: one waits in the harbour's list, the others on the shop's landing; odds are told before one pays.</summary>
public sealed class ShopChests : ShopScene
{
    private static Proto.Gacha Chest(uint id, ResourceType.Type type, uint price, bool available = true, Proto.Gacha.Placement place = Proto.Gacha.Placement.SHOP_CHESTS)
    {
        var chest = new Proto.Gacha { id = id, available = available, price = new Resource { type = type, amount = price }, placement = place };
        // A chest that can't be had now also needs the time when it can, for its clock to show.
        // One that is available goes without.
        if (!available)
            chest.available_at = 30 * 8000;
        return chest;
    }

    /// <summary>
    /// The flag changes chest 2 alone. Its price stays 0 either way; what changes is whether it can
    /// be had now or has to be waited for.
    /// </summary>
    private void TellChests(bool isFreeThere)
    {
        var state = new GachaState();
        state.gachas.Add(Chest(5, ResourceType.Type.HC, 400));
        state.gachas.Add(Chest(1, ResourceType.Type.VICTORY_TOKEN, 8, place: Proto.Gacha.Placement.HUB));
        state.gachas.Add(Chest(2, ResourceType.Type.SC_CREW, 0, isFreeThere));
        state.gachas.Add(Chest(3, ResourceType.Type.SC_ITEM, 900));
        state.gachas.Add(Chest(4, ResourceType.Type.HC, 150));
        Tell(state);
    }

    /// <summary>
    /// Places count from 0 and follow the row, not the order of telling: chest 5 is told first, yet
    /// stands at 3, and the free chest 2 stands at 0. Chest 1 belongs to the harbour and takes no
    /// place here.
    /// </summary>
    private SceneObject Item(int place) => Shop.Find("Pages/Chests/Row")!.Children[place];

    protected override void Visit()
    {
        // Three short of the 8 that the harbour's chest costs, so it must show what is saved and
        // not yet offer to open.
        ZorthResources.Set(ResourceType.Type.VICTORY_TOKEN, 5);
        Then("the chests are told", () => TellChests(true), 0.5f);
        // The list pattern matches exactly one entry, so a shop chest that strayed into the
        // harbour would fail this too.
        ThenSee("one waits in the harbour, with the stars that are there", () => Hub.Find("Harbour/Todo")!.GetAllInChildren<GachaTodoEntry>() is [var entry] && entry.Object.Find("Saved")!.Active);
        Then("three more stars", () => ZorthResources.Set(ResourceType.Type.VICTORY_TOKEN, 8));
        ThenSee("it can be opened", () => Hub.GetInChildren<GachaTodoEntry>()!.Object.Find("Open")!.Active);
        Then("look inside", () => Tap(Hub.GetInChildren<GachaTodoEntry>()!.Object), 0.6f);
        Then("close it", () => DialogManager.Instance!.CloseCurrent());
        ThenTapIn(null, "Harbour/BottomMiddleButtons/ShopButton");
        ThenTapIn(null, "Views/Shop/Tabs/List/Chests");
        ThenSee("the others stand in the shop", () => Shop.Find("Pages/Chests/Row")!.Children.Count == 4);
        Then("look at the golden one", () => Tap(Item(3).Find("Sign/Buy")!), 0.6f);
        ThenSee("it tells what is inside and what it costs", () => DialogManager.Instance!.TopMostDialog is BoxInfoDialog { SourceItem.BoxData.IDText: "BOX_EPIC" });
        Then("buy it", () => Tap(DialogManager.Instance!.TopMostDialog!.Object.Find("Left/Deal/Buy")!), 0.4f);
        // Chest 5 costs 400, so the captain comes in with 640 pearls. No answer has been sent yet:
        // the client takes the pearls and closes the dialog by itself.
        ThenSee("it is paid", () => ZorthResources.Get(ResourceType.Type.HC) == 240 && !DialogManager.Instance!.IsShowingDialog());
        Then("it arrives", () =>
        {
            // The bought chest comes as an ordinary new item, with context -1 for the store. Its
            // arrival is what brings up the opening dialog.
            var news = new AddInventory();
            news.items.Add(new Item { transient_id = 7, type = IdOf("BOX_EPIC"), context = -1 });
            Account.Current.Map = MapType.Type.HUB;
            Tell(news);
        }, 0.6f);
        ThenSee("and wants to be opened", () => DialogManager.Instance!.TopMostDialog is BoxOpeningDialog);
        Then("later", () => DialogManager.Instance!.PopAllDialogs());
        Then("the free one", () => Tap(Item(0).Find("Sign/Free")!), 0.6f);
        // The state changes under an open dialog. It must follow and show the clock without being
        // opened again.
        Then("it was taken elsewhere", () => TellChests(false), 0.4f);
        ThenSee("its clock stands on the button", () => DialogManager.Instance!.TopMostDialog!.Object.Find("Left/Deal/Wait")!.Active);
        Then("close", () => DialogManager.Instance!.CloseCurrent());
        ThenTapIn(null, "Views/Shop/Back");
        ThenSee("back in the harbour", () => !Shop.Active && Hub.Find("Harbour")!.Active);
    }
}
