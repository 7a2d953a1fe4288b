namespace Zorth.Practice;

/// <summary>How the player fares in the seasons; part of the account.</summary>
[Formerly("Standing")]
public sealed class SeasonState
{
    /// <summary>The season that the player began last; 0 before the first.</summary>
    public uint Season;

    /// <summary>The tier in which the player began it, and keeps until it ends.</summary>
    public uint Tier;

    /// <summary>Ranked battles fought in it.</summary>
    public uint Battles;

    /// <summary>The infamy with which it ended; null while it runs.</summary>
    public uint? FinalInfamy;

    /// <summary>The infamy with which the season before it ended; null for the first one.</summary>
    public uint? LastInfamy;

    /// <summary>The player has the reward and knows.</summary>
    public bool IsSettled;
}
