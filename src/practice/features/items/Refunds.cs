using Zorth.Data;
using Zorth.Proto;
using Zorth.Rules.Tables;

namespace Zorth.Practice;

/// <summary>Pieces of a ship that the player has are of no use any more: the yard buys them.</summary>
public sealed class Refunds : Feature
{
    /// <summary>Less than a sixth of what the market takes for one: nobody should buy pieces to sell them.</summary>
    private const int GoldPerPiece = 20;

    protected internal override void EnterHub()
    {
        foreach (var ship in Get<PlayerInventory>().Progress.Ships.Distinct())
            RefundPieces(ship);
    }

    /// <summary>For a ship that is the player's.</summary>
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
