namespace Zorth.Rules.Items;

/// <summary>The numbers from 1 on by which paints name the type of ship that they are for.</summary>
public static class ShipNumbers
{
    private static readonly string[] s_ships =
    [
        "SHIP_DEFENDER", "SHIP_ENFORCER", "SHIP_FIXER", "SHIP_GUARDIAN", "SHIP_INTERCEPTOR",
        "SHIP_SHOOTER", "SHIP_SPEEDER", "SHIP_REAPER", "SHIP_STRIKER", "SHIP_TRICKSTER",
    ];

    /// <summary>0 for a name that is no ship's.</summary>
    public static uint Of(string? shipType) => (uint)(Array.IndexOf(s_ships, shipType) + 1);

    public static string? NameOf(uint number) => s_ships.ElementAtOrDefault((int)Math.Min(number, int.MaxValue) - 1);
}
