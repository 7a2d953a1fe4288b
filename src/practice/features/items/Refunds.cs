using Zorth.Data;
using Zorth.Proto;
using Zorth.Rules.Tables;

namespace Zorth.Practice;

/// <summary>Pays gold for the pieces of a ship that the player owns, since they are of no use any more.</summary>
[HubOrder(HubStep.Refunds)]
public sealed class Refunds : Feature
{
    /// <summary>The gold paid for one piece. It is less than a sixth of the market's price, so that nobody buys pieces to sell them.</summary>
    private const int GoldPerPiece = 20;

    protected internal override void EnterHub()
    {
        foreach (var ship in Get<PlayerInventory>().Progress.Ships.Distinct())
            RefundPieces(ship);
    }

    /// <summary>Exchanges all pieces of an owned ship for gold, and tells the client.</summary>
    public void RefundPieces(ShipRow ship)
    {
        var wallet = Get<Wallet>();
        if (StaticData.Resources.FirstOrDefault(row => row.ShipID == ship.IDText)?.ResourceID is not { } type || wallet[type] is not (> 0 and var count))
            return;
        wallet.Add(type, -count);
        wallet.Add(ResourceType.Type.SC_ITEM, count * GoldPerPiece);
        wallet.SendBalances();
        Send(new ShipRefund { ship_type_id = ship.ID, resource = ResourceType.Type.SC_ITEM, amount = (uint)(count * GoldPerPiece), src_amount = (uint)count });
    }
}
