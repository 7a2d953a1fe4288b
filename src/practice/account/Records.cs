namespace Zorth.Practice;

/// <summary>What the captain can look back on; part of the account.</summary>
public sealed class Records
{
    /// <summary>The best rating ever reached.</summary>
    public uint BestInfamy;

    public uint Won;

    /// <summary>Other ships.</summary>
    public uint Sunk;
}
