using Zorth.Data;

namespace Zorth.Practice;

/// <summary>The player's present treasure dive, and when the next free one can begin; part of the account.</summary>
[Formerly("DiveLog")]
public sealed class TreasureDiveState
{
    /// <summary>Counts the player's dives.</summary>
    public uint Number = 1;

    /// <summary>Whether a chest was opened in this dive.</summary>
    [Formerly("IsUnderWay")]
    public bool IsStarted;
    public int Level = 1;

    /// <summary>How many chests can be chosen on this level: one fewer after its mine was hit.</summary>
    public int Chests = TreasureDive.ChestsPerLevel;

    /// <summary>Whether the last chest was a mine: the player must buy a rescue, or give up.</summary>
    public bool HasHitMine;

    /// <summary>The index of the chest that was opened last.</summary>
    public int? LastChest;

    /// <summary>How many rescues were bought in this dive; each makes the next dearer.</summary>
    public int Rescues;

    /// <summary>The items found in this dive, and how many of each.</summary>
    [Formerly("Things")]
    public Dictionary<uint, int> Items = [];
    public Dictionary<ResourceType.Type, int> Resources = [];

    /// <summary>When the next free dive can begin.</summary>
    public DateTimeOffset NextFree;

    /// <summary>Whether this dive was paid for: then it can begin before the next free one.</summary>
    public bool IsPaid;

    /// <summary>The value that <see cref="NextFree"/> had when the extra dive of premium was used last: there is one extra dive for each free one.</summary>
    [Formerly("PremiumFor")]
    public DateTimeOffset PremiumUsedFor;
}
