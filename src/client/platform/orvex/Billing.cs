/*
 * Simulates a shop from start to receipt. Initialize makes the store ready; Purchase then opens a
 * question for the player, has a confirmed purchase recorded through RecordPurchase, and reports
 * the outcome. Callbacks to the caller are handed to Later instead of being called in place.
 * ListProducts and RecordPurchase are static, so all instances share them, while readiness and the
 * running purchase belong to one instance.
 */
using Zorth;

namespace Orvex;

/// <summary>A store for practice: it asks the player before each purchase, which costs nothing.</summary>
public sealed class Billing(Session session, Billing.Provider provider, bool migrateOldWallet) : OrvexService
{
    public enum Provider
    {
        Default,
        Simulator,
        GooglePlay,
        GooglePlayOnPC,
        Itunes,
        AppStore,
        MicrosoftStore,
        Amazon,
        Steam,
        FastSpring,
    }

    /// <summary>
    /// The code here reports ErrorOther, ErrorNotInitialized, ErrorOperationInProgress,
    /// ErrorOperationCanceled and ErrorNetwork.
    /// </summary>
    public enum ErrorCode
    {
        ErrorNetwork,
        ErrorOther,
        ErrorNotInitialized,
        ErrorOperationCanceled,
        ErrorMigrationFailed,
        ErrorOperationFailed,
        ErrorInsufficientItems,
        ErrorOperationInProgress,
        ErrorPurchaseLimitExceeded,
        ErrorPurchaseLimitAlreadySet,
    }

    /// <summary>
    /// The amount is in millionths of the currency unit: 4990000 is 4.99. Dividing by a decimal
    /// keeps the cents exact.
    /// </summary>
    public sealed record CatalogPrice(ulong PriceAmountMicros, string CurrencyCode)
    {
        /// <summary>The price as text in the current language.</summary>
        public string LocalizedPrice => StringUtils.Euros(PriceAmountMicros / 1_000_000m);
    }

    /// <param name="StoreProductName">Returns the name in the current language.</param>
    public sealed record Product(string VirtualProductName, Func<string> StoreProductName, string StoreProductId, CatalogPrice Price)
    {
        public string GetVirtualProductName() => VirtualProductName;
        /// <summary>
        /// Calls the function anew each time, so the name follows a change of language.
        /// </summary>
        public string GetStoreProductName() => StoreProductName();
        public string GetStoreProductId() => StoreProductId;
        public CatalogPrice GetPrice() => Price;
    }

    public sealed record PurchaseInfo(Product Product, PurchaseInfo.PurchaseStatus Status)
    {
        public enum PurchaseStatus
        {
            Succeeded,
            Failed,
            Canceled,
            Pending,
            Restored,
            Waiting,
            Expired,
            Refunded,
            Unavailable,
        }

        public PurchaseStatus GetStatus() => Status;
        public Product GetProduct() => Product;
    }

    public delegate void SuccessCallback();
    public delegate void ErrorCallback(ErrorCode code, string message);
    public delegate void PurchaseSuccessCallback(PurchaseInfo purchase);
    public delegate void PurchaseErrorCallback(ErrorCode code, PurchaseInfo purchase);

    /// <summary>
    /// Set once Initialize has succeeded and not cleared afterwards; IsEnabled therefore also
    /// checks for disposal.
    /// </summary>
    private bool m_ready;
    /// <summary>
    /// True from the opening of the question until the player refuses or RecordPurchase answers.
    /// Both must call back, or each later purchase on this instance ends with
    /// ErrorOperationInProgress.
    /// </summary>
    private bool m_buying;

    /// <summary>Returns the products that the store sells. Set by the game.</summary>
    public static Func<IReadOnlyList<Product>> ListProducts { get; set; } = () => [];

    /// <summary>Records a purchase where the game's server can look it up, and calls back with whether that succeeded. Set by the game.</summary>
    public static Action<Product, Action<bool>> RecordPurchase { get; set; } = (_, answer) => answer(true);

    public Provider Store { get; } = provider;

    public bool MigratesOldWallet { get; } = migrateOldWallet;

    /// <summary>
    /// The pending callback is not called, since no purchase here stays pending.
    /// </summary>
    public void Initialize(SuccessCallback success, ErrorCallback error, PurchaseSuccessCallback pending)
    {
        ThrowIfDisposed();
        Later(() =>
        {
            // Checked inside the deferred code because the session may end after the call.
            if (session.IsDisposed)
            {
                error(ErrorCode.ErrorOther, "the session has ended");
                return;
            }
            // Set before the callback, so that success can already list products or buy.
            m_ready = true;
            success();
        });
    }

    public bool IsEnabled() => m_ready && !IsDisposed;

    /// <summary>
    /// Gives an empty list, not an error, before the store is ready and after disposal.
    /// </summary>
    public IReadOnlyList<Product> GetProducts() => IsEnabled() ? ListProducts() : [];

    public void Purchase(Product product, PurchaseSuccessCallback success, PurchaseErrorCallback error)
    {
        ThrowIfDisposed();
        void Fail(ErrorCode code, PurchaseInfo.PurchaseStatus status) => Later(() => error(code, new PurchaseInfo(product, status)));
        if (!m_ready)
        {
            Fail(ErrorCode.ErrorNotInitialized, PurchaseInfo.PurchaseStatus.Unavailable);
            return;
        }
        if (m_buying)
        {
            Fail(ErrorCode.ErrorOperationInProgress, PurchaseInfo.PurchaseStatus.Failed);
            return;
        }
        m_buying = true;
        Doors.Open("practice-purchase", new PurchaseQuestion(product, yes =>
        {
            if (!yes)
            {
                // Cleared before the error is reported, so the callback may start another
                // purchase.
                m_buying = false;
                Fail(ErrorCode.ErrorOperationCanceled, PurchaseInfo.PurchaseStatus.Canceled);
                return;
            }
            // Success is reported only after the purchase is recorded, so the caller can then have
            // the server look it up. A failed recording is reported as ErrorNetwork with status
            // Failed.
            RecordPurchase(product, isWritten =>
            {
                m_buying = false;
                if (isWritten)
                    Later(() => success(new PurchaseInfo(product, PurchaseInfo.PurchaseStatus.Succeeded)));
                else
                    Fail(ErrorCode.ErrorNetwork, PurchaseInfo.PurchaseStatus.Failed);
            });
        }));
    }

    /// <summary>
    /// Brings back no purchases and only reports whether the store is ready, judged when the
    /// deferred code runs.
    /// </summary>
    public void RestorePurchases(SuccessCallback success, ErrorCallback error)
    {
        ThrowIfDisposed();
        Later(() =>
        {
            if (m_ready)
                success();
            else
                error(ErrorCode.ErrorNotInitialized, "the store is not ready");
        });
    }
}
