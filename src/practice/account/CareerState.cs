namespace Zorth.Practice;

/// <summary>Stores the player's lifetime records; part of the account.</summary>
[Formerly("Records")]
public sealed class CareerState
{
    /// <summary>The highest infamy ever reached.</summary>
    public uint BestInfamy;

    [Formerly("Won")]
    public uint BattlesWon;

    /// <summary>Enemy ships that the player sank.</summary>
    [Formerly("Sunk")]
    public uint ShipsSunk;
}
