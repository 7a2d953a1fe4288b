using Zorth.Rules.Tables;

namespace Zorth.Rules.Items;

/// <summary>Numbers for ship types, by which skins name the type that they are for: each is the ID of its row in the file.</summary>
public static class ShipNumbers
{
    /// <summary>The number of a ship type by its text id; 0 if there is no such type.</summary>
    public static uint Of(string? shipType) => BaseItemRow.GetRow<ShipRow>(shipType) is { } ship ? ship.ID - ShipRow.Offset : 0;

    /// <summary>The text id of the ship type with a number; null if there is none.</summary>
    public static string? NameOf(uint number) => BaseItemRow.GetRow<ShipRow>(number + ShipRow.Offset)?.IDText;
}
