using Zorth.Proto;
using Zorth.Rules.Prices;
using Zorth.Rules.Tables;

namespace Zorth.Practice;

/// <summary>Delivers what was bought for money, each purchase once. After a lost connection it is delivered with the next start of the game.</summary>
[HubOrder(HubStep.Purchases)]
public sealed class Purchases : Feature
{
    private const int SaleDays = 2;

    private PurchaseState State => Account.Get<PurchaseState>();

    private ProfileState Profile => Account.Get<ProfileState>();

    private int Today => GameDates.DayOf(UtcNow);

    /// <summary>When the present sale ends; null if there is none. Sales run on the last two days of each fourth week.</summary>
    private DateTimeOffset? SaleEnd
    {
        get
        {
            var end = GameDates.StartOfWeek(GameDates.WeekOf(UtcNow) + 1);
            return GameDates.WeekOf(UtcNow) % 4 == 3 && end - UtcNow <= TimeSpan.FromDays(SaleDays) ? end : null;
        }
    }

    private bool m_isSaleSent;

    /// <summary>How often the player has bought each of the packs that give more the first time.</summary>
    public IEnumerable<PearlPackPurchaseCounter> PearlPackCounters =>
        StaticData.IAPs.Where(row => row.FirstTimeMultiplier > 1).Select(row => new PearlPackPurchaseCounter { iap_id = row.ID, count = (uint)State.Bought.GetValueOrDefault(row.ID) });

    protected internal override void Start()
    {
        On<InAppPurchase>(_ =>
        {
            if (!Deliver())
                Send(new InAppPurchaseFailed());
        });
        On<PendingIAPCheck>(_ => Deliver());
        // The client reports how far a purchase is, and expects no answer.
        On<IAPProgress>(_ => { });
        On<BuyCurrency>(message => BuyCurrencyPack(message.pack_id));
    }

    protected internal override void EnterHub()
    {
        m_isSaleSent = false;
        if (Profile.PremiumUntil is { } end)
            Send(new SubscriptionDays { end_day = (uint)Math.Max(0, GameDates.DayOf(end)) });
        SendSale();
        GivePremiumPearls();
    }

    protected internal override void Refresh()
    {
        SendSale();
        GivePremiumPearls();
    }

    private void SendSale()
    {
        if (SaleEnd is not { } end)
            m_isSaleSent = false;
        else if (!m_isSaleSent)
        {
            m_isSaleSent = true;
            Send(new IAPSale { expiration_frame = Session.FrameAt(end), expiration_time = (ulong)end.ToUnixTimeSeconds() });
        }
    }

    /// <summary>Gives the day's pearls of a premium account, once a day.</summary>
    private void GivePremiumPearls()
    {
        if (!(Profile.PremiumUntil > UtcNow) || State.PearlDay == Today)
            return;
        State.PearlDay = Today;
        var pearls = StaticData.GetConfigInt("SUBSCRIPTION_PEARLS");
        Get<Wallet>().Add(Data.ResourceType.Type.HC, pearls);
        Get<Wallet>().SendBalances();
        var message = new SubscriptionReward();
        message.reward.Add(new Reward { resource = new Resource { type = Data.ResourceType.Type.HC, amount = (uint)pearls } });
        Send(message);
    }

    /// <summary>Gives all purchases that aren't delivered yet. Returns false if there are none.</summary>
    private bool Deliver()
    {
        if (State.Undelivered.Count == 0)
            return false;
        var sold = State.Undelivered.ToList();
        State.Undelivered.Clear();
        foreach (var row in sold.Select(id => StaticData.IAPs.SingleOrDefault(row => row.ID == id)).OfType<IAPRow>())
        {
            var multiplier = State.Bought.GetValueOrDefault(row.ID) == 0 ? row.FirstTimeMultiplier ?? 1 : 1;
            State.Bought[row.ID] = State.Bought.GetValueOrDefault(row.ID) + 1;
            if (row.Duration is { } days)
                ExtendPremium((int)days);
            if (StaticData.Bundles.SingleOrDefault(bundle => bundle.BundleID == row.BundleID) is { } bundle)
                Give(bundle, multiplier);
            Get<Offers>().OnProductSold(row.ID);
        }
        Get<Wallet>().SendBalances();
        Get<ShopMarket>().SendGoods();
        Send(new InAppPurchaseSucceeded());
        return true;
    }

    /// <summary>Gives what a bundle contains.</summary>
    /// <param name="multiplier">How many times its resources are given; items come once.</param>
    private void Give(BundleRow bundle, int multiplier)
    {
        Get<PlayerInventory>().Give(Get<PlayerInventory>().ItemsOf(bundle).Select(item => item.ID));
        foreach (var (type, amount) in bundle.Resources)
            Get<Wallet>().AddPurchased(type, amount * multiplier);
        if (bundle.SubscriptionDays is { } days)
            ExtendPremium(days);
    }

    private void ExtendPremium(int days)
    {
        Profile.PremiumUntil = (Profile.PremiumUntil > UtcNow ? Profile.PremiumUntil.Value : UtcNow).AddDays(days);
        Profile.PremiumLevel = Math.Max(Profile.PremiumLevel, 1);
        Send(new PremiumLevelChanged { premium_level = Profile.PremiumLevel });
        Send(new PremiumExpirationChanged { expiration = Session.FrameAt(Profile.PremiumUntil.Value) });
        Send(new SubscriptionDays { end_day = (uint)GameDates.DayOf(Profile.PremiumUntil.Value) });
        GivePremiumPearls();
    }

    /// <summary>Buys a currency pack, whose amount depends on how much the player can store.</summary>
    private void BuyCurrencyPack(uint id)
    {
        if (StaticData.CurrencyPacks.SingleOrDefault(row => row.ID == id) is { } pack
            && StorePack.Of(pack, Get<Wallet>()[pack.Currency], (int)CaptainCurve.CaptainLevel(Profile.Xp)) is (var amount, true) && Get<Wallet>().Pay(StorePack.PriceOf(pack, amount)))
            Get<Wallet>().Add(pack.Currency, amount);
        Get<Wallet>().SendBalances();
    }
}
