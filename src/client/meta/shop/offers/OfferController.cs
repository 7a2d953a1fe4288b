/*
 * Holds the running offers in m_live and decides when each is shown, announced and removed.
 * OnTargetedOffers either refreshes an offer in place or replaces it through Expire and AddIfLive,
 * which also starts the routine that ends it in time. Expire is the only way out of the list and
 * cleans up the entry and routines. Banners and the popup wait until the harbour is open:
 * ShowFirst serves the offers that came earlier, AddIfLive those that come later. Changes of
 * stock, from the server or from OfferBought, meet in OnStockChanged.
 */
using System.Collections;
using System.Globalization;
using Zorth.Client.Accounts;
using Zorth.Client.Net;
using Zorth.Client.Platform;
using Zorth.Client.Ui;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Tables;

namespace Zorth.Client.Meta.Shops;

/// <summary>Keeps the offers that the server makes this player, at most one for each placement. They end after some time or when all are sold.</summary>
public sealed class OfferController : SingletonBehaviour<OfferController>
{
    /// <summary>An offer with its routines and its entry in the harbour's list.</summary>
    private sealed class Live
    {
        /// <summary>
        /// Replaced when the server sends the same offer again, so read it through Live instead of
        /// keeping a copy.
        /// </summary>
        public TargetedOffer Offer = null!;
        public Routine? Expiry;
        public Routine? EntryRoutine;
        public OfferTodoEntry? Entry;
    }

    public const string TargetedOfferSeenKey = "offer.offer_seen_{0}";

    public static readonly ZorthEvent<TargetedOffer> OnOfferAdded = new();

    /// <summary>Raised just before an offer is removed.</summary>
    public static readonly ZorthEvent<TargetedOffer> OnOfferExpired = new();

    /// <summary>Raised when the server has sent an offer again, or when its stock has changed.</summary>
    public static readonly ZorthEvent<TargetedOffer> OnOfferUpdated = new();

    /// <summary>Seconds after the arrival in which other dialogs open by themselves.</summary>
    private const float SecondsForNews = 0.5f;

    private readonly List<Live> m_live = [];
    /// <summary>
    /// Never cleared, so only the first offer that qualifies gets a popup during the life of this
    /// controller.
    /// </summary>
    private Routine? m_popup;
    /// <summary>
    /// Compares references, so it recognises the very object that was removed and not another
    /// message with the same content.
    /// </summary>
    private readonly HashSet<TargetedOffer> m_removed = new(ReferenceEqualityComparer.Instance);

    public IEnumerable<TargetedOffer> TargetedOffers => m_live.Select(live => live.Offer);

    /// <summary>
    /// Is 0 without a connection, in which case no offer with a later end counts as over.
    /// </summary>
    private static uint Frame => RealtimeConnection.Instance?.Frame.Id ?? 0;

    private static bool IsOpen => Account.Current is { IsMapShown: true, IsInTutorial: false };

    protected override void OnCreate()
    {
        base.OnCreate();
        this.Listen<TargetedOffers>(OnTargetedOffers);
        this.Listen<OfferStock>(OnOfferStock);
    }

    protected override void OnStart() => StartRoutine(ShowFirst());

    private IEnumerator ShowFirst()
    {
        yield return Wait.Until(() => IsOpen);
        // Goes through a copy, so that a change to the list during the loop can't break it.
        foreach (var live in m_live.ToArray())
            ShowEntryAndPopup(live);
    }

    /// <summary>
    /// An offer without a stock is unlimited, and no offer at all doesn't count as sold out either.
    /// </summary>
    public static bool IsSoldOut(TargetedOffer? offer) => offer is { stockSpecified: true, stock: 0 };

    private void ShowEntryAndPopup(Live live)
    {
        // The entry doesn't depend on the popup: an offer already seen today still gets its place
        // in the list.
        CreateEntryIfNeeded(live);
        // For ONCE_PER_DAY, an offer last seen on day 100 opens on day 101 but not again on day
        // 100. ONCE opens only if no day is stored for this very offer.
        if (live.Offer.client_data is { popup_modeSpecified: true, popup_mode: var mode } && mode switch
        {
            OfferClientData.PopupMode.ONCE => OfferSeenDay(live.Offer) == 0,
            OfferClientData.PopupMode.ONCE_PER_DAY => OfferSeenDay(live.Offer) < DateUtil.LocalDay(),
            OfferClientData.PopupMode.EVERY_LOGIN => true,
            _ => false,
        })
            m_popup ??= StartRoutine(PopUp(live));
    }

