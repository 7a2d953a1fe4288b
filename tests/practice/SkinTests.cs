/*
 * Checks that a skin goes on a ship and comes off again only with a pot that fits, and that pieces
 * of a ship turn into gold when the ship itself arrives. Both tests hold what the client is told
 * against the session's own state: the replies against the active ship's fitting, the refund
 * message against the wallet.
 */
using Zorth.Data;
using Zorth.Proto;
using Zorth.Rules.Tables;

namespace Zorth.Practice.Tests;

/// <summary>Ships are painted with pots that the player has, and sail so.</summary>
public sealed class SkinTests
{
    private static uint Id(string name) => BaseItemRow.GetRow<BaseItemRow>(name)!.ID;

    [Fact]
    public void AShipWearsOneSkinOfItsOwn()
    {
        using var player = new Player().InHarbour();
        var inventory = player.Session.Get<PlayerInventory>();
        player.Run(0.2);
        player.Send(new ForceSkinTutorial());
        player.Run(0.5);
        Assert.Empty(inventory.State.ItemsIn(PlayerInventory.Skins));                                // too young
        player.Session.Account.Get<ProfileState>().Xp = 20000;
        var first = player.Ask<AddInventory>(new ForceSkinTutorial()).items.Single();
        Assert.Equal((Id("SKIN_SHOOTER_S1"), 6u), (first.type, first.xp));
        var other = inventory.Give(Id("SKIN_DEFENDER_S1"));

        // The pot is the id of the thing in the inventory, the skin is its type, and the request
        // carries both.
        bool Paint(uint ship, uint pot, uint skin, bool isRemoved = false) =>
            player.Ask<EquipSkinResult>(new EquipSkin { ship_id = ship, new_skin_item_id = pot, skin_id = skin, is_remove = isRemoved }).is_success;
        Assert.False(Paint(6, other.Id, other.Type));                           // made for another ship
        Assert.False(Paint(6, 999, first.type));
        Assert.Equal(0u, PlayerFitting.OfActiveShip(player.Session).Skin);
        Assert.True(Paint(6, first.transient_id, first.type));
        Assert.Equal(first.type, PlayerFitting.OfActiveShip(player.Session).Skin);
        // Taking off names the same pot and skin and leaves 0, which stands for no skin.
        Assert.True(Paint(6, first.transient_id, first.type, isRemoved: true));
        Assert.Equal(0u, PlayerFitting.OfActiveShip(player.Session).Skin);
    }

    [Fact]
    public void PiecesOfAnOwnedShipBecomeGold()
    {
        using var player = new Player().InHarbour();
        var (inventory, wallet) = (player.Session.Get<PlayerInventory>(), player.Session.Get<Wallet>());
        wallet.Add(ResourceType.Type.SHIP_SC_STRIKER, 12);
        var gold = wallet[ResourceType.Type.SC_ITEM];
        player.Run(0.2);
        player.Heard.Clear();
        inventory.Give(Id("SHIP_STRIKER"));
        var refund = player.Get<ShipRefund>();
        // The rate isn't fixed here: the refund must tell of all 12 pieces, the gold gained must
        // equal the amount told, and no piece may be left.
        Assert.Equal((12u, wallet[ResourceType.Type.SC_ITEM] - gold, 0), (refund.src_amount, (int)refund.amount, wallet[ResourceType.Type.SHIP_SC_STRIKER]));
    }
}
