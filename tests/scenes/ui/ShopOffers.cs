/*
 * Follows offers from their arrival to being sold out, in the harbour and on four pages of the
 * shop. Make builds an offer from a few values; Visit sends seven of them in one message and then
 * works through the popup, the harbour's list, the posters and the end of their stock. One offer,
 * OFFER_HELP, is paid for in resources and bought for real, while the others are priced in money
 * and are just looked at. The account's queueing flag holds the popup back at first, so it must be
 * set before the offers are told.
 */
using Zorth.Client.Accounts;
using Zorth.Client.Items;
using Zorth.Client.Meta.Shops;
using Zorth.Client.Ui;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Tables;

namespace Zorth.Scenes;

/// <summary>Offers call in the harbour and hang in the shop; the best one lies above the pearls.</summary>
public sealed class ShopOffers : ShopScene
{
    private IAPController? m_store;

    internal override string[] MeantSo => ["/Posters/Viewport/"];

    private static Dialog Top => DialogManager.Instance!.TopMostDialog!;

    /// <summary>
    /// Close may come before Visit has made the store, so m_store can be null. The store goes
    /// before the base scene closes.
    /// </summary>
    internal override void Close()
    {
        m_store?.Object.DestroyNow();
        base.Close();
    }

    /// <summary>
    /// Builds one offer. A product of 0 means no price in money, and the caller then has to add
    /// resources to the price. Items and resources may both be given, or one of them left empty.
    /// </summary>
    private static TargetedOffer Make(uint place, string name, string ground, float value, uint product, string[] items, params (ResourceType.Type Type, uint Amount)[] resources)
    {
        // The place also serves as offer id, so two offers may share a name and still be told
        // apart. Higher places expire later: place 1 gives 30 * 100,000 and place 5 gives 30 *
        // 260,000. The icon drops the first six letters of the name, so OFFER_CREW becomes
        // offers/crew; a name shorter than that throws.
        var offer = new TargetedOffer
        {
            placement = place,
            offer_id = place,
            expires_at = 30 * (60_000 + 40_000 * place),
            expiration_timestamp = GameTime.UtcNow.ToUnixTimeSeconds(),
            stock = 1,
            contents = new OfferBundleContents(),
            price = new OfferBundlePrice(),
            client_data = new OfferClientData { name = name, description = name + "_DESC", background_image = ground, value = value, banner_icon = "offers/" + name[6..].ToLowerInvariant() },
        };
        if (product > 0)
            offer.price.iap_id = product;
        // Without items there are just resources to show, two in OFFER_HELP, and they stand in the
        // vertical layout. Offers with items use the one with four cells.
        var group = new Data.OfferContentGroup { layout = items.Length == 0 ? Data.OfferContentGroup.Layout.TWO_VERTICAL : Data.OfferContentGroup.Layout.FOUR_BOTTOM };
        // Items go in before resources. Visit counts on this when it reaches into cells[0].item,
        // which would be unset on a cell that holds a resource.
        group.cells.AddRange(items
            .Select(item => new Data.OfferContentGroupCell { item = new OfferBundleItem { type_id = IdOf(item) }, name = BaseItemRow.GetRow<BaseItemRow>(item)!.Name }));
        group.cells.AddRange(resources.Select(r => new Data.OfferContentGroupCell { resource = new OfferBundleResource { resource = r.Type, amount = r.Amount } }));
        offer.client_data.content_groups.Add(group);
        return offer;
    }

    /// <summary>
    /// The same offer for two places, 5 and 7, differing in id and time of expiry.
    /// </summary>
    private static TargetedOffer Admiral(uint place) =>
        Make(place, "OFFER_ADMIRAL", "shop/offer", 65, 53, ["BOX_EPIC", "SKIN_STRIKER_S2"], (ResourceType.Type.HC, 900));