    /// <summary>Opens the dialog for an offer, once per arrival in the harbour, and only if nothing else is open.</summary>
    private IEnumerator PopUp(Live live)
    {
        yield return Wait.Seconds(SecondsForNews);
        // If another dialog has opened by now, the popup is given up for good; the wait below only
        // covers what comes up after this point.
        if (DialogManager.Instance is not { DialogsInStack: 0 })
            yield break;
        yield return Wait.Until(() => IsOpen && !Account.Current.IsQueueing && HubView.ActiveView == null && DialogManager.Instance is { DialogsInStack: 0 });
        // The wait can be long, and the offer may have ended or sold out in the meantime.
        if (m_live.Contains(live) && !IsSoldOut(live.Offer))
            OfferDialogNew.Create(live.Offer, "popup").ShowInTurn();
    }

    private void OnTargetedOffers(TargetedOffers msg)
    {
        // A fixed order, so that among offers arriving together the lowest placement is first in
        // line for the single popup.
        foreach (var offer in msg.offers.OrderBy(offer => offer.placement))
        {
            var existing = m_live.Find(live => live.Offer.placement == offer.placement);
            // The same expiration at the same placement means the same offer, whose entry and
            // routines are kept. Without an existing offer the left side is null and the test
            // fails.
            if (existing?.Offer.expiration_timestamp == offer.expiration_timestamp)
            {
                existing.Offer = offer;
                existing.Entry?.Prepare(offer);
                OnOfferUpdated.Invoke(offer);
                continue;
            }
            // The old offer goes first, which keeps the list at one offer for each placement.
            if (existing != null)
                Expire(existing);
            AddIfLive(offer);
        }
    }

    private static OfferPlacementRow.PlacementType? PlaceOf(TargetedOffer offer)
    {
        // Throws if two rows share the id; a missing row is logged and gives null, and AddIfLive
        // then drops the offer.
        if (StaticData.OfferPlacements.SingleOrDefault(row => row.ID == offer.placement) is { } row)
            return row.Type;
        Log.Error($"No table has the offer placement {offer.placement}");
        return null;
    }

    /// <summary>The offers of one type of placement.</summary>
    public IEnumerable<TargetedOffer> In(OfferPlacementRow.PlacementType place) => TargetedOffers.Where(offer => PlaceOf(offer) == place);

    private void AddIfLive(TargetedOffer offer)
    {
        // The test of the stock belongs to HUB alone, as && binds before ||. Elsewhere a sold-out
        // offer is still added.
        if (PlaceOf(offer) is not { } place || Frame >= offer.expires_at || place == OfferPlacementRow.PlacementType.HUB && offer.stock == 0)
            return;
        // Comes before anything is shown, because the offer's texts may refer to these entries.
        // The new Guid gives each load a name of its own.
        if (offer.client_data.localizationsSpecified)
            Localization.Instance.Load(Guid.NewGuid().ToString(), _ => offer.client_data.localizations, true);
        var live = new Live { Offer = offer };
        m_live.Add(live);
        // If the harbour isn't open yet, ShowFirst does this later.
        if (IsOpen)
            ShowEntryAndPopup(live);
        live.Expiry = StartRoutine(ExpireLater(live));
        OnOfferAdded.Invoke(offer);
    }

    private IEnumerator ExpireLater(Live live)
    {
        yield return RealtimeConnection.WaitFor(live.Offer.expires_at);
        // Cleared first, so that Expire doesn't stop the very routine that is running it.
        live.Expiry = null;
        Expire(live);
    }

    private void Expire(Live live)
    {
        // Listeners still find the offer in TargetedOffers during this event, and HasOfferExpired
        // turns true only after it.
        OnOfferExpired.Invoke(live.Offer);
        RemoveEntry(live);
        live.Expiry?.Stop();
        m_live.Remove(live);
        m_removed.Add(live.Offer);
    }

    private void CreateEntryIfNeeded(Live live)
    {
        var data = live.Offer.client_data;
        // Also tests for a waiting routine, since a second call would otherwise lead to two
        // entries for one offer.
        if (!data.banner_modeSpecified || live.Entry != null || live.EntryRoutine != null)
            return;
        if (data.banner_mode == OfferClientData.BannerMode.VISIBLE)
            CreateEntry(live);
        else if (data.banner_mode == OfferClientData.BannerMode.VISIBLE_BEFORE_EXPIRATION && !IsSoldOut(live.Offer))
            live.EntryRoutine = StartRoutine(CreateEntryBeforeEnd(live, data.banner_expiration_show_threshold));
    }

