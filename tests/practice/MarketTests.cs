using Zorth.Data;
using Zorth.Proto;
using Zorth.Rules.Tables;

namespace Zorth.Practice.Tests;

/// <summary>New goods come by the clock, once a day for nothing, and at any time for what the wait is worth; each is sold once.</summary>
public sealed class MarketTests
{
    private static Player Rich()
    {
        var player = new Player().InHarbour();
        player.Session.Account.Get<ProfileState>().Xp = 40_000;
        foreach (var type in Enum.GetValues<ResourceType.Type>().Distinct())
            player.Session.Get<Wallet>().Add(type, 5000 - player.Session.Get<Wallet>()[type]);
        return player;
    }

    [Fact]
    public void NewGoodsComeByTheClockOrForThePriceOfTheWait()
    {
        using var player = Rich();
        var wallet = player.Session.Get<Wallet>();
        var free = player.Ask<Shop>(new FreeShopSkip());
        Assert.False(free.free_shop_available);
        Assert.Equal(free.id, player.Ask<Shop>(new FreeShopSkip()).id);

        (uint Shop, int Price) Hurry()
        {
            var before = wallet[ResourceType.Type.HC];
            return (player.Ask<Shop>(new HurryShop()).id, before - wallet[ResourceType.Type.HC]);
        }
        var whole = Hurry();
        player.Skip(Market.RefreshInterval / 2);
        var half = Hurry();
        Assert.Equal([free.id + 1, free.id + 2], [whole.Shop, half.Shop]);
        Assert.InRange(half.Price, 1, whole.Price - 1);

        wallet.Add(ResourceType.Type.HC, -wallet[ResourceType.Type.HC]);
        Assert.Equal(half, (Hurry().Shop, half.Price));
        player.Skip(Market.RefreshInterval);
        Assert.Equal(half.Shop + 1, player.Heard.OfType<Shop>().Last().id);
    }

    [Fact]
    public void PiecesOfAShipGoWhenSheComes()
    {
        using var player = new Player().InHarbour();
        var inventory = player.Session.Get<PlayerInventory>();
        for (var goods = player.Heard.OfType<Shop>().Last(); RandomLoot.FindNextShipToCollect(inventory.Progress) is { } ship; goods = player.Get<Shop>())
        {
            Assert.Contains(goods.items, good => good.type == Market.PieceStackOf(ship));
            player.Heard.Clear();
            inventory.Give(ship.ID);
        }
        Assert.DoesNotContain(player.Session.Account.Get<MarketState>().Goods, good => inventory.Progress.Ships.Any(ship => Market.PieceStackOf(ship) == good.Item));
    }

    [Fact]
    public void AnOfferBringsNoPaintThatOneHasAndGoesOnTellingWhatItBrought()
    {
        using var player = Rich();
        var (account, inventory) = (player.Session.Account, player.Session.Get<PlayerInventory>());
        uint Offered() => player.Get<TargetedOffers>().offers.First(offer => offer.offer_id == 3).contents.items
            .Select(item => item.type_id).Single(type => BaseItemRow.GetRow<ShipSkinsRow>(type) != null);
        player.Run(0.5);
        player.Heard.Clear();
        var own = BaseItemRow.GetRow<BaseItemRow>("SKIN_STRIKER_S2")!.ID;
        inventory.Give(own);
        var other = Offered();
        Assert.NotEqual(own, other);
        PurchaseState.TryAdd(account, "53");
        player.Ask<InAppPurchaseSucceeded>(new InAppPurchase());
        Assert.Equal([own, other], inventory.State.ItemsIn(PlayerInventory.Skins).Select(pot => pot.Type));
        player.Heard.Clear();
        player.Session.Get<Offers>().SendOffers();
        Assert.Equal(other, Offered());
    }

    [Fact]
    public void AGoodIsSoldOnceAndOnlyFromThisLoad()
    {
        using var player = Rich();
        var shop = player.Ask<Shop>(new FreeShopSkip());
        var place = shop.items.FindIndex(item => item.price[0].amount > 0 && item.state == ShopItem.State.NOT_BOUGHT && BaseItemRow.GetRow<ItemBoxRow>(item.type) == null);
        int Buy(uint load, int item)
        {
            var request = new BuyItem();
            request.items.Add(new BuyItem.Purchase { shop_index = load, item_index = (uint)item });
            return player.Ask<BuyResult>(request).transient_id.Count;
        }
        Assert.Equal(0, Buy(shop.id - 1, place));
        Assert.Equal(0, Buy(shop.id, 99));
        Assert.Equal(1, Buy(shop.id, place));
        Assert.Equal(0, Buy(shop.id, place));
        Assert.Equal(ShopItem.State.BOUGHT, player.Get<Shop>().items[place].state);
    }
}
