/*
 * Opens one dialog after another in which something is sold, and checks whether the payment notice
 * is in it. Visit first turns the law on, makes a consent that hasn't been answered and tells a
 * small shop and a few chests. Look then does the same for each case: open, check the notice,
 * close everything. Close switches the payment services off again and removes the store.
 */
using Orvex;
using Zorth.Client.Items;
using Zorth.Client.Meta.Shops;
using Zorth.Client.Platform;
using Zorth.Client.Ui;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Tables;

namespace Zorth.Scenes;

/// <summary>Where the law on payments holds, its notice stands beside every price in what money can buy, and packs ask once more.</summary>
public sealed class ShopNotices : ShopScene
{
    private static readonly Func<string, IReadOnlyList<Consents.Consent>> s_asked = Consents.ListRequired;
    private readonly Session m_session = new(new IdentitySessionParameters());
    private IAPController? m_store;

    private static Dialog Top => DialogManager.Instance!.TopMostDialog!;

    /// <summary>
    /// Asks for exactly one button, so a dialog that shows the notice twice fails as surely as one
    /// without it.
    /// </summary>
    private static bool HasNotice => Top.GetAllInChildren<PSANoticeButton>().Count == 1;

    internal override void Close()
    {
        Ask(s_asked);
        // This switch is static and outlives the scene. Left on, it would bring the notice into
        // the scenes played after this one.
        PaymentServices.IsEnabled = false;
        // The store is still null if Visit never got to create it, hence the question mark.
        m_store?.Object.DestroyNow();
        base.Close();
    }

    /// <summary>
    /// Changes where the required consents come from and asks for them at once, so that the new
    /// list is used. Both callbacks are empty because nothing here waits for the answer.
    /// </summary>
    private void Ask(Func<string, IReadOnlyList<Consents.Consent>> asked)
    {
        Consents.ListRequired = asked;
        new Consents(m_session).GetConsents("en", _ => { }, (_, _) => { });
    }

    /// <summary>
    /// Opens something, compares the notice with what is expected and closes every dialog, so that
    /// the next look begins with none open. The action must leave the dialog in question on top.
    /// </summary>
    private void Look(string what, Action look, bool has = true)
    {
        Then(what, look, 0.6f);
        ThenSee(has ? "with the notice" : "without the notice", () => HasNotice == has);
        Then("rather not", () => DialogManager.Instance!.PopAllDialogs(), 0.2f);
    }

    protected override void Visit()
    {
        m_store = SceneObject.Create("Store").AddComponent<IAPController>();
        Then("the law holds", () =>
        {
            // The order counts: the law and the open consent are in place before the store starts
            // with the same session, and the goods are told last.
            PaymentServices.IsEnabled = true;
            Ask(_ => [new Consents.Consent(Consents.PaymentServicesAct, "1", Consents.Answer.NotAnswered, [new Consents.Section("notice-link", "About payments", "en", "https://example.com/law")])]);
            m_store!.Initialize(m_session);
            var good = new ShopItem { type = IdOf("HULL_SCREEN_R5_E1"), state = ShopItem.State.NOT_BOUGHT };
            good.price.Add(new Resource { type = ResourceType.Type.HC, amount = 500 });
            var market = new Proto.Shop { id = 1, seen = true, expiration_time = 30 * 9000, hurry_cost_multiplier = 1 };
            // The one good on the boards, so the first ShopItemIcon found in the shop is bound to
            // be this one, priced in pearls.
            market.items.Add(good);
            Tell(market);
            var chests = new GachaState();
            // One chest for gold and one for pearls, otherwise alike, so that a difference in the
            // notice can come from the price alone.
            chests.gachas.Add(new Proto.Gacha { id = 3, available = true, price = new Resource { type = ResourceType.Type.SC_ITEM, amount = 900 } });
            chests.gachas.Add(new Proto.Gacha { id = 5, available = true, price = new Resource { type = ResourceType.Type.HC, amount = 400 } });
            Tell(chests);
        });
        ThenTapIn(null, "Harbour/BottomMiddleButtons/ShopButton");
        Look("new goods for pearls", () => Tap(Shop.Find("Pages/Market/Counter/Buttons/Hurry")!));
        Look("a good for pearls", () => Shop.GetInChildren<ShopItemIcon>()!.GetInChildren<BaseItemIcon>()!.Click());
        ThenTapIn(null, "Views/Shop/Tabs/List/Chests");
        // Finds a chest by its id, so the order in the row doesn't matter. Single throws if the id
        // is missing or there twice.
        GachaItem Chest(uint id) => Shop.GetAllInChildren<GachaItem>().Single(chest => chest.GachaID == id);
        Look("a chest for pearls", () => Chest(5).OnClicked());
        // The single case in this scene that must show no notice, as the chest is paid for in
        // gold.
        Look("one for gold", () => Chest(3).OnClicked(), false);
        ThenTapIn(null, "Views/Shop/Tabs/List/Pearls");
        Look("pearls for money", () => Tap(Shop.Find("Pages/Pearls/Upper")!.Children[2].Find("Paper")!));
        // A plain step, because Look would close the dialog, and its Ok button is needed to reach
        // the second question, which is the one checked.
        Then("a month of premium", () => Tap(Shop.Find("Pages/Pearls/Top/Premium/Buy/Spans")!.Children[1]), 0.4f);
        Look("it is asked for once more", () => Tap(Top.Object.Find("Ok")!));
        Look("a ship's pieces", () =>
        {
            ShipPieceShopDialog.Create(ResourceType.Type.SHIP_SC_STRIKER).Show();
            // The notice is looked for in whatever is on top after the click, not in the list of
            // packs itself.
            Top.GetAllInChildren<ShipPieceShopPurchasable>()[1].BuyClicked();
        });
        Look("a ship for her pieces", () => BuyShipDialog.Create(BaseItemRow.GetRow<ShipRow>("SHIP_STRIKER")!).Show());
        // The price has an iap_id and no resources, which makes it an offer for money. It is shown
        // directly, so no list of offers has to be told.
        Look("an offer for money", () => OfferDialogNew.Create(new TargetedOffer
        {
            placement = 2,
            expires_at = 30 * 60_000,
            price = new OfferBundlePrice { iap_id = 51 },
            client_data = new OfferClientData { name = "OFFER_STARTER", description = "OFFER_STARTER_DESC" },
        }, "popup").Show());
        Look("room in the hold", () => Inventory.BuyInventory());
    }
}
