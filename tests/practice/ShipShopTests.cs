/*
 * Buys ships, skins and store items with client requests and checks what the player's wallet and
 * inventory lose or gain. The first test sends good and bad requests in turn for one player, so
 * each outcome rests on the purchases before it. The second buys ships in a loop and compares the
 * items that come along with the default fitting.
 */
using Zorth.Data;
using Zorth.Proto;
using Zorth.Rules.Tables;

namespace Zorth.Practice.Tests;

/// <summary>Ships, paints and goods are sold once, at the tables' prices, to those who may have them.</summary>
public sealed class ShipShopTests
{
    private static uint Id(string name) => BaseItemRow.GetRow<BaseItemRow>(name)!.ID;

    [Fact]
    public void WhatIsPaidComesAndAllElseIsRefused()
    {
        using var player = new Player().InHarbour();
        var (wallet, things) = (player.Session.Get<Wallet>(), player.Session.Get<PlayerInventory>().State.Items);
        player.Session.Account.Get<ProfileState>().Xp = 3000;
        // Adding the difference brings both currencies to exactly 1000, whatever a new player
        // starts with.
        foreach (var type in new[] { ResourceType.Type.SC_ITEM, ResourceType.Type.HC })
            wallet.Add(type, 1000 - wallet[type]);
        string Ask(object request)
        {
            // The reply only marks the moment when the request is done. The text is gold spent,
            // pearls spent and things gained, so a ship for 300 gold with five items reads 300 0 6
            // and a refusal 0 0 0.
            var (gold, pearls, count) = (wallet[ResourceType.Type.SC_ITEM], wallet[ResourceType.Type.HC], things.Count);
            player.Ask<Resources>(request);
            return $"{gold - wallet[ResourceType.Type.SC_ITEM]} {pearls - wallet[ResourceType.Type.HC]} {things.Count - count}";
        }
        uint Row(string item) => (uint)StaticData.StoreItems.Single(row => row.ItemID == item).ID;

        Assert.Equal("300 0 6", Ask(new BuyShip { item_id = Id("SHIP_SPEEDER") }));                    // with five items aboard
        Assert.Equal("0 0 0", Ask(new BuyShip { item_id = Id("SHIP_SPEEDER") }));                      // owned
        Assert.Equal("0 0 0", Ask(new BuyShip { item_id = Id("SHIP_REAPER") }));                       // too young, and no pieces
        Assert.Equal("0 0 0", Ask(new BuyShip { item_id = Id("DECK_GUN_R3_E1") }));                    // no ship
        Assert.Equal("0 60 1", Ask(new BuySkin { skin_id = Id("SKIN_SHOOTER_S1"), ship_id = 6 }));
        Assert.Equal("0 0 0", Ask(new BuySkin { skin_id = Id("SKIN_DEFENDER_S1"), ship_id = 6 }));     // another ship's
        Assert.Equal("200 0 1", Ask(new BuyStoreItem { index = Row("LONG_GUN_R1_E1") }));
        Assert.Equal("0 0 0", Ask(new BuyStoreItem { index = Row("DECK_GUN_R1_E1") }));                // on the ship since the first day
        Assert.Equal("0 0 0", Ask(new BuyStoreItem { index = 9999 }));
    }

    [Fact]
    public void ABoughtShipHasItsUsualItemsAboard()
    {
        using var player = new Player().InHarbour();
        var (wallet, inventory) = (player.Session.Get<Wallet>(), player.Session.Get<PlayerInventory>());
        player.Session.Account.Get<ProfileState>().Xp = 10_000_000;
        // ToList fixes the choice before the first purchase, because buying changes the owned
        // ships that the filter reads.
        foreach (var ship in StaticData.Ships.Where(ship => ship is { InShipyard: true, ShopIndex: not null } && !inventory.Progress.Ships.Contains(ship)).ToList())
        {
            wallet.Add(ship.BuyCurrency, (int)ship.BuyPrice);
            player.Ask<AddInventory>(new BuyShip { item_id = ship.ID });
            // The items aboard are read from the AddInventory that Get returns after the reply to
            // the purchase.
            var told = player.Get<AddInventory>().items;
            var berth = inventory.State.Items.Single(thing => thing.Type == ship.ID).Context;
            Assert.Equal(Fittings.MakeDefault(ship, 1).Items.Select(item => item.TypeID), told.Select(item => item.type));
            Assert.All(told, item => Assert.Equal(berth, item.context));
            Assert.Equal(told.Count, told.Select(item => item.index).Distinct().Count());
        }
    }
}
