namespace Zorth.Practice;

/// <summary>Stores the player's place in the current or last season; part of the account.</summary>
[Formerly("Standing")]
public sealed class SeasonState
{
    /// <summary>The number of the season that the player joined last; 0 before the first.</summary>
    public uint Season;

    /// <summary>The league tier in which the player started the season; it stays until the season ends.</summary>
    public uint Tier;

    /// <summary>How many ranked battles the player fought in the season.</summary>
    public uint Battles;

    /// <summary>The player's infamy at the end of the season; null while it runs.</summary>
    public uint? FinalInfamy;

    /// <summary>The player's infamy at the end of the season before; null for the first one.</summary>
    public uint? LastInfamy;

    /// <summary>Whether the player got the season's reward and was told of it.</summary>
    public bool IsSettled;

    internal SeasonState Copy() => (SeasonState)MemberwiseClone();
}
