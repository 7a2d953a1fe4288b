using Zorth.Data;
using Zorth.Proto;
using Zorth.Rules.Tables;

namespace Zorth.Practice;

/// <summary>The dive that the player is on, and when the next one is free; part of the account.</summary>
[Formerly("DiveLog")]
public sealed class TreasureDiveState
{
    public uint Number = 1;

    /// <summary>Whether a chest was opened in this dive; else nothing has happened yet.</summary>
    [Formerly("IsUnderWay")]
    public bool IsStarted;
    public int Level = 1;

    /// <summary>Chests that can be chosen on this level: one fewer after its mine.</summary>
    public int Chests = TreasureDive.Chests;
    public bool HasHitMine;
    public int? LastChest;
    public int Rescues;
    [Formerly("Things")]
    public Dictionary<uint, int> Items = [];
    public Dictionary<ResourceType.Type, int> Resources = [];
    public DateTimeOffset NextFree;

    /// <summary>Paid for, or a gift of premium: it can begin before the next free one.</summary>
    public bool IsPaid;

    /// <summary>The free dive whose wait premium has shortened already.</summary>
    [Formerly("PremiumFor")]
    public DateTimeOffset PremiumUsedFor;
}
