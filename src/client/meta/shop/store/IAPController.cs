/*
 * Takes a purchase for real money from the click to the goods. Begin waits for the session, and
 * Initialize opens the billing and listens to the server. BuyImpl hands an order to the billing,
 * OnProgress turns its answers into statuses, and InformServerAboutPurchase has the server check
 * the order. The server's answer ends in OnSucceeded or in a failure status. A targeted offer
 * first makes a round trip to the server, from BuyTargetedOffer to OnOfferReady, and joins the
 * same path in BuyImpl.
 */
using System.Collections;
using System.Globalization;
using System.Text;
using Orvex;
using Zorth.Client.Accounts;
using Zorth.Client.Audio;
using Zorth.Client.Battle.Sim;
using Zorth.Client.Net;
using Zorth.Client.Platform;
using Zorth.Client.Social.Friendships;
using Zorth.Client.Startup;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Net;
using Zorth.Rules.Tables;
using Product = Orvex.Billing.Product;
using StoreStatus = Orvex.Billing.PurchaseInfo.PurchaseStatus;

namespace Zorth.Client.Meta.Shops;

/// <summary>
/// Makes all purchases for real money. The store takes the order, the game's server checks it there and then gives the player the goods.
/// Screens listen to the events, and check <see cref="IsPurchaseAllowed"/> before they enable a button.
/// </summary>
public sealed class IAPController : SingletonPersistentBehaviour<IAPController>
{
    public enum Status
    {
        UNINITIALISED,
        INITIALIZING,
        READY,
    }

    /// <summary>
    /// The values with RT_ belong to the exchange with the game's server, the others to the store's
    /// side of an order. IsPurchaseAllowed names the statuses in which a new purchase may start, so
    /// a value added here blocks the shop until it is listed there too.
    /// </summary>
    public enum PurchaseStatus
    {
        IDLE,
        DISABLED,
        PROCESSING,
        CANCELLED,
        SUCCEEDED,
        WAITING,
        PENDING,
        FAILED,

        /// <summary>The server is checking the order.</summary>
        RT_PROCESSING,
        RT_COMPLETE,
        RT_FAILED,
        RT_PREPARING_OFFER,
        RT_OFFER_PURCHASE_READY,
        RT_OFFER_PURCHASE_FAILURE,
    }

    private const InAppPurchase.Provider Provider = InAppPurchase.Provider.SIMULATOR;
    /// <summary>
    /// Remembers across sessions whether the billing should still migrate the old wallet. It counts
    /// as true when nothing is saved, is cleared once the store opens, and is set again when the
    /// migration fails.
    /// </summary>
    private const string MigrationKey = "ShouldMigrateOldWallet";

    public static readonly ZorthEvent<Status> OnStateChanged = new();
    public static readonly ZorthEvent<PurchaseStatus> OnPurchaseStatusChanged = new();
    public static readonly ZorthEvent<TargetedOffer> OnTargetedOfferPurchaseSucceeded = new();

    /// <summary>Raised with the virtual name of the product, which is its id as text.</summary>
    public static readonly ZorthEvent<string> OnProductPurchaseSucceeded = new();

    private Billing? m_billing;
    /// <summary>
    /// At most one of this and m_productBeingPurchased is set, and OnSucceeded uses them to choose
    /// the event to raise. Both are null until the first purchase of the session, and a success
    /// then raises neither event.
    /// </summary>
    private TargetedOffer? m_offerBeingPurchased;
    private string? m_productBeingPurchased;

    /// <summary>
    /// The value is stored before the event is raised, so listeners such as UpdatePrices already
    /// read the new state.
    /// </summary>
    public Status State
    {
        get;
        private set
        {
            field = value;
            OnStateChanged.Invoke(value);
        }
    }

    public PurchaseStatus PurchaseState { get; private set; }

