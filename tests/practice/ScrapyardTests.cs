/*
 * Sends the requests to combine, scrap, sell and trade items, and compares the answers with the
 * inventory, the wallet and the tables. Items are put straight into the inventory, and Ask sends a
 * request and waits for the answer of the given type. A refusal is an answer too: combining and
 * scrapping return an empty list, while selling and trading return the item as it still is.
 */
using Zorth.Data;
using Zorth.Proto;
using Zorth.Rules.Tables;

namespace Zorth.Practice.Tests;

/// <summary>Pieces become items, and things become what their tables promise.</summary>
public sealed class ScrapyardTests
{
    /// <summary>
    /// An unknown name throws here, so a misspelt item can't pass unnoticed.
    /// </summary>
    private static uint Id(string name) => BaseItemRow.GetRow<BaseItemRow>(name)!.ID;

    [Fact]
    public void AFullStackBecomesAnItem()
    {
        using var player = new Player().InHarbour();
        var (inventory, wallet) = (player.Session.Get<PlayerInventory>(), player.Session.Get<Wallet>());
        // Brings the balance to exactly 1000, whatever a new player starts with.
        wallet.Add(ResourceType.Type.SC_ITEM, 1000 - wallet[ResourceType.Type.SC_ITEM]);
        var piece = Id("PIECE_HARPOON_R3");
        // Give returns a stack for each piece, so the same stack occurs several times. Six pieces
        // fill one stack of 4 and leave 2 in another.
        var given = inventory.Give(Enumerable.Repeat(piece, 6));
        Assert.Equal([4u, 2u], given.Distinct().Select(stack => stack.Stack));
        Assert.Empty(player.Ask<CombineStackResult>(new CombineStack { transient_id = given[^1].Id }).transient_id);    // two are too few
        var made = player.Ask<CombineStackResult>(new CombineStack { transient_id = given[0].Id }).transient_id.Single();
        // 1000 - 300 for the harpoon leaves 700, which also shows that the refused attempt cost
        // nothing.
        Assert.Equal((Id("HARPOON_R3_E1"), 700), (inventory.State.Find(made)!.Type, wallet[ResourceType.Type.SC_ITEM]));
        Assert.DoesNotContain(given[0], inventory.State.Items);
        // The stack is used up, so asking again with its id makes nothing.
        Assert.Empty(player.Ask<CombineStackResult>(new CombineStack { transient_id = given[0].Id }).transient_id);
    }

    [Fact]
    public void ThingsAreScrappedAndSoldForWhatIsShown()
    {
        using var player = new Player().InHarbour();
        var (inventory, wallet) = (player.Session.Get<PlayerInventory>(), player.Session.Get<Wallet>());
        var gun = inventory.Give(Id("DECK_GUN_R2_E1"));
        var bars = wallet[ResourceType.Type.SC_UPGRADE_R2];
        var won = player.Ask<SalvageItemResult>(new SalvageItem { transient_id = gun.Id }).resources;
        // The answer must match the lines shown to the player in kind, amount and order. A line
        // without a count stands for one.
        Assert.Equal(BoxUIDescriptionRow.GetDescriptions("SCRAP_R2_E1_L1")!.Select(line => (line.Icon!, line.Count ?? "1")), won.Select(w => (w.type.ToString(), w.amount.ToString())));
        Assert.Equal(bars + won[0].amount, wallet[ResourceType.Type.SC_UPGRADE_R2]);
        Assert.DoesNotContain(gun, inventory.State.Items);
        // The ship under one's feet stays.
        Assert.Empty(player.Ask<SalvageItemResult>(new SalvageItem { transient_id = inventory.ActiveShip.Id }).resources);

        var gold = wallet[ResourceType.Type.SC_ITEM];
        var pieces = inventory.Give([Id("PIECE_HARPOON_R4"), Id("PIECE_HARPOON_R4"), Id("PIECE_HARPOON_R4")])[0];
        // A sale is answered by removing the item. Three pieces at 4 each bring 12.
        player.Ask<RemoveInventory>(new SellItem { transient_id = pieces.Id });
        Assert.Equal(gold + 3 * 4, wallet[ResourceType.Type.SC_ITEM]);
        // What is fitted isn't for sale.
        Assert.Equal(inventory.FittedItems[0].Id, player.Ask<AddInventory>(new SellItem { transient_id = inventory.FittedItems[0].Id }).items.Single().transient_id);
    }

    [Fact]
    public void WhatIsOutOfDateIsTradedForSomethingAsRare()
    {
        using var player = new Player().InHarbour();
        var inventory = player.Session.Get<PlayerInventory>();
        var rusty = inventory.Give(Id("RUSTY_GUN_R2_E1"));
        // Returns the type the item has after the request, so a refused trade gives back the old
        // one. The item keeps its id throughout.
        uint Trade(StoredItem thing, string target) => player.Ask<UpdateInventory>(new TransmuteItem { transient_id = thing.Id, transmute_target_type = Id(target) }).items.Single().type;
        // An R2 gun can't become an R5 one.
        Assert.Equal(rusty.Type, Trade(rusty, "MORTAR_R5_E1"));
        Assert.Equal(Id("MORTAR_R2_E1"), Trade(rusty, "MORTAR_R2_E1"));
        Assert.Equal(Id("MORTAR_R2_E1"), Trade(rusty, "DECK_GUN_R2_E1"));       // it is new now

        // A gun that is too much for the ship comes ashore.
        var aboard = inventory.FittedItems[0];
        (aboard.Type, aboard.Xp) = (Id("RUSTY_GUN_R2_E1"), 0);
        inventory.Remove(rusty);
        // With no second gun aboard, the long gun stays in the place of the old one.
        Trade(aboard, "LONG_GUN_R2_E1");
        Assert.Equal((0, 0), (aboard.Context, aboard.Index));
        var second = inventory.Give(Id("SWIVEL_GUN_R1_E1"));
        (second.Context, second.Index, aboard.Type) = (0, 1, Id("RUSTY_GUN_R2_E1"));
        // The same trade again, but now a swivel gun is fitted at index 1. The long gun is still
        // traded, yet ends up in the store room.
        Trade(aboard, "LONG_GUN_R2_E1");
        Assert.Equal((PlayerInventory.StoreRoom, Id("LONG_GUN_R2_E1")), (aboard.Context, aboard.Type));
    }
}
