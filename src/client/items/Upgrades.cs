using Zorth.Client.Accounts;
using Zorth.Rules.Items;
using Zorth.Rules.Tables;

namespace Zorth.Client.Items;

/// <summary>Tells which of the player's things can be upgraded with what the player has now.</summary>
public static class Upgrades
{
    /// <summary>Whether the player has enough of each resource for these prices.</summary>
    public static bool CanPay(params IEnumerable<Price> prices) => prices.All(p => ZorthResources.Get(p.Type) >= p.Value);

    public static bool CanBeLeveledUp(this InventoryShip ship) => ship.HasNextLevel(Captain.Level) && CanPay(ship.UpgradePrice);

    public static bool CanBeCombined(this InventoryPiece piece) => piece.IsFull && CanPay(piece.PieceData.Prices);

    /// <summary>Whether the player could pay for the next level, or has all that an evolution takes.</summary>
    public static bool CanBeLeveledOrEvolved(this InventoryItem item, bool ignoreLevel1ItemsInInventory)
    {
        if (ignoreLevel1ItemsInInventory && item.Context < 0 && item.VisualLevel == 1)
            return false;
        if (item.LevelUpPrices is { } prices)
            return CanPay(prices);
        if (item.Evolution is not { } evolution || !CanPay(evolution.Prices))
            return false;
        // Each material takes an item of its own.
        var taken = new HashSet<uint> { item.TemporaryID };
        foreach (var material in evolution.Materials)
        {
            if (InventoryController.Instance?.Items.Values.FirstOrDefault(i => i.BaseData.IDText == material && !taken.Contains(i.TemporaryID)) is not { } found)
                return false;
            taken.Add(found.TemporaryID);
        }
        return true;
    }
}