    protected override void OnCreate()
    {
        if (!AwakeBase())
            return;
        // The list is built anew at each call, so the names follow the current multipliers and
        // language.
        Billing.ListProducts = () => [.. StaticData.IAPs.Select(ToProduct)];
        Billing.RecordPurchase = (product, answer) => StartRoutine(RecordAtServer(product, answer));
        this.Listen(OnStateChanged, _ => UpdatePrices());
        this.Listen(OnPurchaseStatusChanged, _ => UpdatePrices());
        // The parse relies on ToProduct, which writes the row's id as the virtual name in the same
        // culture.
        this.Listen(OnProductPurchaseSucceeded, name => StoreFront.OnBought.Invoke(uint.Parse(name, CultureInfo.InvariantCulture)));
    }

    protected override void OnStart() => StartRoutine(Begin());

    protected override void OnDestroy()
    {
        base.OnDestroy();
        m_billing?.Dispose();
    }

    /// <summary>
    /// The price is in millionths of a euro: 4.99 becomes 4990000. Multiplying as a decimal keeps
    /// the rounding errors of binary fractions out, which the cast to ulong could otherwise turn
    /// into a price that is one millionth too low.
    /// </summary>
    private static Product ToProduct(IAPRow row) =>
        new(row.ID.ToString(CultureInfo.InvariantCulture), () => NameOf(row), row.IAPID, new Billing.CatalogPrice((ulong)((decimal)row.ReferencePrice * 1_000_000), "EUR"));

    /// <summary>The product's name in the store: its first resource with the amount, for example.</summary>
    private static string NameOf(IAPRow row)
    {
        // Premium is named by its days, even if the row also has content or belongs to an offer.
        // An offer's own name comes next.
        if (row.Duration is { } days)
            return Localization.Instance.Get("MT_PREMIUM") + ", " + string.Format(CultureInfo.InvariantCulture, Localization.Instance.Get("MI_PREMIUM_DAYS"), days);
        if (StaticData.OfferBundles.FirstOrDefault(offer => offer.IAPID == row.ID) is { } offer)
            return Localization.Instance.Get(offer.Name);
        // The amount includes the multiplier: 500 pearls with a first-time multiplier of 2 are
        // named as 1000. Without content or a row for its resource, the store's id serves as the
        // name.
        return ContentOf(row) is { } content && StaticData.Resources.SingleOrDefault(resource => resource.ResourceID == content.Type) is { } type
            ? PriceLabel.FormatCurrency(content.Value * CurrentMultiplier(row), false) + " " + Localization.Instance.Get(type.ResourceName)
            : row.IAPID;
    }

    /// <summary>By how much the content is multiplied now. Some packs contain more at the first purchase.</summary>
    private static int CurrentMultiplier(IAPRow row) =>
        ShopController.Shop?.pearl_pack_purchase_counters.Exists(counter => counter.iap_id == row.ID && counter.count == 0) == true ? row.FirstTimeMultiplier ?? 1 : 1;

    /// <summary>The first resource that a product contains.</summary>
    public static Price? ContentOf(IAPRow row) => StaticData.Bundles.SingleOrDefault(bundle => bundle.BundleID == row.BundleID)?.Resources is [var first, ..] ? first : null;

    /// <summary>Records a purchase at the practice server, where the game's server can check it.</summary>
    private static IEnumerator RecordAtServer(Product product, Action<bool> answer)
    {
        // The body is the encrypted id of the product. The request must live until the routine
        // goes on after the yield, and only the status 200 counts as recorded.
        using var request = WebRequest.Post(ServerEnvironment.StoreURL, LoginCipher.Encrypt(Encoding.UTF8.GetBytes(product.VirtualProductName), ServerEnvironment.LoginClientKey));
        yield return request;
        answer(request.Status == 200);
    }

    private IEnumerator Begin()
    {
        // Initialize needs the session, so the wait ends only when it is ready, the startup is
        // done and the player's own data has arrived.
        yield return Wait.Until(() => Bootstrap.Instance is { IsSessionReady: true, Status: Bootstrap.State.DONE } && InstanceController.Instance is { SelfReceived: true });
        Initialize(Bootstrap.Instance!.Session!);
    }

