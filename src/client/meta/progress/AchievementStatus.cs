namespace Zorth.Meta;

/// <summary>How far the player has come with one achievement.</summary>
public sealed class AchievementStatus
{
    /// <summary>The highest tier reached; 0 before the first.</summary>
    public uint Tier { get; set; }

    /// <summary>Tiers whose reward was taken.</summary>
    public uint Claimed { get; set; }

    public ulong Progress { get; set; }
}
