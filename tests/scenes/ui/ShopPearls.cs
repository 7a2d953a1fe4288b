/*
 * Goes through buying pearls and premium for money, with the store's bookkeeping and the server
 * both played by the test. The store exists from the start but is opened later, so the page is
 * seen without packs first and with them after. One purchase is called off and one carried
 * through, and IsPurchaseAllowed shows that a second can't begin while the first is open. After
 * that come a sale, running premium and its daily reward, each set off by a message or by changing
 * the account.
 */
using Zorth.Client.Accounts;
using Zorth.Client.Meta.Shops;
using Zorth.Client.Ui;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Proto;

namespace Zorth.Scenes;

/// <summary>Pearls and premium for money: the first time twice as many, or for all during a sale.</summary>
public sealed class ShopPearls : ShopScene
{
    private IAPController? m_store;

    /// <summary>
    /// Counts from 1, unlike Children, so that Pack(1) goes with iap_id 1 in the counters told
    /// below.
    /// </summary>
    private SceneObject Pack(int place) => Shop.Find("Pages/Pearls/Upper")!.Children[place - 1];

    private static Dialog Top => DialogManager.Instance!.TopMostDialog!;

    internal override void Close()
    {
        m_store?.Object.DestroyNow();
        base.Close();
    }

    protected override void Visit()
    {
        m_store = SceneObject.Create("Store").AddComponent<IAPController>();
        // Answers yes at once, so a purchase goes straight on to wait for the server's word.
        Orvex.Billing.RecordPurchase = (_, answer) => answer(true);
        Then("what was bought before is told", () =>
        {
            var shop = new Proto.Shop { id = 1, seen = true, expiration_time = 30 * 9000, hurry_cost_multiplier = 1 };
            // Pack 1 has been bought once and packs 2 to 6 not at all, so the sign for the first
            // time must be missing on 1 and present on 2.
            for (uint id = 1; id <= 6; id++)
                shop.pearl_pack_purchase_counters.Add(new PearlPackPurchaseCounter { iap_id = id, count = id == 1 ? 1u : 0 });
            Tell(shop);
        });
        ThenTapIn(null, "Harbour/BottomMiddleButtons/ShopButton");
        ThenTapIn(null, "Views/Shop/Tabs/List/Pearls", 0.8f);
        ThenSee("the store is closed", () => !Shop.Find("Pages/Pearls/Upper")!.Active);
        Then("it opens", () =>
        {
            m_store!.Initialize(new Orvex.Session(new Orvex.IdentitySessionParameters()));
            // The shop is shut so that the next two steps open the page afresh, now with the store
            // running.
            Shop.Active = false;
        });
        ThenTapIn(null, "Harbour/BottomMiddleButtons/ShopButton");
        ThenTapIn(null, "Views/Shop/Tabs/List/Pearls", 0.6f);
        ThenSee("what wasn't bought yet counts twice", () => Pack(2).Find("First")!.Active && !Pack(1).Find("First")!.Active);
        Then("the bowl, please", () => Tap(Pack(3).Find("Paper")!), 0.6f);
        // While the question is open no other purchase may start.
        ThenSee("the store asks", () => Top is GenericConfirmationDialog && !m_store!.IsPurchaseAllowed());
        Then("rather not", () => DialogManager.Instance!.CloseCurrent(), 0.3f);
        // Calling it off has to free the store again, or the next try would be stuck.
        ThenSee("nothing happened", () => m_store!.PurchaseState == IAPController.PurchaseStatus.CANCELLED && m_store.IsPurchaseAllowed());
        Then("yes, the bowl", () => Tap(Pack(3).Find("Paper")!), 0.4f);
        Then("buy it", () => Tap(Top.Object.Find("Foot/Yes")!), 0.4f);
        ThenSee("the server looks it up", () => m_store!.PurchaseState == IAPController.PurchaseStatus.RT_PROCESSING);
        Then("it has brought them", () =>
        {
            // The message of success carries no amount, so the pearls are set by hand first. What
            // the message must do is end the wait and allow the next purchase.
            ZorthResources.Set(ResourceType.Type.HC, 1640);
            Tell(new InAppPurchaseSucceeded());
        }, 0.5f);
        ThenSee("one can buy again", () => m_store!.IsPurchaseAllowed());
        Then("a week of premium", () => Tap(Shop.Find("Pages/Pearls/Top/Premium/Buy/Spans")!.Children[0]), 0.6f);
        Then("too dear", () => DialogManager.Instance!.CloseCurrent(), 0.2f);
        Then("how it works", () => Tap(Shop.Find("Pages/Pearls/Top/Premium/Info")!), 0.6f);
        Then("ah", () => DialogManager.Instance!.CloseCurrent(), 0.2f);
        Then("a sale begins", () => Tell(new IAPSale { expiration_frame = 30 * 90_000, expiration_time = (ulong)GameTime.UtcNow.ToUnixTimeSeconds() }), 0.8f);
        ThenSee("it is told", () => Top is IAPSaleDialog);
        Then("have a look", () => Tap(Top.Object.Find("Ok")!), 0.8f);
        // Pack 1 had no sign for the first time, so its Sale sign shows that the sale also covers
        // what was bought before.
        ThenSee("all heaps are larger", () => Pack(3).GetInChildren<PriceLabel>()!.Cost?.Value == 1000 && Pack(1).Find("Sale")!.Active);
        Then("premium runs", () =>
        {
            Account.Current.Map = MapType.Type.HUB;
            Account.Current.PremiumExpiresAt = 30 * 86400 * 6;
            // Setting the fields by hand tells nobody, so the event is raised by hand too, and
            // last, when its listeners can already read the new time.
            Account.Current.OnPremiumChanged.Invoke();
        }, 0.5f);
        ThenSee("it tells how long", () => Shop.Find("Pages/Pearls/Top/Premium/Running")!.Active);
        // Shown directly, without a message; the reward is made up on the spot.
        Then("its pearls of the day", () => SubscriptionRewardDialog.Create(new Reward { resource = new Resource { type = ResourceType.Type.HC, amount = 20 } }).Show(), 0.6f);
        Then("thanks", () => Tap(Top.Object.Find("Ok")!), 0.3f);
        Then("short of pieces", () => ShipPieceShopDialog.Create(ResourceType.Type.SHIP_SC_STRIKER).Show(), 0.6f);
    }
}
