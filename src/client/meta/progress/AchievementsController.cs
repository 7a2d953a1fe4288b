/*
 * Keeps each achievement's tier, claimed tiers and progress in a static dictionary, fed by
 * messages from the realtime connection. A full list replaces everything known, while the unlock
 * and progress messages each change one value of one achievement. ClaimAchievement changes the
 * local copy itself and tells the server. All these changes end by raising OnChanged, after which
 * listeners can ask for statuses or unclaimed rewards again.
 */
using Zorth.Engine;
using Zorth.Net;
using Zorth.Proto;
using Zorth.Tables;
using Control = Zorth.Proto.Channel.Semantic;

namespace Zorth.Meta;

/// <summary>The client's copy of the achievements. What is known outlives the scene; the object only listens.</summary>
public sealed class AchievementsController : SingletonBehaviour<AchievementsController>
{
    /// <summary>Counts the best rating ever reached, which opens maps.</summary>
    public const uint BestInfamy = 42;

    public static readonly ZorthEvent OnChanged = new();

    /// <summary>
    /// Keyed by achievement id. Being static, it keeps its contents when the object is destroyed.
    /// </summary>
    private static readonly Dictionary<uint, AchievementStatus> sm_achievements = [];

    protected override void OnStart()
    {
        RealtimeConnection.AddListener<AchievementData>(OnAchievementData);
        RealtimeConnection.AddListener<AchievementUnlocked>(OnAchievementUnlocked);
        RealtimeConnection.AddListener<AchievementProgress>(OnAchievementProgress);
    }

    protected override void OnDestroy()
    {
        RealtimeConnection.RemoveListenersForTarget(this);
        base.OnDestroy();
    }

    /// <summary>
    /// Never returns null: an unknown id gets a new status with zeros, which is stored. As it can
    /// add an entry, don't call it while looping over the dictionary.
    /// </summary>
    public static AchievementStatus GetAchievementStatus(uint id)
    {
        if (!sm_achievements.TryGetValue(id, out var status))
            sm_achievements[id] = status = new AchievementStatus();
        return status;
    }

    public void OnAchievementData(AchievementData msg)
    {
        // Achievements missing from the message are forgotten, and status objects handed out
        // earlier are no longer updated.
        sm_achievements.Clear();
        foreach (var known in msg.achievements)
            sm_achievements[known.id] = new AchievementStatus { Tier = known.level, Claimed = known.rewards_claimed, Progress = known.progress };
        OnChanged.Invoke();
    }

    private void OnAchievementUnlocked(AchievementUnlocked msg)
    {
        // Claimed stays as it is, so a newly reached tier can make a reward claimable.
        GetAchievementStatus(msg.id).Tier = msg.tier;
        OnChanged.Invoke();
    }

    private void OnAchievementProgress(AchievementProgress msg)
    {
        GetAchievementStatus(msg.achievement_id).Progress = msg.progress;
        OnChanged.Invoke();
    }

    /// <summary>Takes the next tier's reward; the caller has seen that there is one.</summary>
    public static void ClaimAchievement(uint id)
    {
        var status = GetAchievementStatus(id);
        // Claimed is raised before it is sent: with 1 tier claimed, the message names tier 2 and
        // the local copy already says 2. The counts of unclaimed rewards thus follow at once,
        // without waiting for a reply.
        RealtimeConnection.Send(new ClaimAchievementReward { id = id, tier = ++status.Claimed }, Control.Control);
        OnChanged.Invoke();
    }

    /// <summary>
    /// With Claimed 1 and Tier 3, the row for tier 3 is looked up and must be enabled. A null group
    /// accepts every group.
    /// </summary>
    private static bool IsClaimable(uint id, AchievementStatus status, Data.Achievement.Group? group) =>
        status.Claimed < status.Tier && StaticData.Achievements.FirstOrDefault(row => row.ID == id && row.Tier == status.Tier) is { Status: AchievementRow.AchievementStatus.ENABLED } row
        && (group == null || row.Group == group);

    public static List<uint> GetUnclaimedAchievementsIDs() => [.. sm_achievements.Where(known => IsClaimable(known.Key, known.Value, null)).Select(known => known.Key)];

    /// <summary>
    /// Counts achievements, not tiers: one with two unclaimed tiers adds 1.
    /// </summary>
    public static int CountUnclaimedAchievements(Data.Achievement.Group? group = null) => sm_achievements.Count(known => IsClaimable(known.Key, known.Value, group));

    public static bool HasUnclaimedAchievements(Data.Achievement.Group? group = null) => sm_achievements.Any(known => IsClaimable(known.Key, known.Value, group));
}
