/*
 * Runs the shop screen from opening to closing. Each door calls Show, which closes the open
 * dialogs, activates the screen and then the page that the door picked. When the screen is
 * enabled, it brings up the stage behind it, subscribes to chest, market, purchase and offer
 * events, and draws everything once. PrepareGacha matches the items on display with the chests in
 * ShopController.Gacha, which owns the data; this class keeps only the objects that show it.
 */
using Zorth.Client.Accounts;
using Zorth.Client.Net;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Tables;

namespace Zorth.Client.Meta.Shops;

/// <summary>The shop's screen. Opens its pages, and updates the chests and badges.</summary>
public sealed class ShopUI : SingletonBehaviour<ShopUI>
{
    [Bound] private SceneObject m_gachas = null!;
    [Bound] private SceneObject m_gachaTemplate = null!;
    [Bound] private CountBubble m_gachaNotification = null!;
    [Bound] private SceneObject m_chests = null!;
    [Bound] private SceneObject m_offers = null!;
    [Bound] private CountBubble m_offerNotification = null!;
    [Bound] private SceneObject m_supplies = null!;
    [Bound] private MarketShop m_market = null!;
    [Bound] private SceneObject m_ships = null!;
    [Bound] private SceneObject m_paints = null!;
    [Bound] private SceneObject m_goods = null!;
    [Bound] private SceneObject m_goodsTab = null!;
    private ShopStage? m_stage;

    [Door("shop")]
    private static void Open() => Show(null);

    [Door("chests")]
    private static void OpenChests() => Show(ui => ui.m_chests);

    [Door("buy-ship")]
    private static void OpenShips() => Show(ui => ui.m_ships);

    [Door("buy-paint")]
    private static void OpenPaints() => Show(ui => ui.m_paints);

    [Door("buy-item")]
    private static void OpenGoods() => Show(ui => ui.m_goods);

    [Door("offers")]
    private static void OpenOffers() => Show(ui => ui.m_offers);

    [Door("supplies")]
    private static void OpenSupplies() => Show(ui => ui.m_supplies);

    private static void Show(Func<ShopUI, SceneObject>? page)
    {
        DialogManager.Instance?.PopAllDialogs();
        // Without a ShopUI in the scenes, the dialogs are closed but nothing opens.
        if (Scenes.FindOne<ShopUI>(true) is not { } ui)
            return;
        ui.Object.Active = true;
        page?.Invoke(ui).Active = true;
    }

    protected override void OnCreate()
    {
        base.OnCreate();
        // Read once on creation: the tab shows when the setting is missing or 0, and any other
        // number hides it.
        m_goodsTab.Active = StaticData.GetConfigIntOrDefault("HIDE_ITEMS_SHOP", 0) == 0;
    }

    protected override void OnEnable()
    {
        m_stage = Scenes.FindOne<ShopStage>(true);
        m_stage?.Object.Active = true;
        this.Listen(ShopController.OnGachaChanged, PrepareGacha);
        this.Listen(ShopController.OnChanged, m_market.ShowBadge);
        this.Listen<BuyResult>(_ => m_market.ShowBadge());
        this.Listen(OfferController.OnOfferAdded, _ => ShowOfferBadge());
        // The events report only later changes, so the current state has to be drawn here. The
        // tutorial trigger comes last, when chests and badges are in place.
        PrepareGacha();
        m_market.ShowBadge();
        ShowOfferBadge();
        Account.Current.OnEntered.Invoke(TutorialRow.Trigger.ENTER_SHOP);
    }

    protected override void OnDisable()
    {
        // The stage may already be destroyed when this runs, for example while a scene is torn
        // down.
        if (m_stage.IsAlive())
            m_stage.Object.Active = false;
    }

    private void PrepareGacha()
    {
        if (ShopController.Gacha is not { } state)
            return;
        // Starts as all items on display. The loop takes out those it uses again, so what remains
        // belongs to chests that are gone or have no description, and is destroyed at the end.
        var before = m_gachas.GetAllInChildren<GachaItem>(true);
        foreach (var chest in state.gachas.Where(chest => !ShopController.IsInHarbour(chest)))
        {
            // The ID alone must identify the row here, as SingleOrDefault throws on a second
            // match.
            if (StaticData.GachaUIDescriptions.SingleOrDefault(row => row.ID == chest.id) is not { } description)
            {
                Log.Warning($"No table describes chest {chest.id}");
                continue;
            }
            var item = before.Find(item => item.GachaID == chest.id);
            if (item == null)
                item = m_gachaTemplate.Copy(m_gachas).Require<GachaItem>();
            else
                before.Remove(item);
            item.Object.Active = true;
            item.Prepare(description, chest);
            // Moving each item to the end in turn gives the items the order of the list, which
            // ShopController sorts by id, wherever new copies were inserted.
            item.Object.MoveLast();
        }
        foreach (var item in before)
            item.Object.Destroy();
        m_gachaNotification.Count = ShowChestNotification() ? 1 : 0;
    }

    /// <summary>Whether one of the first two chests is free now. The others never are.</summary>
    public static bool ShowChestNotification() => ShopController.Gacha?.gachas.Take(2).Any(chest => chest.available && ShopController.IsFree(chest)) == true;

    /// <summary>
    /// A seen day of 0 counts as not seen. Of three offers, one sold out and one seen on day 12,
    /// only the third counts.
    /// </summary>
    private static int CountNewOffers() => OfferController.Instance?.In(OfferPlacementRow.PlacementType.SHOP)
        .Count(offer => !OfferController.IsSoldOut(offer) && OfferController.OfferSeenDay(offer) == 0) ?? 0;

    public void ShowOfferBadge() => m_offerNotification.Count = CountNewOffers();

    /// <summary>What the badges of the shop's pages add up to: what is free, and offers that the player hasn't seen.</summary>
    public static int CountNews() => (ShowChestNotification() ? 1 : 0) + (MarketShop.ShowMarketNotification() ? 1 : 0) + CountNewOffers();
}
