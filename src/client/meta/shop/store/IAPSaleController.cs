/*
 * Stores the sale that a message brings in the state of the current account, and raises an event
 * when it starts and when it ends. Each message starts two routines: one waits for a good moment
 * to announce the sale, the other waits for its expiration frame. Both read the stored sale again
 * after waiting, because it may have ended or been replaced by then.
 */
using System.Collections;
using System.Globalization;
using Zorth.Client.Accounts;
using Zorth.Client.Net;
using Zorth.Engine;
using Zorth.Proto;

namespace Zorth.Client.Meta.Shops;

/// <summary>Keeps the current sale of pearls, if there is one, and opens a dialog for it once.</summary>
public sealed class IAPSaleController : SingletonBehaviour<IAPSaleController>
{
    private sealed class State
    {
        public IAPSale? Sale;
    }

    public const string SeenKey = "iap.iap_sale_seen";

    public static readonly ZorthEvent<IAPSale> OnIAPSaleAdded = new();
    public static readonly ZorthEvent<IAPSale> OnIAPSaleExpired = new();

    public static IAPSale? IAPSale
    {
        get => Account.Current.Get<State>().Sale;
        private set => Account.Current.Get<State>().Sale = value;
    }

    protected override void OnCreate()
    {
        base.OnCreate();
        IAPSale = null;
        this.Listen<IAPSale>(OnSale);
    }

    private void OnSale(IAPSale sale)
    {
        IAPSale = sale;
        OnIAPSaleAdded.Invoke(sale);
        StartRoutine(Announce());
        StartRoutine(Expire(sale));
    }

    /// <summary>Ends a sale at its time, unless another one has replaced it.</summary>
    private static IEnumerator Expire(IAPSale sale)
    {
        yield return RealtimeConnection.WaitFor(sale.expiration_frame);
        // A newer sale has its own routine, so the routine of a replaced one must neither clear it
        // nor raise the event.
        if (IAPSale != sale)
            yield break;
        IAPSale = null;
        OnIAPSaleExpired.Invoke(sale);
    }

    private static IEnumerator Announce()
    {
        yield return Wait.Until(() => Account.Current is { IsMapShown: true, IsInTutorial: false });
        if (IAPSale is not { } sale)
            yield break;
        if (ZorthPrefs.GetString(SeenKey) != KeyOf(sale))
            IAPSaleDialog.Create(sale).ShowInTurn();
    }

    /// <summary>
    /// The expiration time identifies a sale here: two sales that end at the same time count as one
    /// and are announced once.
    /// </summary>
    private static string KeyOf(IAPSale sale) => sale.expiration_time.ToString(CultureInfo.InvariantCulture);

    /// <summary>Has a sale not announced again.</summary>
    public static void MarkSeen(IAPSale sale) => ZorthPrefs.SetString(SeenKey, KeyOf(sale));
}
