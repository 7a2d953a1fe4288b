using Zorth.Rules.Tables;

namespace Zorth.Client.Meta.Achievements;

/// <summary>How far the player has come with one achievement.</summary>
public sealed class AchievementStatus
{
    /// <summary>The highest tier reached; 0 for none.</summary>
    public uint Tier;

    /// <summary>Rewards fetched; the next one is that of the tier after it.</summary>
    public uint Claimed;

    public ulong Progress;

    /// <summary>A reward waits. Tiers that are switched off give none.</summary>
    internal bool IsClaimable(uint id, Data.Achievement.Group? group) =>
        Claimed < Tier && StaticData.Achievements.Any(row =>
            row.ID == id && row.Tier == Tier && row.Status == AchievementRow.AchievementStatus.ENABLED && (group == null || row.Group == group));
}