    /// <summary>Opens the store. Called once in a session.</summary>
    public void Initialize(Session session)
    {
        // The listeners are added before PendingIAPCheck is sent below, so that no answer to it is
        // missed. A second call would add them again, and each success would then be handled
        // twice.
        this.Listen<InAppPurchaseSucceeded>(_ => OnSucceeded());
        this.Listen<InAppPurchaseFailed>(_ => SetPurchaseStatus(PurchaseStatus.RT_FAILED));
        this.Listen<TargetedOfferPurchaseReady>(_ => OnOfferReady());
        this.Listen<TargetedOfferPurchaseFailure>(_ => SetPurchaseStatus(PurchaseStatus.RT_OFFER_PURCHASE_FAILURE));
        State = Status.INITIALIZING;
        m_billing = new Billing(session, Billing.Provider.Simulator, ZorthPrefs.GetBool(MigrationKey, true));
        // If opening fails, the state goes back to UNINITIALISED, and purchases are refused. The
        // last callback starts the same check at the server as a finished order.
        m_billing.Initialize(() =>
        {
            SetMigration(false);
            State = Status.READY;
        }, (code, text) =>
        {
            Log.Error($"Payment Initialize failed : '{text}'");
            if (code == Billing.ErrorCode.ErrorMigrationFailed)
                SetMigration(true);
            State = Status.UNINITIALISED;
        }, _ => InformServerAboutPurchase());
        RealtimeConnection.Send(new PendingIAPCheck { provider = Provider });
    }

    private static void SetMigration(bool isDue)
    {
        ZorthPrefs.SetBool(MigrationKey, isDue);
        ZorthPrefs.Save();
    }

    /// <summary>Whether the store is open and no purchase is in progress.</summary>
    public bool IsPurchaseAllowed() => State == Status.READY && PurchaseState is PurchaseStatus.IDLE or PurchaseStatus.DISABLED or PurchaseStatus.CANCELLED
        or PurchaseStatus.FAILED or PurchaseStatus.RT_COMPLETE or PurchaseStatus.RT_OFFER_PURCHASE_FAILURE;

    /// <summary>As <see cref="IsPurchaseAllowed"/>, but false if this object doesn't exist.</summary>
    public static bool CanBuy => Instance?.IsPurchaseAllowed() == true;

    /// <summary>
    /// The row is returned even if the store has no such product, so that a caller can tell the two
    /// cases apart, as BuyFromFeature does for its log.
    /// </summary>
    public Product? GetProduct(uint iapId, out IAPRow? row)
    {
        row = StaticData.IAPs.SingleOrDefault(r => r.ID == iapId);
        return row == null ? null : GetProduct(iapId);
    }

    public Product? GetProduct(int context, int placement, out IAPRow? row, bool isIapSaleProduct = false)
    {
        row = StaticData.IAPs.FirstOrDefault(r => r.Context == context && r.Placement == placement && r.IsIAPSaleProduct == isIapSaleProduct);
        return row == null ? null : GetProduct(row.ID);
    }

    /// <summary>
    /// Gives null before Initialize has created the billing. Products whose name isn't a number are
    /// passed over.
    /// </summary>
    public Product? GetProduct(uint iapId) =>
        m_billing?.GetProducts().FirstOrDefault(product => uint.TryParse(product.GetVirtualProductName(), CultureInfo.InvariantCulture, out var id) && id == iapId);

    /// <summary>
    /// While a purchase is in progress or the store is closed, the shop gets an empty list of
    /// prices. Otherwise each product gets a function, so the price is read when it is shown. Names
    /// must be numeric and unique here, or the dictionary can't be built.
    /// </summary>
    private void UpdatePrices() => StoreFront.SetPrices(!IsPurchaseAllowed() || m_billing is not { } billing ? []
        : billing.GetProducts().ToDictionary(product => uint.Parse(product.GetVirtualProductName(), CultureInfo.InvariantCulture), product => (Func<string>)(() => product.GetPrice().LocalizedPrice)));

