/*
 * Plays a captain against a practice server in the same process and checks what the market and the
 * special offers sell, and at what price. Tests change wallet, levels or inventory directly in the
 * server's state, then look at the Shop or TargetedOffers message that reaches the client, or at
 * the stored goods. Ask empties the list of heard messages before it sends, and Get takes
 * everything up to its message off, so the order of these calls decides which message a check
 * sees.
 */
using Zorth.Client.Items;
using Zorth.Client.Meta.Shops;
using Zorth.Data;
using Zorth.Proto;
using Zorth.Rules.Tables;

namespace Zorth.Practice.Tests;

/// <summary>New goods come by the clock, once a day for nothing, and at any time for what the wait is worth; each is sold once.</summary>
public sealed class MarketTests
{
    /// <summary>
    /// Add takes a difference, so each balance is brought to 5000 from wherever it stands: 200 gets
    /// 4800, and 6000 gets -1000. Distinct passes over enum names that share a value.
    /// </summary>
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
            // The balance is read before the request, and the tuple below is evaluated from left
            // to right, so its second part is what this one request cost.
            var before = wallet[ResourceType.Type.HC];
            return (player.Ask<Shop>(new HurryShop()).id, before - wallet[ResourceType.Type.HC]);
        }
        var whole = Hurry();
        // Half the interval brings no goods by itself: the ids go up by one for each paid request,
        // and the second costs less because less waiting is left.
        player.Skip(Market.RefreshInterval / 2);
        var half = Hurry();
        Assert.Equal([free.id + 1, free.id + 2], [whole.Shop, half.Shop]);
        Assert.InRange(half.Price, 1, whole.Price - 1);

        wallet.Add(ResourceType.Type.HC, -wallet[ResourceType.Type.HC]);
        // Without pearls the request is refused and the last load comes back. half.Price stands on
        // both sides, so only the ids are compared.
        Assert.Equal(half, (Hurry().Shop, half.Price));
        player.Skip(Market.RefreshInterval);
        Assert.Equal(half.Shop + 1, player.Heard.OfType<Shop>().Last().id);
    }

    [Fact]
    public void PiecesOfAShipGoWhenSheComes()
    {
        using var player = new Player().InHarbour();
        var inventory = player.Session.Get<PlayerInventory>();
        // Each round reads Progress anew, so the ship just given is no longer the next one. The
        // last part of the loop runs after the body and waits for the goods that follow the gift;
        // the end comes when no ship is left to collect.
        for (var goods = player.Heard.OfType<Shop>().Last(); RandomLoot.FindNextShipToCollect(inventory.Progress) is { } ship; goods = player.Get<Shop>())
        {
            Assert.Contains(goods.items, good => good.type == Market.PieceStackOf(ship));
            // Cleared before the gift, or Get could return an older Shop that still has pieces of
            // this ship.
            player.Heard.Clear();
            inventory.Give(ship.ID);
        }
        Assert.DoesNotContain(player.Session.Account.Get<MarketState>().Goods, good => inventory.Progress.Ships.Any(ship => Market.PieceStackOf(ship) == good.Item));
    }

    [Fact]
    public void MaterialsHaveTheShopsSignIfItSellsThem()
    {
        using var player = Rich();
        // Each of the hundred draws below has its own seed and a balance of 1 for one upgrade and
        // one evolve resource. i % 4 picks which: draw 5 takes the second of each, and all four
        // get 25 draws.
        var progress = player.Session.Get<PlayerInventory>().Progress;
        // The market takes what the captain has most of.
        var goods = Enumerable.Range(0, 100).SelectMany(i => Market.DrawOffers(progress with
        {
            Fitted = [StaticData.Items.First(item => item.Rarity == 5)],
            GetBalance = type => type == ResourceType.Type.SC_UPGRADE_R1 + i % 4 || type == ResourceType.Type.SC_EVOLVE_R1 + i % 4 ? 1 : 0,
        }, true, new Random(i)));
        var sold = goods.Select(offer => BaseItemRow.GetRow<ItemBoxRow>(offer.Item)).Where(box => box is { IsResourceStack: true }).Select(box => BoxIcon.ResourceIn(box!)!.ResourceID)
            .Concat(StaticData.IAPs.Where(row => row.Context == 0).Select(IAPController.ContentOf).OfType<Price>().Select(content => content.Type))
            .Concat(StaticData.Resources.Where(row => row.IAPs.Count > 0).Select(row => row.ResourceID));
        // Both sides are sorted and without duplicates, so a resource sold without the sign fails
        // as much as one that has the sign and isn't sold.
        Assert.Equal(sold.Distinct().Order(), StaticData.Resources.Where(row => row.AvailableFrom.Contains(ResourcesRow.Availability.SHOP)).Select(row => row.ResourceID).Order());
    }

    /// <summary>Compared with what the store asks for the contents by themselves: pearls at the price of the largest pack that they fill, gold and sugar at that of the smallest.</summary>
    [Fact]
    public void OffersSaveWhatTheySay()
    {
        using var player = Rich();
        foreach (var offer in StaticData.OfferBundles)
        {
            var bundle = StaticData.Bundles.Single(row => row.BundleID == offer.ItemBundleID);
            var parts = bundle.Resources.Concat(bundle.Items.Select(item => StaticData.StoreItems.FirstOrDefault(row => row.ItemID == item) is { } sold
                ? new Price(sold.Currency!.Value, sold.Cost!.Value)
                : BaseItemRow.GetRow<BaseItemRow>(item) is var row ? new Price(row!.BuyCurrency, row.BuyPrice) : default));
            var worth = parts.GroupBy(part => part.Type, part => part.Value).Sum(part =>
            {
                var packs = StaticData.IAPs.Where(row => row is { Context: 0, IsIAPSaleProduct: false } && IAPController.ContentOf(row)?.Type == part.Key).ToList();
                // Last goes by table order, so larger packs have to stand further down. With packs
                // of 100, 500 and 1200 pearls, a sum of 600 takes the one of 500, and a sum of 50
                // the first. For other resources only the first can match.
                var pack = packs.Last(row => row == packs[0] || part.Key == ResourceType.Type.HC && IAPController.ContentOf(row)!.Value.Value <= part.Sum());
                return part.Sum() * pack.ReferencePrice / IAPController.ContentOf(pack)!.Value.Value;
            });
            var saved = 100 * (1 - StaticData.IAPs.Single(row => row.ID == offer.IAPID).ReferencePrice / worth);
            // The stated discount may be up to half a point too high and must be less than five
            // too low: with 62.3 saved, whole numbers from 58 to 62 pass.
            Assert.True(offer.OfferDiscount <= saved + 0.5 && offer.OfferDiscount > saved - 5, $"{offer.Name} saves {saved:0.0} %, and says {offer.OfferDiscount}");
        }
    }

    [Fact]
    public void AnOfferOfSugarIsForWhoCanTrainSomebody()
    {
        using var player = Rich();
        var (offers, levels) = (player.Session.Account.Get<OfferState>().Periods, player.Session.Account.Get<CrewState>().Levels);
        foreach (var member in StaticData.Crew)
            levels[member.ID] = StaticData.CrewLevels.Where(row => row.IDText == member.IDText).Max(row => row.Level);
        // An offer that came on arrival would spoil the first check.
        offers.Clear();
        player.Session.Get<Offers>().SendOffers();
        Assert.DoesNotContain(SpecialOffer.CrewOfferId, offers.Keys);
        levels.Clear();
        player.Session.Get<Offers>().SendOffers();
        Assert.Contains(SpecialOffer.CrewOfferId, offers.Keys);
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
        player.Session.Get<Offers>().SendOffers();
        // The Striker isn't there, so the paint is for the ship that is.
        var own = Offered();
        Assert.Equal("SHIP_SHOOTER", BaseItemRow.GetRow<ShipSkinsRow>(own)!.ShipType);
        player.Heard.Clear();
        inventory.Give(own);
        var other = Offered();
        Assert.NotEqual(own, other);
        PurchaseState.TryAdd(account, "53");
        player.Ask<InAppPurchaseSucceeded>(new InAppPurchase());
        Assert.Equal([own, other], inventory.State.ItemsIn(PlayerInventory.Skins).Select(pot => pot.Type));
        player.Heard.Clear();
        // A later version of the tables may lack something else that was in it.
        player.Session.Account.Get<OfferState>().Periods[3].Items.Insert(0, 4_000_000_000);
        player.Session.Get<Offers>().SendOffers();
        // A paint that came as a gift was replaced in the offer; one that the offer itself brought
        // stays in it, though the captain owns it now.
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
        // The last Buy emptied the list and took all up to its result, so this Shop has to reach
        // the client after the refused purchase.
        Assert.Equal(ShopItem.State.BOUGHT, player.Get<Shop>().items[place].state);
    }
}