    private static IEnumerator CreateEntryBeforeEnd(Live live, uint seconds)
    {
        // With a threshold of 3600 the entry appears an hour before the end.
        yield return RealtimeConnection.WaitFor(live.Offer.expires_at, seconds);
        CreateEntry(live);
    }

    private static void CreateEntry(Live live)
    {
        live.Entry = OfferTodoEntry.Create(live.Offer);
        TodoController.Instance?.AddEntry(live.Entry);
    }

    private static void RemoveEntry(Live live)
    {
        // A routine still waiting would otherwise add an entry for an offer that is gone or sold
        // out.
        live.EntryRoutine?.Stop();
        if (live.Entry is { } entry)
            TodoController.Instance?.RemoveEntry(entry);
        (live.Entry, live.EntryRoutine) = (null, null);
    }

    /// <summary>The local day on which the player last saw the offer; 0 for never. An earlier offer for the same placement doesn't count.</summary>
    public static int OfferSeenDay(TargetedOffer offer)
    {
        // The text is the expiration and the day: "5000_120" gives 120 for the offer that expires
        // at 5000 and 0 for any other. Text that can't be read also gives 0.
        var parts = ZorthPrefs.GetString(KeyOf(offer), "0_0")!.Split('_');
        return parts.Length == 2 && long.TryParse(parts[0], CultureInfo.InvariantCulture, out var run) && run == offer.expiration_timestamp
            && int.TryParse(parts[1], CultureInfo.InvariantCulture, out var day) ? day : 0;
    }

    /// <summary>
    /// The key holds only the placement, so a new offer overwrites the record of the one before.
    /// </summary>
    private static string KeyOf(TargetedOffer offer) => string.Format(CultureInfo.InvariantCulture, TargetedOfferSeenKey, offer.placement);

    /// <param name="source">Where the player saw it, for analytics.</param>
    public static void SetOfferSeen(TargetedOffer offer, string source)
    {
        Analytics.Log("offer_shown", new Dictionary<string, string> { ["id"] = offer.offer_id.ToString(CultureInfo.InvariantCulture), ["source"] = source }, true);
        ZorthPrefs.SetString(KeyOf(offer), string.Create(CultureInfo.InvariantCulture, $"{offer.expiration_timestamp}_{DateUtil.LocalDay()}"));
    }

    public bool HasOfferExpired(TargetedOffer offer) => m_removed.Contains(offer);

    /// <summary>Whether an offer can still be bought; the server may have sent it again since.</summary>
    public bool IsRunning(TargetedOffer offer) => m_live.Exists(live => live.Offer.placement == offer.placement && live.Offer.expiration_timestamp == offer.expiration_timestamp);

    private void OnOfferStock(OfferStock msg)
    {
        // An unchanged stock raises no event. If OfferBought has already gone from 3 to 2, the
        // server's 2 does nothing here.
        if (m_live.Find(live => live.Offer.placement == msg.placement_id) is not { } live || live.Offer.stock == msg.stock)
            return;
        live.Offer.stock = msg.stock;
        OnStockChanged(live);
    }

    private void OnStockChanged(Live live)
    {
        if (live.Offer.stock == 0)
        {
            // A sold-out offer disappears entirely from the harbour, while in other places it
            // stays listed and only loses its entry, so that it can be shown as bought.
            if (PlaceOf(live.Offer) == OfferPlacementRow.PlacementType.HUB)
            {
                Expire(live);
                return;
            }
            RemoveEntry(live);
        }
        OnOfferUpdated.Invoke(live.Offer);
    }

    /// <summary>Reduces the offer's stock by one, if it has one. The server's next message may correct that.</summary>
    public void OfferBought(TargetedOffer offer)
    {
        // An offer that was replaced or has no stock is left alone, and the stock can't fall below
        // zero.
        if (m_live.Find(live => live.Offer == offer) is not { Offer: { stockSpecified: true, stock: > 0 } } live)
            return;
        offer.stock--;
        OnStockChanged(live);
    }

    /// <summary>
    /// The placement is enough to name the offer, as there is at most one for each.
    /// </summary>
    internal static void Buy(TargetedOffer offer) => RealtimeConnection.Send(new BuyTargetedOffer { placement = offer.placement });
}
