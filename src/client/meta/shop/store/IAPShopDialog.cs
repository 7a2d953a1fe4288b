/*
 * Fills the placements with products and keeps them in step with the store, premium and the
 * current sale. Enabling the object runs Refresh, whose routine waits for the store, assigns the
 * products and ends with HandleShopChange, which sets the labels. Later events repeat only what
 * they affect: a change of premium repeats everything, a purchase status sets whether the
 * placements can be clicked, and a sale or a change of the shop sets the labels.
 */
using System.Collections;
using System.Globalization;
using Orvex;
using Zorth.Client.Accounts;
using Zorth.Client.Net;
using Zorth.Client.Ui;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Rules.Tables;
using Analytics = Zorth.Client.Platform.Analytics;

namespace Zorth.Client.Meta.Shops;

/// <summary>
/// The part of the shop's screen that sells for real money: pearls, premium, gold and sugar. Although its class is a dialog, it is opened by enabling
/// its object, and not on the stack of dialogs.
/// </summary>
public sealed class IAPShopDialog : Dialog
{
    private const float FlashSeconds = 30;

    [Bound] private SceneObject m_pearlShop = null!;
    [Bound] private SceneObject m_loadingIndicator = null!;
    [Bound] private TextLocalizer m_status = null!;
    [Bound] private List<ControlGroup> m_placementsRoots = [];
    [Bound] private List<IAPItem> m_placements = [];
    [Bound] private SceneObject m_subscriptionsRoot = null!;
    [Bound] private SceneObject m_subscriptionOngoing = null!;
    [Bound] private CountdownTimer m_timeRemaining = null!;
    [Bound] private SceneObject m_iapSaleRibbon = null!;
    [Bound] private CountdownTimer m_iapSaleTimer = null!;
    /// <summary>
    /// Holds only placements that got a row, by the row's ID, so HandleShopChange leaves the labels
    /// of the others alone.
    /// </summary>
    private readonly Dictionary<uint, IAPItem> m_iapIdToPlacementMap = [];
    private bool m_placementsPrepared;
    private Routine? m_flash;

    /// <summary>Where the player came from, for analytics.</summary>
    public string Source { get; set; } = "";

    /// <summary>Opens the page for pearls. False if the scene has no shop.</summary>
    public static bool OpenPearls(string source)
    {
        // This comes before the search for the shop, so the dialogs are gone even when the result
        // is false.
        DialogManager.Instance?.PopAllDialogs();
        if (Scenes.FindOne<IAPShopDialog>(true) is not { } shop)
            return false;
        shop.Source = source;
        shop.Object.Active = true;
        shop.m_pearlShop.Active = true;
        return true;
    }

    [Door("pearls")]
    private static void OpenPearls() => OpenPearls("Balance");

    /// <summary>Premium is sold on the same page as pearls.</summary>
    [Door("premium")]
    private static void OpenSubscriptions(string source) => OpenPearls(source);

    protected override void OnEnable()
    {
        this.Listen(Account.Current.OnPremiumChanged, Refresh);
        this.Listen(IAPController.OnPurchaseStatusChanged, _ => ShowAllowed());
        this.Listen(IAPController.OnProductPurchaseSucceeded, OnProductPurchaseSucceeded);
        this.Listen(ShopController.OnChanged, HandleShopChange);
        this.Listen(IAPSaleController.OnIAPSaleAdded, _ => HandleShopChange());
        this.Listen(IAPSaleController.OnIAPSaleExpired, _ => HandleShopChange());
        Refresh();
    }

    private void Refresh()
    {
        // Keeps HandleShopChange from working on old placements until the routine has prepared
        // them again.
        m_placementsPrepared = false;
        StartRoutine(Prepare());
    }

    private IEnumerator Prepare()
    {
        m_loadingIndicator.Active = true;
        ShowStatus("MI_IAP_FETCHING_CATALOG");
        // Without an Instance the wait ends too, and the next check then shows the failure text.
        yield return Wait.Until(() => IAPController.Instance is not { State: IAPController.Status.INITIALIZING });
        if (IAPController.Instance is not { State: IAPController.Status.READY })
        {
            m_loadingIndicator.Active = false;
            ShowStatus("MI_IAP_FETCHING_CATALOG_FAILED");
            yield break;
        }
        PreparePlacements(IAPController.Instance);
        m_status.Object.Active = false;
        foreach (var root in m_placementsRoots)
            root.Object.Active = true;
        // The loading indicator is still on from the start of the routine. This turns it off, or
        // leaves it on if nothing can be bought at the moment.
        ShowAllowed();
        var isPremium = Account.Current.IsPremium();
        m_subscriptionsRoot.Active = !isPremium;
        m_subscriptionOngoing.Active = isPremium;
        m_timeRemaining.Object.Active = !Account.Current.PremiumIsAutoRenew;
        m_timeRemaining.TargetFrame = Account.Current.PremiumExpiresAt;
        HandleShopChange();
    }

