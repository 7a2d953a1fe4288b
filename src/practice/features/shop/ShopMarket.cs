using Zorth.Data;
using Zorth.Proto;
using Zorth.Rules.Prices;
using Zorth.Rules.Tables;

namespace Zorth.Practice;

/// <summary>Sells ten goods that change every few hours, or at once for a price that depends on the time left.</summary>
[HubOrder(HubStep.ShopMarket)]
public sealed class ShopMarket : Feature
{
    /// <summary>The factor for the price of renewing the goods at once, which the client applies, too.</summary>
    private const float HurryCostMultiplier = 1;

    private MarketState State => Account.Get<MarketState>();

    private int Today => GameDates.DayOf(UtcNow);

    /// <summary>Whether the player can renew the goods for free, as once a day.</summary>
    private bool IsFreeSkipDue => State.FreeDay != Today;

    protected internal override void Start()
    {
        On<ShopSeen>(_ => State.IsSeen = true);
        On<HurryShop>(_ => Hurry());
        On<FreeShopSkip>(_ => UseFreeSkip());
        On<BuyItem>(message => Buy(message));
        On<BuyAndOpenBox>(message => BuyAndOpen(message));
    }

    protected internal override void EnterHub() => SendGoods();

    protected internal override void Refresh() => SendGoods();

    protected internal override void OnPlayerAction(PlayerAction action)
    {
        if (action.Trigger == QuestTrigger.Trigger.BUY_ITEM && Session.IsInHarbour && action.Names.Any(name => BaseItemRow.GetRow<ShipRow>(name) != null))
            SendGoods();
    }

    protected internal override void Step()
    {
        if (Session.IsInHarbour && State.Until <= UtcNow)
            SendGoods();
    }

    /// <summary>Sends the present goods, and renews them first if their time is over. Also answers a refused purchase: the client shows the good as sold already.</summary>
    public void SendGoods()
    {
        if (State.Until <= UtcNow || State.Goods.Count == 0)
            Restock(GameDates.StartOfSpan(GameDates.SpanOf(UtcNow, Market.RefreshInterval) + 1, Market.RefreshInterval));
        var progress = Get<PlayerInventory>().Progress;
        // The player may have got a ship meanwhile: its pieces are replaced by those of the next one, or by a chest.
        var ownedShipPieces = progress.Ships.Select(Market.PieceStackOf).ToHashSet();
        for (var i = 0; i < State.Goods.Count; i++)
        {
            if (!State.Goods[i].IsBought && ownedShipPieces.Contains(State.Goods[i].Item))
                State.Goods[i] = ToMarketGood(Market.OfferShipPieces(progress));
        }
        var level = progress.Level;
        var message = new Shop
        {
            id = State.Number,
            expiration_time = Session.FrameAt(State.Until),
            seen = State.IsSeen,
            free_shop_available = IsFreeSkipDue,
            hurry_cost_multiplier = HurryCostMultiplier,
        };
        message.pearl_pack_purchase_counters.AddRange(Get<Purchases>().PearlPackCounters);
        foreach (var good in State.Goods)
        {
            var item = new ShopItem { type = good.Item, state = good.IsBought ? ShopItem.State.BOUGHT : level < good.FromLevel ? ShopItem.State.LOCKED : ShopItem.State.NOT_BOUGHT };
            item.price.Add(new Resource { type = good.Currency, amount = (uint)good.Amount });
            message.items.Add(item);
        }
        Send(message);
    }

    /// <summary>Draws new goods.</summary>
    private void Restock(DateTimeOffset until)
    {
        (State.Number, State.Until, State.IsSeen) = (State.Number + 1, until, false);
        State.Goods = [.. Market.DrawOffers(Get<PlayerInventory>().Progress, State.GiftDay != Today, Session.Random).Select(ToMarketGood)];
    }

    private static MarketGood ToMarketGood(MarketOffer good) => new() { Item = good.Item, Currency = good.Price.Type, Amount = good.Price.Value, FromLevel = good.FromLevel };

    /// <summary>Renews the goods at once, for pearls.</summary>
    private void Hurry()
    {
        var seconds = (float)Math.Max(0, (State.Until - UtcNow).TotalSeconds);
        if (Get<Wallet>().Pay(ResourceType.Type.HC, HardCurrency.TimeToHC(seconds, StaticData.GetConfigFloat("SHOP_HURRY_MULTIPLIER") * HurryCostMultiplier)))
            Restock(UtcNow + Market.RefreshInterval);
        SendGoods();
    }

    private void UseFreeSkip()
    {
        if (IsFreeSkipDue)
        {
            State.FreeDay = Today;
            Restock(UtcNow + Market.RefreshInterval);
        }
        SendGoods();
    }

    /// <summary>Pays for a good and marks it as bought; returns null if it can't be bought.</summary>
    /// <param name="number">The number of the goods that the client shows, see <see cref="MarketState.Number"/>.</param>
    /// <param name="isPack">Whether it must be a pack of resources, which is opened at once; else it must be something else.</param>
    private MarketGood? PayForGood(uint number, uint index, bool isPack)
    {
        var good = number == State.Number && index < State.Goods.Count ? State.Goods[(int)index] : null;
        if (good is not { IsBought: false } || good.FromLevel > Get<PlayerInventory>().Progress.Level || BaseItemRow.GetRow<ItemBoxRow>(good.Item) is { IsResourceStack: true } != isPack)
        {
            Get<Wallet>().SendBalances();
            return null;
        }
        if (!Get<Wallet>().Pay(good.Currency, good.Amount))
            return null;
        good.IsBought = true;
        if (good.Amount == 0)
            State.GiftDay = Today;
        return good;
    }

    private void Buy(BuyItem message)
    {
        var result = new BuyResult();
        foreach (var purchase in message.items)
        {
            if (PayForGood(purchase.shop_index, purchase.item_index, isPack: false) is { } good)
                result.transient_id.Add(Get<PlayerInventory>().Give(good.Item).Id);
        }
        Send(result);
        SendGoods();
    }

    private void BuyAndOpen(BuyAndOpenBox message)
    {
        var result = new BuyResult();
        if (PayForGood(message.shop_index, message.item_index, isPack: true) is { } good)
        {
            var pack = BaseItemRow.GetRow<ItemBoxRow>(good.Item)!;
            Get<PlayerInventory>().GiveLoot(ChestContents.Draw(World.Tables, pack.ContentDescription, Get<PlayerInventory>().Progress, Session.Random), result.transient_id, []);
        }
        Send(result);
        SendGoods();
    }
}
