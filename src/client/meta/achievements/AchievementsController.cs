using Zorth.Engine;
using Zorth.Net;
using Zorth.Proto;
using Control = Zorth.Proto.Channel.Semantic;
using Group = Zorth.Data.Achievement.Group;

namespace Zorth.Meta;

/// <summary>The client's copy of the achievements. The server counts; it is heard while a map's instance stands, what is known outlives it.</summary>
public sealed class AchievementsController : Behaviour
{
    public static readonly ZorthEvent OnChanged = new();

    private static readonly Dictionary<uint, AchievementStatus> sm_achievements = [];

    protected override void OnStart()
    {
        RealtimeConnection.AddListener<AchievementData>(OnAchievementData);
        RealtimeConnection.AddListener<AchievementUnlocked>(OnAchievementUnlocked);
        RealtimeConnection.AddListener<AchievementProgress>(OnAchievementProgress);
    }

    protected override void OnDestroy() => RealtimeConnection.RemoveListenersForTarget(this);

    /// <summary>One that the server never told of begins at nothing.</summary>
    public static AchievementStatus GetAchievementStatus(uint id)
    {
        if (!sm_achievements.TryGetValue(id, out var status))
            sm_achievements[id] = status = new AchievementStatus();
        return status;
    }

    /// <summary>Fetches the reward of the next tier.</summary>
    public static void ClaimAchievement(uint id)
    {
        var tier = ++GetAchievementStatus(id).Claimed;
        RealtimeConnection.Send(new ClaimAchievementReward { id = id, tier = tier }, Control.Control);
        OnChanged.Invoke();
    }

    public static bool HasUnclaimedAchievements(Group? group = null) => sm_achievements.Any(a => a.Value.IsClaimable(a.Key, group));

    public static int CountUnclaimedAchievements(Group? group = null) => sm_achievements.Count(a => a.Value.IsClaimable(a.Key, group));

    public static List<uint> GetUnclaimedAchievementsIDs() => [.. sm_achievements.Where(a => a.Value.IsClaimable(a.Key, null)).Select(a => a.Key)];

    private void OnAchievementData(AchievementData message)
    {
        sm_achievements.Clear();
        foreach (var told in message.achievements)
            sm_achievements[told.id] = new AchievementStatus { Tier = told.level, Claimed = told.rewards_claimed, Progress = told.progress };
        OnChanged.Invoke();
    }

    private void OnAchievementUnlocked(AchievementUnlocked message)
    {
        GetAchievementStatus(message.id).Tier = message.tier;
        OnChanged.Invoke();
    }

    private void OnAchievementProgress(AchievementProgress message)
    {
        GetAchievementStatus(message.achievement_id).Progress = message.progress;
        OnChanged.Invoke();
    }
}
