/*
 * Checks where things may lie in the inventory, what happens when the store room is full, and
 * which ship can be made the active one. A place is a context and an index, where the context is a
 * ship's number or one of the constants of PlayerInventory. The tests put things in directly
 * through the session, move them by request, and look at both the answer and the state. Steps
 * within a test build on each other, so their order can't be changed freely.
 */
using Zorth.Proto;
using Zorth.Rules.Tables;

namespace Zorth.Practice.Tests;

public sealed class InventoryTests
{
    private static uint Id(string name) => BaseItemRow.GetRow<BaseItemRow>(name)!.ID;

    [Fact]
    public void ThingsMoveOnlyWhereTheyFit()
    {
        using var player = new Player().InHarbour();
        var inventory = player.Session.Get<PlayerInventory>();
        Assert.Equal(3, inventory.State.Items.Count);
        var (gun, swivel) = (inventory.FittedItems[0], inventory.Give(Id("SWIVEL_GUN_R1_E1")));
        player.Ask<UpdateInventory>(new MoveItem { transient_id = swivel.Id, context = 0, index = 1 });
        var second = inventory.Give(Id("DECK_GUN_R1_E1"));
        // The second gun has to lie in cell 0, as a case below relies on that cell being taken.
        Assert.Equal((PlayerInventory.StoreRoom, 0), (second.Context, second.Index));

        (uint Thing, int Context, int Index, bool Moves)[] cases =
        [
            (gun.Id, PlayerInventory.StoreRoom, 60, false),             // beyond the grid
            (gun.Id, PlayerInventory.StoreRoom, 0, false),              // taken
            (gun.Id, 0, 4, false),                      // a slot for passives
            (gun.Id, 7, 0, false),                      // no such ship
            (gun.Id, PlayerInventory.Skins, 3, false),
            (inventory.ActiveShip.Id, PlayerInventory.StoreRoom, 5, false), // the ship itself
            (swivel.Id, PlayerInventory.StoreRoom, 5, true),
            (second.Id, 0, 1, false),                   // 3 + 3 of 5 points
            (gun.Id, PlayerInventory.StoreRoom, 6, true),
            (second.Id, 0, 1, true),
        ];
        // The cases share one inventory. The swivel leaves slot 1 first, yet the second gun is
        // still refused for its points; only when the first gun has gone to cell 6 does the same
        // move succeed.
        foreach (var (thing, context, index, moves) in cases)
        {
            var before = (inventory.State.Find(thing)!.Context, inventory.State.Find(thing)!.Index);
            // A refused move is answered too, with exactly one thing at its old place.
            var told = player.Ask<UpdateInventory>(new MoveItem { transient_id = thing, context = context, index = index }).items.Single();
            Assert.Equal(moves ? (context, index) : before, (told.context, told.index));
        }

        player.Ask<UpdateInventory>(new SwapItems { transient_id_a = second.Id, transient_id_b = gun.Id });
        Assert.Equal((0, 1, PlayerInventory.StoreRoom, 6), (gun.Context, gun.Index, second.Context, second.Index));
        // This swap is refused, and the swivel stays in the store room where the cases left it.
        player.Ask<UpdateInventory>(new SwapItems { transient_id_a = swivel.Id, transient_id_b = inventory.FittedItems[1].Id });
        Assert.Equal(PlayerInventory.StoreRoom, swivel.Context);

        // The client has foretold both, and doesn't know yet that one thing is gone.
        Assert.Equal(gun.Id, player.Ask<UpdateInventory>(new SwapItems { transient_id_a = gun.Id, transient_id_b = 999 }).items.Single().transient_id);
        // No thing has the number 999. The resources are sent all the same, and below the thing
        // meant as feed comes back.
        player.Ask<Resources>(new LevelUpItem { transient_id = 999 });
        Assert.Equal(second.Id, player.Ask<AddInventory>(new Evolution { item_id = 999, feed = { second.Id } }).items.Single().transient_id);
    }

    [Fact]
    public void AFullGridOverflowsUntilARowIsBought()
    {
        using var player = new Player().InHarbour();
        var inventory = player.Session.Get<PlayerInventory>();
        // The grid starts with 60 cells, so 67 things are given and 7 find no room.
        var given = inventory.Give(Enumerable.Repeat(Id("PLATES_R1_E1"), (int)inventory.State.Slots + 7));
        Assert.Equal(7, given.Count(thing => thing.Context == PlayerInventory.Overflow));
        Assert.Equal(65u, player.Ask<BuyInventorySlotsResult>(new BuyInventorySlots()).slots);
        // The row brings five cells, which are filled from the overflow at once: 7 - 5 = 2.
        Assert.Equal(2, given.Count(thing => thing.Context == PlayerInventory.Overflow));
        // Three things go and only two are waiting, so the overflow empties.
        inventory.Remove(given[0], given[1], given[2]);
        Assert.DoesNotContain(inventory.State.Items, thing => thing.Context == PlayerInventory.Overflow);
    }

    [Fact]
    public void OnlyAnOwnedShipPutsToSea()
    {
        using var player = new Player().InHarbour();
        var inventory = player.Session.Get<PlayerInventory>();
        inventory.Give(Id("SHIP_SPEEDER"));
        // There is no sixth ship, so the answer names the one still active, index 0. A change that
        // succeeds is answered with ActiveShipChanged instead.
        Assert.Equal(0, player.Ask<ActiveShip>(new ActiveShip { index = 5 }).index);
        Assert.Equal(Id("SHIP_SPEEDER"), player.Ask<ActiveShipChanged>(new ActiveShip { index = 1 }).ship_item_id);
        Assert.Equal("SHIP_SPEEDER", player.Session.Account.Get<ProfileState>().Ship);
    }
}
