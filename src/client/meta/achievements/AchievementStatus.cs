using Zorth.Rules.Tables;

namespace Zorth.Client.Meta.Achievements;

/// <summary>The player's progress with one achievement.</summary>
public sealed class AchievementStatus
{
    /// <summary>The highest tier reached; 0 for none.</summary>
    public uint Tier;

    /// <summary>The highest tier whose reward was claimed; 0 for none.</summary>
    public uint Claimed;

    public ulong Progress;

    /// <summary>Whether there is a reward to claim. Disabled tiers have none.</summary>
    /// <param name="group">If given, the achievement must belong to this group.</param>
    internal bool IsClaimable(uint id, Data.Achievement.Group? group) =>
        Claimed < Tier && StaticData.Achievements.Any(row =>
            row.ID == id && row.Tier == Tier && row.Status == AchievementRow.AchievementStatus.ENABLED && (group == null || row.Group == group));
}