    protected override void Visit()
    {
        m_store = SceneObject.Create("Store").AddComponent<IAPController>();
        // Started before the offers are told, since all but OFFER_HELP have their price in the
        // store.
        m_store.Initialize(new Orvex.Session(new Orvex.IdentitySessionParameters()));
        // Product 0, so its price is put together below: 55 pearls and 20 crew. It is also the one
        // offer here given a banner and a popup mode, which is why a single popup and a single
        // entry in the harbour are expected.
        var help = Make(1, "OFFER_HELP", "shop/offerBlue", 35, 0, [], (ResourceType.Type.SC_UPGRADE_R2, 15), (ResourceType.Type.SC_ITEM, 480));
        help.price.resource.Add(new OfferBundleResource { resource = ResourceType.Type.HC, amount = 55 });
        help.price.resource.Add(new OfferBundleResource { resource = ResourceType.Type.SC_CREW, amount = 20 });
        (help.client_data.banner_mode, help.client_data.popup_mode, help.client_data.banner_icon) = (OfferClientData.BannerMode.VISIBLE, OfferClientData.PopupMode.ONCE, "shop/tabOffers");
        Then("offers arrive", () =>
        {
            // The order of adding matters, as two offers are changed by position further down:
            // offers[0] is the one at place 2 and offers[1] the one at place 6.
            var offers = new TargetedOffers();
            offers.offers.Add(Make(2, "OFFER_STARTER", "shop/offerBlue", 70, 51, ["SCATTER_GUN_R3_E1", "BOX_UNCOMMON"], (ResourceType.Type.HC, 150), (ResourceType.Type.SC_ITEM, 1500)));
            offers.offers.Add(Make(6, "OFFER_CREW", "shop/offerGreen", 60, 52, ["BOX_RARE"], (ResourceType.Type.HC, 250), (ResourceType.Type.SC_CREW, 2500)));
            offers.offers.Add(Make(3, "OFFER_CREW", "shop/offerGreen", 60, 52, ["BOX_RARE"], (ResourceType.Type.HC, 250), (ResourceType.Type.SC_CREW, 2500)));
            offers.offers.Add(Make(4, "OFFER_STARTER", "shop/offerBlue", 70, 51, ["SCATTER_GUN_R3_E1", "BOX_UNCOMMON"], (ResourceType.Type.HC, 150), (ResourceType.Type.SC_ITEM, 1500)));
            offers.offers.Add(Admiral(5));
            offers.offers.Add(Admiral(7));
            offers.offers.Add(help);
            // Both starters, at places 2 and 4, get the tag line, yet the Offers page is later
            // expected to show it once.
            foreach (var once in offers.offers.Where(offer => offer.client_data.name == "OFFER_STARTER"))
                once.client_data.tag_line = "MI_OFFER_ONCE";
            // One has something that only the server's tables know.
            offers.offers[0].client_data.content_groups[0].cells[0].item!.type_id = 999;
            // One tells what its contents are about.
            var crew = offers.offers[1].client_data.content_groups[0];
            (crew.name, crew.promo_text, crew.icon, crew.details_type) = ("BOX_RARE", "MT_OFFERS", "shop/tabChests", Data.OfferContentGroup.DetailsType.STAT);
            Account.Current.IsQueueing = true;
            // Told after IsQueueing is set; the other way round, the popup could come before the
            // flag holds it back.
            Tell(offers);
        }, 0.8f);
        ThenSee("none comes while a battle is awaited", () => !DialogManager.Instance!.IsShowingDialog());
        // Clearing the flag must be enough: the offers aren't told again, so the popup has to have
        // been kept waiting.
        Then("the captain stays", () => Account.Current.IsQueueing = false, 0.3f);
        ThenSee("one shows itself", () => Top is OfferDialogNew);
        Then("take it", () => Tap(Top.Object.Find("Poster/Buy")!), 0.5f);
        ThenSee("both prices are told", () => Top is ConfirmationDialog);
        // Closes the poster and the question together. Nothing may be paid, which the sums after
        // the real purchase bear out.
        Then("rather later", () => DialogManager.Instance!.PopAllDialogs(), 0.5f);
        ThenSee("it waits in the list", () => Hub.GetAllInChildren<OfferTodoEntry>().Count == 1);
        // The same three that hang on the Offers page further down.
        ThenSee("the shop's door tells how many are new", () => Hub.Find("Harbour/BottomMiddleButtons/ShopButton/Free/Label")!.Require<Label>().Text == "3");
        Then("look again", () => Tap(Hub.GetInChildren<OfferTodoEntry>()!.Object), 0.5f);
        Then("take it now", () => Tap(Top.Object.Find("Poster/Buy")!), 0.3f);
        Then("yes", () => Tap(Top.Object.Find("Foot/Ok")!), 0.6f);
        // The price is 55 pearls and 20 crew, so 640 and 3420 are there before. Had the first,
        // cancelled try been paid as well, both sums would be lower.
        ThenSee("all is paid, and it is gone", () => ZorthResources.Get(ResourceType.Type.HC) == 585 && ZorthResources.Get(ResourceType.Type.SC_CREW) == 3400
            && !DialogManager.Instance!.IsShowingDialog() && Hub.GetAllInChildren<OfferTodoEntry>().Count == 0);
        ThenTapIn(null, "Harbour/BottomMiddleButtons/ShopButton");
        ThenSee("one hangs over the market", () => Shop.Find("Pages/Market")!.GetAllInChildren<Offer>().Count == 1);
        ThenTapIn(null, "Views/Shop/Tabs/List/Chests", 0.6f);
        Then("and one over the chests", () => Tap(Shop.Find("Pages/Chests/Special")!.Children[0]), 0.6f);
        ThenSee("it is a whole poster", () => Top is OfferDialogNew);
        ThenEscape();
        Then("it folds up", () => { }, 0.5f);
        ThenTapIn(null, "Views/Shop/Tabs/List/Offers", 0.6f);
        ThenSee("one comes only once", () => Shop.Find("Pages/Offers")!.GetAllInChildren<Offer>().Count(offer => offer.Object.Find("TagLine")!.Active) == 1);
        // Three is the smallest number of cells any of the money offers has: a crew offer has one
        // box and two resources, the admiral two items and one resource. An item with an unknown
        // type must still get its cell.
        ThenSee("three hang there, all with their contents", () => Shop.Find("Pages/Offers")!.GetAllInChildren<Offer>() is { Count: 3 } posters
            && posters.TrueForAll(poster => poster.GetAllInChildren<Client.Meta.Shops.OfferContentGroupCell>().Count >= 3));
        Then("what is in it?", () => Tap(Shop.Find("Pages/Offers")!.GetAllInChildren<Offer>()[1].Object.Find("Groups/First/Head/Details")!), 0.6f);
        ThenSee("the chest tells it", () => Top is BoxInfoDialog);
        Then("so much", () => DialogManager.Instance!.PopAllDialogs(), 0.3f);
        ThenTapIn(null, "Views/Shop/Tabs/List/Pearls", 0.6f);
        ThenSee("the best lies above the pearls", () => Shop.Find("Pages/Pearls")!.GetAllInChildren<Offer>().Count == 1);
        Then("all are bought", () =>
        {
            // Make gave each offer a stock of 1. Here 0 is told for three places, one message
            // each, and the list of offers isn't sent again.
            foreach (var place in new uint[] { 2, 4, 5 })
                Tell(new OfferStock { placement_id = place, stock = 0 });
        }, 0.4f);
        ThenTapIn(null, "Views/Shop/Tabs/List/Offers", 0.6f);
        // A sold-out offer keeps its place on the page and shows the Owned sign, unlike
        // OFFER_HELP, which left the harbour's list once bought.
        ThenSee("they say whose they are", () => Shop.Find("Pages/Offers")!.GetAllInChildren<Offer>()[0].Object.Find("Owned")!.ActiveInScene);
        ThenTapIn(null, "Views/Shop/Tabs/List/Market", 0.6f);
    }
}
