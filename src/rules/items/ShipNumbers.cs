namespace Zorth.Rules.Items;

/// <summary>Numbers for ship types, from 1 on, by which skins name the type that they are for.</summary>
public static class ShipNumbers
{
    private static readonly string[] s_ships =
    [
        "SHIP_DEFENDER", "SHIP_ENFORCER", "SHIP_FIXER", "SHIP_GUARDIAN", "SHIP_INTERCEPTOR",
        "SHIP_SHOOTER", "SHIP_SPEEDER", "SHIP_REAPER", "SHIP_STRIKER", "SHIP_TRICKSTER",
    ];

    /// <summary>The number of a ship type by its text id; 0 if there is no such type.</summary>
    public static uint Of(string? shipType) => (uint)(Array.IndexOf(s_ships, shipType) + 1);

    /// <summary>The text id of the ship type with a number; null if there is none.</summary>
    public static string? NameOf(uint number) => s_ships.ElementAtOrDefault((int)Math.Min(number, int.MaxValue) - 1);
}
