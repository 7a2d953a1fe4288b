using Zorth.Data;
using Zorth.Proto;
using Zorth.Rules.Tables;

namespace Zorth.Practice;

/// <summary>Makes offers when they help: a gun for the beginning, materials after a new level, chests from time to time. One of each.</summary>
[HubOrder(HubStep.Services)]
public sealed class Offers : Feature
{
    private const uint BannerSeconds = 24 * 3600;

    private DateTimeOffset m_nextSend;

    private Dictionary<uint, OfferPeriod> Periods => Account.Get<OfferState>().Periods;

    private int Level => Get<PlayerInventory>().Progress.Level;

    protected internal override void Start()
    {
        On<PrepareTargetedOfferPurchase>(message =>
        {
            if (Find(message.placement) is { } plan && plan.Id != OfferCatalogue.Help)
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

    /// <summary>What the player has got meanwhile is no offer any more.</summary>
    protected internal override void OnPlayerAction(PlayerAction action)
    {
        if (action.Trigger == QuestTrigger.Trigger.BUY_ITEM)
            m_nextSend = default;
    }

    protected internal override void Step()
    {
        if (Session.IsInHarbour && UtcNow >= m_nextSend)
            SendOffers();
    }

    /// <summary>The offer that can be had in a placement; null if there is none.</summary>
    private OfferCatalogue? Find(uint placement) =>
        OfferCatalogue.All.FirstOrDefault(plan => plan.Places.Contains(placement) && Periods.TryGetValue(plan.Id, out var run) && run is { IsSold: false } && run.End > UtcNow);

    private void StartDueOffers()
    {
        var level = Level;
        foreach (var plan in OfferCatalogue.All.Where(plan => level >= plan.FromLevel))
        {
            var last = Periods.GetValueOrDefault(plan.Id);
            if (plan.Id == OfferCatalogue.Help)
            {
                var milestone = OfferCatalogue.Milestones.Last(step => step <= level);
                if (milestone > (last?.Milestone ?? 0))
                    Periods[plan.Id] = new OfferPeriod { Start = UtcNow, End = UtcNow.AddDays(plan.Days), Milestone = milestone, Rarity = Get<PlayerInventory>().Progress.BestRarity };
            }
            else if (last == null || plan.Again is { } days && UtcNow >= last.Start.AddDays(days))
            {
                Periods[plan.Id] = new OfferPeriod { Start = UtcNow, End = UtcNow.AddDays(plan.Days) };
            }
        }
    }

    /// <summary>Also the answer to whatever was refused.</summary>
    public void SendOffers()
    {
        StartDueOffers();
        m_nextSend = UtcNow.AddMinutes(10);
        var message = new TargetedOffers();
        foreach (var plan in OfferCatalogue.All)
        {
            if (!Periods.TryGetValue(plan.Id, out var run) || run.End <= UtcNow)
                continue;
            if (run.End < m_nextSend)
                m_nextSend = run.End;
            foreach (var place in plan.Places)
                message.offers.Add(Describe(plan, run, place));
        }
        Send(message);
    }

    private static BundleRow BundleOf(OfferBundleRow offer) => StaticData.Bundles.Single(bundle => bundle.BundleID == offer.ItemBundleID);

    private TargetedOffer Describe(OfferCatalogue plan, OfferPeriod run, uint place)
    {
        var row = StaticData.OfferBundles.SingleOrDefault(row => row.ID == plan.Id);
        var isHelp = plan.Id == OfferCatalogue.Help;
        var resources = isHelp ? OfferCatalogue.HelpFor(run.Rarity, run.Milestone) : BundleOf(row!).Resources;
        if (!isHelp && (!run.IsSold || run.Items.Count == 0))
            run.Items = [.. Get<PlayerInventory>().ItemsOf(BundleOf(row!)).Select(item => item.ID)];
        var items = run.Items.Select(id => BaseItemRow.GetRow<BaseItemRow>(id)!).ToList();
        var offer = new TargetedOffer
        {
            placement = place,
            offer_id = plan.Id,
            expires_at = Session.FrameAt(run.End),
            expiration_timestamp = run.End.ToUnixTimeSeconds(),
            stock = run.IsSold ? 0u : 1,
            price = new OfferBundlePrice(),
            contents = new OfferBundleContents(),
            client_data = new OfferClientData
            {
                name = row?.Name ?? "OFFER_HELP",
                description = row?.Description ?? "OFFER_HELP_DESC",
                value = row?.OfferDiscount ?? OfferCatalogue.HelpDiscount * 100,
                background_image = plan.Ground,
                banner_icon = row?.Icon ?? "shop/tabOffers",
            },
        };
        foreach (var (type, amount) in resources)
            offer.contents.resources.Add(new OfferBundleResource { resource = type, amount = (uint)amount });
        foreach (var item in items)
            offer.contents.items.Add(new OfferBundleItem { type_id = item.ID });
        if (isHelp)
            offer.price.resource.Add(new OfferBundleResource { resource = ResourceType.Type.HC, amount = (uint)OfferCatalogue.PriceOf(resources) });
        else
            offer.price.iap_id = (uint)row!.IAPID;
        if (plan.IsOnce)
            offer.client_data.tag_line = "MI_OFFER_ONCE";
        AddLayout(offer, items);
        // The same offer in a second place doesn't call twice, and one that was bought doesn't call at all.
        if (place != plan.Places[^1] || run.IsSold)
            return offer;
        if (plan.Again == null)
            (offer.client_data.banner_mode, offer.client_data.popup_mode) = (OfferClientData.BannerMode.VISIBLE, OfferClientData.PopupMode.ONCE);
        else
            (offer.client_data.banner_mode, offer.client_data.banner_expiration_show_threshold) = (OfferClientData.BannerMode.VISIBLE_BEFORE_EXPIRATION, BannerSeconds);
        return offer;
    }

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

    /// <summary>The store has sold an offer for money; its goods are given already.</summary>
    public void OnProductSold(uint product)
    {
        if (StaticData.OfferBundles.FirstOrDefault(row => row.IAPID == product) is { } row && OfferCatalogue.All.FirstOrDefault(plan => plan.Id == row.ID) is { } plan)
            MarkSold(plan);
    }

    private void MarkSold(OfferCatalogue plan)
    {
        if (Periods.TryGetValue(plan.Id, out var run))
            run.IsSold = true;
        foreach (var place in plan.Places)
            Send(new OfferStock { placement_id = place, stock = 0 });
    }

    private void Buy(uint placement)
    {
        if (Find(placement) is not { Id: OfferCatalogue.Help } plan)
        {
            Get<Wallet>().SendBalances();
            SendOffers();
            return;
        }
        var run = Periods[plan.Id];
        var goods = OfferCatalogue.HelpFor(run.Rarity, run.Milestone);
        if (!Get<Wallet>().Pay(ResourceType.Type.HC, OfferCatalogue.PriceOf(goods)))
        {
            SendOffers();
            return;
        }
        foreach (var (type, amount) in goods)
            Get<Wallet>().Add(type, amount);
        Get<Wallet>().SendBalances();
        MarkSold(plan);
    }
}