    /// <summary>Buys a product by its id. The title is for the dialog that asks for a confirmation, if the law on payment services applies.</summary>
    [Door("store-purchase")]
    private static void BuyFromFeature((uint Product, string Title) wanted)
    {
        IAPRow? row = null;
        if (Instance is not { } store || store.GetProduct(wanted.Product, out row) is not { } product)
            Log.Error($"{(row == null ? "IAPRow" : "Product")} for IAP ID {wanted.Product} not found!");
        else if (PaymentServices.IsPaymentServicesActApplicable && ContentOf(row!) is { } content)
            BuyMissingCurrencyDialog.Create(() => store.Buy(product), content, product, wanted.Title).Show();
        else
            store.Buy(product);
    }

    public Product? GetProduct(string productName) => m_billing?.GetProducts().FirstOrDefault(product => product.GetVirtualProductName() == productName);

    /// <summary>
    /// Forgets an earlier offer, so that a success raises the event for products.
    /// </summary>
    public void Buy(Product product)
    {
        (m_offerBeingPurchased, m_productBeingPurchased) = (null, product.GetVirtualProductName());
        // The product is created again, so that its name has the amount that it contains now.
        BuyImpl(StaticData.IAPs.FirstOrDefault(row => row.ID.ToString(CultureInfo.InvariantCulture) == m_productBeingPurchased) is { } row ? ToProduct(row) : product);
    }

    /// <summary>
    /// The status for an order that couldn't be made: DISABLED if the billing is missing or
    /// switched off, otherwise FAILED. The two show different notices, and both let the player try
    /// again.
    /// </summary>
    private PurchaseStatus Refusal => m_billing?.IsEnabled() == true ? PurchaseStatus.FAILED : PurchaseStatus.DISABLED;

    private static void Report(IAPProgress.Status status) => RealtimeConnection.Send(new IAPProgress { status = status });

    private void BuyImpl(Product product)
    {
        // Reported before the check, so the server also learns of clicks that are refused.
        Report(IAPProgress.Status.CLICKED);
        if (State != Status.READY || m_billing is not { } billing)
        {
            Log.Error("Buy called before IAPController was in READY state");
            SetPurchaseStatus(Refusal);
            return;
        }
        RealtimeConnection.Instance?.DisableThreadPausingUntilNextResume();
        Log.Info($"------- PURCHASING : {product.GetStoreProductName()} -------");
        // Set before the order is placed, or it could overwrite a status that a callback has
        // already set.
        SetPurchaseStatus(PurchaseStatus.PROCESSING);
        billing.Purchase(product, OnProgress, (_, purchase) => OnProgress(purchase));
    }

    private void OnProgress(Billing.PurchaseInfo purchase)
    {
        Log.Info($"OnProgress, status: {purchase.GetStatus()}");
        switch (purchase.GetStatus())
        {
            // The goods aren't given yet. The status becomes RT_PROCESSING, which blocks further
            // purchases until the server answers.
            case StoreStatus.Succeeded:
                Report(IAPProgress.Status.SUCCEEDED);
                InformServerAboutPurchase();
                var price = purchase.GetProduct().GetPrice();
                // Converts from millionths, so 4990000 is logged as 4.99.
                FaceBookController.LogPurchase(price.PriceAmountMicros / 1_000_000f, price.CurrencyCode,
                    new Dictionary<string, object> { ["ID"] = purchase.GetProduct().GetVirtualProductName(), ["NAME"] = purchase.GetProduct().GetVirtualProductName() });
                break;
            case StoreStatus.Failed:
                Report(IAPProgress.Status.FAILED);
                SetPurchaseStatus(Refusal);
                break;
            case StoreStatus.Canceled:
                Report(IAPProgress.Status.CANCELLED);
                SetPurchaseStatus(PurchaseStatus.CANCELLED);
                break;
            case StoreStatus.Pending:
                Report(IAPProgress.Status.PENDING);
                SetPurchaseStatus(PurchaseStatus.PENDING);
                break;
            // The server checks a restored order like a new one, but it isn't logged as a purchase
            // again.
            case StoreStatus.Restored:
                Report(IAPProgress.Status.RESTORED);
                InformServerAboutPurchase();
                break;
            case StoreStatus.Waiting:
                SetPurchaseStatus(PurchaseStatus.WAITING);
                Report(IAPProgress.Status.WAITING);
                break;
            // An unknown status counts as cancelled here, which frees the shop for another try,
            // while the server is told that it was unspecified.
            default:
                SetPurchaseStatus(PurchaseStatus.CANCELLED);
                Report(IAPProgress.Status.UNSPECIFIED);
                break;
        }
    }

