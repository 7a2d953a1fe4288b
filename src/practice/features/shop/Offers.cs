using Zorth.Data;
using Zorth.Proto;
using Zorth.Rules.Tables;

namespace Zorth.Practice;

/// <summary>Makes special offers, each to be bought once: a gun for new captains, materials after a new level, chests from time to time.</summary>
[HubOrder(HubStep.Offers)]
public sealed class Offers : Feature
{
    /// <summary>How long before its end a repeated offer shows its banner.</summary>
    private const uint BannerSeconds = 24 * 3600;

    /// <summary>The longest time until the offers are sent again.</summary>
    private static readonly TimeSpan s_sendInterval = TimeSpan.FromMinutes(10);

    private DateTimeOffset m_nextSend;

    private Dictionary<uint, OfferPeriod> Periods => Account.Get<OfferState>().Periods;

    private int Level => Get<PlayerInventory>().Progress.Level;

    protected internal override void Start()
    {
        On<PrepareTargetedOfferPurchase>(message =>
        {
            if (Find(message.placement) is { } entry && entry.Id != SpecialOffer.MaterialsOfferId)
                Send(new TargetedOfferPurchaseReady { placement = message.placement });
            else
            {
                Send(new TargetedOfferPurchaseFailure { placement = message.placement });
                SendOffers();
            }
        });
        On<BuyTargetedOffer>(message => Buy(message.placement));
    }

    protected internal override void EnterHub() => SendOffers();

    protected internal override void Refresh() => SendOffers();

    /// <summary>Sends the offers again after a purchase: items that the player has now are replaced by others.</summary>
    protected internal override void OnPlayerAction(PlayerAction action)
    {
        if (action.Trigger == QuestTrigger.Trigger.BUY_ITEM)
            m_nextSend = default;
    }

    protected internal override void Step()
    {
        if (Session.IsInHarbour && HasCome(m_nextSend, s_sendInterval))
            SendOffers();
    }

    /// <summary>Finds the offer that can be bought in a placement; null if there is none.</summary>
    private SpecialOffer? Find(uint placement) =>
        SpecialOffer.All.FirstOrDefault(entry => entry.Placements.Contains(placement) && Periods.TryGetValue(entry.Id, out var period) && period is { IsSold: false } && period.End > UtcNow);

    /// <summary>Begins a new period of each offer that is due.</summary>
    private void StartDueOffers()
    {
        var (level, progress) = (Level, Get<PlayerInventory>().Progress);
        foreach (var entry in SpecialOffer.All.Where(entry => level >= entry.MinLevel && (entry.Id != SpecialOffer.CrewOfferId || progress.HasTrainableCrew)))
        {
            var last = Periods.GetValueOrDefault(entry.Id);
            if (entry.Id == SpecialOffer.MaterialsOfferId)
            {
                var milestone = SpecialOffer.MaterialsOfferLevels.Last(step => step <= level);
                if (milestone > (last?.Milestone ?? 0))
                    Periods[entry.Id] = new OfferPeriod { Start = UtcNow, End = UtcNow.AddDays(entry.Days), Milestone = milestone, Rarity = Get<PlayerInventory>().Progress.HighestFittedRarity };
            }
            else if (last == null || entry.RepeatAfterDays is { } days && UtcNow >= last.Start.AddDays(days))
            {
                Periods[entry.Id] = new OfferPeriod { Start = UtcNow, End = UtcNow.AddDays(entry.Days) };
            }
        }
    }

    /// <summary>Sends all offers that can be seen now. This is also the answer to a refused purchase.</summary>
    public void SendOffers()
    {
        StartDueOffers();
        m_nextSend = UtcNow + s_sendInterval;
        var message = new TargetedOffers();
        foreach (var entry in SpecialOffer.All)
        {
            if (!Periods.TryGetValue(entry.Id, out var period) || period.End <= UtcNow)
                continue;
            if (period.End < m_nextSend)
                m_nextSend = period.End;
            foreach (var placement in entry.Placements)
                message.offers.Add(ToMessage(entry, period, placement));
        }
        Send(message);
    }

    private static BundleRow BundleOf(OfferBundleRow offer) => StaticData.Bundles.Single(bundle => bundle.BundleID == offer.ItemBundleID);