    /// <summary>Shows a text instead of the products.</summary>
    private void ShowStatus(string text)
    {
        m_status.Object.Active = true;
        m_status.TextID = text;
        foreach (var root in m_placementsRoots)
            root.Object.Active = false;
        m_iapSaleRibbon.Active = false;
    }

    private void ShowAllowed()
    {
        var isAllowed = IAPController.CanBuy;
        m_loadingIndicator.Active = !isAllowed;
        foreach (var root in m_placementsRoots)
            UIUtils.SetInteractable(root, isAllowed);
    }

    private void PreparePlacements(IAPController store)
    {
        m_iapIdToPlacementMap.Clear();
        for (var i = 0; i < m_placements.Count; i++)
        {
            // Placements count from 1 and the list from 0: m_placements[0] gets the product of
            // placement 1. The order of the list is therefore part of the data, and
            // OnProductPurchaseSucceeded relies on it in reverse.
            var product = store.GetProduct((int)IAPContext.IAPShop, i + 1, out var row);
            m_placements[i].Prepare(row, product, store.GetProduct((int)IAPContext.IAPShop, i + 1, out _, true), this);
            if (row != null)
                m_iapIdToPlacementMap[row.ID] = m_placements[i];
        }
        // Moving each item to the end in ascending order leaves them sorted: orders 3, 1, 2 are
        // moved as 1, 2, 3. Items without an order are not moved and so end up in front.
        foreach (var item in m_placements.Where(item => item.Row?.Order != null).OrderBy(item => item.Row!.Order))
            item.Object.MoveLast();
        m_placementsPrepared = true;
    }

    private void HandleShopChange()
    {
        // Events can arrive while Prepare still waits. Nothing is lost by ignoring them, since
        // Prepare calls this method at its end and it reads the current state.
        if (!m_placementsPrepared)
            return;
        // The routine of an earlier sale would otherwise start the flashing at that sale's time,
        // even if a newer sale runs longer or there is none.
        m_flash?.Stop();
        var sale = IAPSaleController.IAPSale;
        m_iapSaleRibbon.Active = sale != null;
        SetFlashing(false);
        foreach (var item in m_iapIdToPlacementMap.Values)
        {
            item.SetUnlimitedDoubleValueLabelVisible(sale != null);
            item.SetDoubleValueLabelVisible(false);
        }
        // During a sale the counters of purchases don't matter: all mapped items already show the
        // unlimited label, and the label for the first purchase stays hidden.
        if (sale != null)
        {
            m_iapSaleTimer.TargetFrame = sale.expiration_frame;
            m_flash = StartRoutine(FlashAtTheEnd(sale.expiration_frame));
            return;
        }
        // Without a sale, an item shows double value only if its counter is 0. An item without a
        // counter keeps the label hidden, as do all items while there is no Shop.
        foreach (var counter in ShopController.Shop?.pearl_pack_purchase_counters ?? [])
        {
            if (m_iapIdToPlacementMap.TryGetValue(counter.iap_id, out var item))
                item.SetDoubleValueLabelVisible(counter.count == 0);
        }
    }

    private IEnumerator FlashAtTheEnd(uint frame)
    {
        yield return RealtimeConnection.WaitFor(frame, FlashSeconds);
        // The flashing stays on until HandleShopChange runs again, which the end of the sale
        // brings about.
        SetFlashing(true);
    }

    private void SetFlashing(bool isFlashing)
    {
        foreach (var flash in m_pearlShop.GetAllInChildren<UIFlash>(true))
            flash.Enabled = isFlashing;
    }

    public void Buy(Billing.Product product)
    {
        IAPController.Instance?.Buy(product);
        // Logs the choice only. A completed purchase is logged by OnProductPurchaseSucceeded, with
        // the same Source.
        Analytics.Log("shop_iap_selected", new Dictionary<string, string>
        {
            ["iap_id"] = product.GetStoreProductName(),
            ["pearl_balance"] = ZorthResources.Get(ResourceType.Type.HC).ToString(CultureInfo.InvariantCulture),
            ["source"] = Source,
        }, true);
    }

    private void OnProductPurchaseSucceeded(string productName)
    {
        Analytics.Log("shop_iap_purchased", new Dictionary<string, string> { ["iap_id"] = productName, ["source"] = Source }, true);
        // The name must be the ID of a row in plain digits. The effect also needs a placement from
        // 1 to m_placements.Count, where placement 3 means m_placements[2], and content above
        // zero. If any of this is missing, the purchase is logged but no effect appears.
        if (StaticData.IAPs.SingleOrDefault(row => row.ID.ToString(CultureInfo.InvariantCulture) == productName) is { Placement: > 0 and var place } row
            && place <= m_placements.Count && IAPController.ContentOf(row) is { Value: > 0 } content)
            EffectController.Instance?.Spawn(content.Type, CanvasCameras.ToScreen(m_placements[place - 1].Transform.Position, null), (uint)content.Value);
    }

    public void OpenSubscriptionInfo() => SubscriptionInfoDialog.Create().Show();
}
