using Zorth.Data;

namespace Zorth.Practice;

/// <summary>The player's present treasure dive, and when the next free one can begin; part of the account.</summary>
[Formerly("DiveLog")]
public sealed class TreasureDiveState
{
    public uint Number = 1;

    /// <summary>Whether a chest was opened in this dive.</summary>
    [Formerly("IsUnderWay")]
    public bool IsStarted;
    public int Level = 1;

    /// <summary>Chests that can be chosen on this level: one fewer after its mine.</summary>
    public int Chests = TreasureDive.ChestsPerLevel;
    public bool HasHitMine;
    public int? LastChest;
    public int Rescues;
    [Formerly("Things")]
    public Dictionary<uint, int> Items = [];
    public Dictionary<ResourceType.Type, int> Resources = [];
    public DateTimeOffset NextFree;

    /// <summary>Whether this dive was paid for: then it can begin before the next free one.</summary>
    public bool IsPaid;

    /// <summary>The <see cref="NextFree"/> before which the extra dive of premium was used: there is one for each free dive.</summary>
    [Formerly("PremiumFor")]
    public DateTimeOffset PremiumUsedFor;
}
