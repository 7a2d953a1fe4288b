using Zorth.Data;
using Zorth.Proto;
using Zorth.Rules.Prices;
using Zorth.Rules.Tables;

namespace Zorth.Practice;

/// <summary>A good as it was set out; part of <see cref="MarketLoad"/>.</summary>
public sealed class MarketGood
{
    public uint Item;
    public ResourceType.Type Currency;
    public int Amount;
    public int FromLevel;
    public bool IsBought;
}

/// <summary>What the market has for this player just now; part of the account.</summary>
public sealed class MarketLoad
{
    public uint Number;
    public DateTimeOffset Until;
    public bool IsSeen;
    public List<MarketGood> Goods = [];

    /// <summary>The day on which the day's gift was taken last.</summary>
    public int GiftDay = -1;

    /// <summary>The day on which new goods were had for nothing last.</summary>
    public int FreeDay = -1;
}

/// <summary>Sets out ten goods, new every few hours or for the price of the time that is left.</summary>
[HubOrder(HubStep.Services)]
public sealed class ShopMarket : Feature
{
    private const float HurryCostMultiplier = 1;

    private MarketLoad Load => Account.Get<MarketLoad>();

    private int Today => Almanac.DayOf(UtcNow);

    private bool IsFreeSkipDue => Load.FreeDay != Today;

    protected internal override void Start()
    {
        On<ShopSeen>(_ => Load.IsSeen = true);
        On<HurryShop>(_ => Hurry());
        On<FreeShopSkip>(_ => SkipForNothing());
        On<BuyItem>(message => Buy(message));
        On<BuyAndOpenBox>(message => BuyAndOpen(message));
    }

    protected internal override void EnterHub() => Tell();

    protected internal override void Turn() => Tell();

    protected internal override void Count(Deed deed)
    {
        if (deed.Trigger == QuestTrigger.Trigger.BUY_ITEM && Session.IsInHarbour && deed.Names.Any(name => BaseItemRow.GetRow<ShipRow>(name) != null))
            Tell();
    }

    protected internal override void Step()
    {
        if (Session.IsInHarbour && Load.Until <= UtcNow)
            Tell();
    }

    /// <summary>Also the answer to whatever was refused: the client has crossed the good out already.</summary>
    public void Tell()
    {
        if (Load.Until <= UtcNow || Load.Goods.Count == 0)
            SetOut(Almanac.StartOfSpan(Almanac.SpanOf(UtcNow, Market.Lasts) + 1, Market.Lasts));
        var means = Get<PlayerInventory>().Means;
        // Nobody needs pieces of a ship that has come meanwhile.
        var own = means.Ships.Select(Market.StackOf).ToHashSet();
        for (var i = 0; i < Load.Goods.Count; i++)
        {
            if (!Load.Goods[i].IsBought && own.Contains(Load.Goods[i].Item))
                Load.Goods[i] = Make(Market.Pieces(means));
        }
        var level = means.Level;
        var message = new Shop
        {
            id = Load.Number,
            expiration_time = Session.FrameAt(Load.Until),
            seen = Load.IsSeen,
            free_shop_available = IsFreeSkipDue,
            hurry_cost_multiplier = HurryCostMultiplier,
        };
        message.pearl_pack_purchase_counters.AddRange(Get<Purchases>().Counters);
        foreach (var good in Load.Goods)
        {
            var item = new ShopItem { type = good.Item, state = good.IsBought ? ShopItem.State.BOUGHT : level < good.FromLevel ? ShopItem.State.LOCKED : ShopItem.State.NOT_BOUGHT };
            item.price.Add(new Resource { type = good.Currency, amount = (uint)good.Amount });
            message.items.Add(item);
        }
        Send(message);
    }

    private void SetOut(DateTimeOffset until)
    {
        (Load.Number, Load.Until, Load.IsSeen) = (Load.Number + 1, until, false);
        Load.Goods = [.. Market.Load(Get<PlayerInventory>().Means, Load.GiftDay != Today, Session.Dice).Select(Make)];
    }

    private static MarketGood Make(Good good) => new() { Item = good.Item, Currency = good.Price.Type, Amount = good.Price.Value, FromLevel = good.FromLevel };

    private void Hurry()
    {
        var seconds = (float)Math.Max(0, (Load.Until - UtcNow).TotalSeconds);
        if (Get<Wallet>().Pay(ResourceType.Type.HC, HardCurrency.TimeToHC(seconds, StaticData.GetConfigFloat("SHOP_HURRY_MULTIPLIER") * HurryCostMultiplier)))
            SetOut(UtcNow + Market.Lasts);
        Tell();
    }

    private void SkipForNothing()
    {
        if (IsFreeSkipDue)
        {
            Load.FreeDay = Today;
            SetOut(UtcNow + Market.Lasts);
        }
        Tell();
    }

    /// <summary>The good that a purchase names, if it can be had; it is paid then.</summary>
    private MarketGood? Pay(uint load, uint place, bool isPack)
    {
        var good = load == Load.Number && place < Load.Goods.Count ? Load.Goods[(int)place] : null;
        if (good is not { IsBought: false } || good.FromLevel > Get<PlayerInventory>().Means.Level || BaseItemRow.GetRow<ItemBoxRow>(good.Item) is { IsResourceStack: true } != isPack)
        {
            Get<Wallet>().SendBalances();
            return null;
        }
        if (!Get<Wallet>().Pay(good.Currency, good.Amount))
            return null;
        good.IsBought = true;
        if (good.Amount == 0)
            Load.GiftDay = Today;
        return good;
    }

    private void Buy(BuyItem message)
    {
        var result = new BuyResult();
        foreach (var purchase in message.items)
        {
            if (Pay(purchase.shop_index, purchase.item_index, false) is { } good)
                result.transient_id.Add(Get<PlayerInventory>().Give(good.Item).Id);
        }
        Send(result);
        Tell();
    }

    private void BuyAndOpen(BuyAndOpenBox message)
    {
        var result = new BuyResult();
        if (Pay(message.shop_index, message.item_index, true) is { } good)
        {
            var pack = BaseItemRow.GetRow<ItemBoxRow>(good.Item)!;
            Get<PlayerInventory>().Unload(Chests.Open(World.Tables, pack.ContentDescription, Get<PlayerInventory>().Means, Session.Dice), result.transient_id, []);
        }
        Send(result);
        Tell();
    }
}