    /// <summary>Makes the message about an offer in one of its placements.</summary>
    private TargetedOffer ToMessage(SpecialOffer entry, OfferPeriod period, uint placement)
    {
        var row = StaticData.OfferBundles.SingleOrDefault(row => row.ID == entry.Id);
        var isMaterialsOffer = entry.Id == SpecialOffer.MaterialsOfferId;
        var resources = isMaterialsOffer ? SpecialOffer.MaterialsFor(period.Rarity, period.Milestone) : BundleOf(row!).Resources;
        if (!isMaterialsOffer && (!period.IsSold || period.Items.Count == 0))
            period.Items = [.. Get<PlayerInventory>().ItemsOf(BundleOf(row!)).Select(item => item.ID)];
        // The tables may no longer have an item that was sold.
        var items = period.Items.Select(id => BaseItemRow.GetRow<BaseItemRow>(id)).OfType<BaseItemRow>().ToList();
        var offer = new TargetedOffer
        {
            placement = placement,
            offer_id = entry.Id,
            expires_at = Session.FrameAt(period.End),
            expiration_timestamp = period.End.ToUnixTimeSeconds(),
            stock = period.IsSold ? 0u : 1,
            price = new OfferBundlePrice(),
            contents = new OfferBundleContents(),
            client_data = new OfferClientData
            {
                name = row?.Name ?? "OFFER_HELP",
                description = row?.Description ?? "OFFER_HELP_DESC",
                value = row?.OfferDiscount ?? SpecialOffer.MaterialsDiscount * 100,
                background_image = entry.Background,
                banner_icon = row?.Icon ?? "shop/tabOffers",
            },
        };
        foreach (var (type, amount) in resources)
            offer.contents.resources.Add(new OfferBundleResource { resource = type, amount = (uint)amount });
        foreach (var item in items)
            offer.contents.items.Add(new OfferBundleItem { type_id = item.ID });
        if (isMaterialsOffer)
            offer.price.resource.Add(new OfferBundleResource { resource = ResourceType.Type.HC, amount = (uint)SpecialOffer.MaterialsPriceOf(resources) });
        else
            offer.price.iap_id = (uint)row!.IAPID;
        if (entry.IsShownOnce)
            offer.client_data.tag_line = "MI_OFFER_ONCE";
        AddLayout(offer, items);
        // An offer has one banner though it may have two placements, and none once it is bought.
        if (placement != entry.Placements[^1] || period.IsSold)
            return offer;
        if (entry.RepeatAfterDays == null)
            (offer.client_data.banner_mode, offer.client_data.popup_mode) = (OfferClientData.BannerMode.VISIBLE, OfferClientData.PopupMode.ONCE);
        else
            (offer.client_data.banner_mode, offer.client_data.banner_expiration_show_threshold) = (OfferClientData.BannerMode.VISIBLE_BEFORE_EXPIRATION, BannerSeconds);
        return offer;
    }

    /// <summary>Adds how the client arranges the offer's contents.</summary>
    private static void AddLayout(TargetedOffer offer, List<BaseItemRow> items)
    {
        var group = new Data.OfferContentGroup();
        foreach (var (item, row) in offer.contents.items.Zip(items))
            group.cells.Add(new Data.OfferContentGroupCell { item = item, name = row.Name });
        foreach (var resource in offer.contents.resources)
            group.cells.Add(new Data.OfferContentGroupCell { resource = resource });
        group.layout = group.cells.Count == 2 ? Data.OfferContentGroup.Layout.TWO_VERTICAL : Data.OfferContentGroup.Layout.FOUR_BOTTOM;
        offer.client_data.content_groups.Add(group);
    }

    /// <summary>Marks the offer as sold that belongs to a product bought for money, if there is one. The caller has given its contents.</summary>
    public void OnProductSold(uint product)
    {
        if (StaticData.OfferBundles.FirstOrDefault(row => row.IAPID == product) is { } row && SpecialOffer.All.FirstOrDefault(entry => entry.Id == row.ID) is { } entry)
            MarkSold(entry);
    }

    private void MarkSold(SpecialOffer entry)
    {
        if (Periods.TryGetValue(entry.Id, out var period))
            period.IsSold = true;
        foreach (var placement in entry.Placements)
            Send(new OfferStock { placement_id = placement, stock = 0 });
    }

    /// <summary>Sells the offer that is paid in pearls; the others are bought for money.</summary>
    private void Buy(uint placement)
    {
        if (Find(placement) is not { Id: SpecialOffer.MaterialsOfferId } entry)
        {
            Get<Wallet>().SendBalances();
            SendOffers();
            return;
        }
        var period = Periods[entry.Id];
        var goods = SpecialOffer.MaterialsFor(period.Rarity, period.Milestone);
        if (!Get<Wallet>().Pay(ResourceType.Type.HC, SpecialOffer.MaterialsPriceOf(goods)))
        {
            SendOffers();
            return;
        }
        foreach (var (type, amount) in goods)
            Get<Wallet>().Add(type, amount);
        Get<Wallet>().SendBalances();
        MarkSold(entry);
    }
}