    private void InformServerAboutPurchase()
    {
        SetPurchaseStatus(PurchaseStatus.RT_PROCESSING);
        RealtimeConnection.Send(new InAppPurchase { provider = Provider });
    }

    /// <summary>
    /// An error is only logged and leaves the purchase status as it was.
    /// </summary>
    public void RestorePurchases() => m_billing?.RestorePurchases(InformServerAboutPurchase, (code, text) => Log.Info($"OnRestoreError, status: {code} errorMessage: {text}"));

    /// <summary>
    /// Only asks the server to prepare the offer. The order is placed in OnOfferReady, which needs
    /// the offer stored here.
    /// </summary>
    public void BuyTargetedOffer(TargetedOffer offer)
    {
        (m_offerBeingPurchased, m_productBeingPurchased) = (offer, null);
        if (State != Status.READY)
        {
            Log.Error("BuyTargetedOffer called before IAPController was in READY state");
            SetPurchaseStatus(Refusal);
            return;
        }
        SetPurchaseStatus(PurchaseStatus.RT_PREPARING_OFFER);
        RealtimeConnection.Send(new PrepareTargetedOfferPurchase { placement = offer.placement, provider = Provider });
    }

    private void OnOfferReady()
    {
        // The offer must have a price with a product id, and the store must know that product.
        // Otherwise the failure status ends the attempt and allows a new one.
        if (m_offerBeingPurchased?.price is not { iap_idSpecified: true } price || GetProduct(price.iap_id) is not { } product)
        {
            Log.Error("The server is ready for an offer that isn't being bought, or that the store doesn't have");
            SetPurchaseStatus(PurchaseStatus.RT_OFFER_PURCHASE_FAILURE);
            return;
        }
        SetPurchaseStatus(PurchaseStatus.RT_OFFER_PURCHASE_READY);
        // Calls BuyImpl directly, since Buy would clear the offer, and OnSucceeded would then
        // raise the wrong event.
        BuyImpl(product);
    }

    private void OnSucceeded()
    {
        AudioPlayerWrapper.PostEvent(AudioSettings.Instance?.IAPDoneEvent);
        // Set before the events below, so that their listeners already find purchases allowed
        // again.
        SetPurchaseStatus(PurchaseStatus.RT_COMPLETE);
        if (m_offerBeingPurchased is { } offer)
            OnTargetedOfferPurchaseSucceeded.Invoke(offer);
        else if (m_productBeingPurchased is { } product)
            OnProductPurchaseSucceeded.Invoke(product);
    }

    /// <summary>
    /// Changes of PurchaseState go through here, so that the notice and the event aren't forgotten.
    /// RT_FAILED shows the text for waiting, not an error.
    /// </summary>
    private void SetPurchaseStatus(PurchaseStatus status)
    {
        PurchaseState = status;
        (string Title, string Text)? notice = status switch
        {
            PurchaseStatus.DISABLED => ("MT_ERROR", "MI_IAP_DISABLED"),
            PurchaseStatus.FAILED => ("MT_ERROR", "MI_IAP_PURCHASE_FAILED"),
            PurchaseStatus.WAITING or PurchaseStatus.RT_FAILED => ("MT_IAP_SHOP", "MI_IAP_PURCHASE_WAITING"),
            PurchaseStatus.PENDING => ("MT_IAP_SHOP", "MI_IAP_PURCHASE_PENDING"),
            _ => null,
        };
        // Without a dialog manager or the confirmation dialog the notice is left out, but the
        // event is still raised.
        if (notice is { } texts && DialogManager.Instance.IsAlive() && ConfirmationDialog.Available)
        {
            var dialog = ConfirmationDialog.Create();
            dialog.SetTitle(texts.Title);
            dialog.SetText(texts.Text);
            dialog.SetButtonText("MB_OK");
            dialog.SetOk(dialog.Close);
            dialog.Show();
        }
        OnPurchaseStatusChanged.Invoke(status);
    }
}
