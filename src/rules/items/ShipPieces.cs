using Zorth.Data;
using Zorth.Rules.Tables;

namespace Zorth.Rules.Items;

/// <summary>The pieces that some ships are bought with. Boxes and the market bring them for one ship after the other.</summary>
public static class ShipPieces
{
    /// <summary>The type of pieces that a ship costs; null for ships that cost something else.</summary>
    public static ResourceType.Type? TypeOf(ShipRow ship) => StaticData.Resources.FirstOrDefault(row => row.ShipID == ship.IDText && row.ResourceID == ship.BuyCurrency)?.ResourceID;

    /// <summary>Finds the ship whose pieces a captain gets now: the first by captain level that is neither owned nor paid for; null if there is none.</summary>
    public static ShipRow? FindNextShip(Func<ShipRow, bool> isOwned, Func<ResourceType.Type, int> getBalance) => StaticData.Ships.Data
        .Where(ship => TypeOf(ship) is { } piece && !isOwned(ship) && getBalance(piece) < ship.BuyPrice)
        .MinBy(ship => ship.CaptainRequirement);
}
