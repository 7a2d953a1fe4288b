namespace Zorth.Practice;

/// <summary>What the captain can look back on; part of the account.</summary>
[Formerly("Records")]
public sealed class CareerState
{
    /// <summary>The best rating ever reached.</summary>
    public uint BestInfamy;

    public uint Won;

    /// <summary>Other ships.</summary>
    public uint Sunk;
}
