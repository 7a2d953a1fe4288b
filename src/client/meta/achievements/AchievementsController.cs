/*
 * Holds the status of each achievement in a dictionary taken from the current account, applies the
 * server's messages to it and sends claims back. After a change, OnChanged tells rows, tabs and
 * badges to read the statuses again. A claim is counted here at once, without waiting for an
 * answer. Inventory changes lead through a delayed routine to a request to check the collector
 * achievement, and progress with the rating achievement leads to dialogs for newly unlocked maps.
 */
using System.Collections;
using Zorth.Client.Accounts;
using Zorth.Client.Audio;
using Zorth.Client.Items;
using Zorth.Client.Net;
using Zorth.Client.Social.Friendships;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Tables;
using Group = Zorth.Data.Achievement.Group;

namespace Zorth.Client.Meta.Achievements;

/// <summary>Keeps the player's progress with all achievements as the server sends it, and claims rewards.</summary>
public sealed class AchievementsController : Behaviour
{
    public static readonly ZorthEvent OnChanged = new();

    private sealed class State : Dictionary<uint, AchievementStatus>;

    private static State Achievements => Account.Current.Get<State>();

    private Routine? m_check;

    protected override void OnCreate()
    {
        this.Listen<AchievementData>(OnAchievementData);
        this.Listen<AchievementUnlocked>(OnAchievementUnlocked);
        this.Listen<AchievementProgress>(OnAchievementProgress);
        this.Listen(InventoryController.OnNewInventory, CheckCollectorSoon);
        this.Listen(InventoryController.OnAdd, _ => CheckCollectorSoon());
    }

    private void CheckCollectorSoon()
    {
        // Restarting the routine merges a burst of inventory changes into one check, since the
        // routine first waits a frame.
        m_check?.Stop();
        m_check = StartRoutine(CheckCollector());
    }

    /// <summary>Asks the server to check the achievement for owning many different items, as soon as the player has enough for the next tier.</summary>
    private static IEnumerator CheckCollector()
    {
        yield return null;
        yield return Wait.Until(() => Account.Current.IsMapShown);
        var tiers = StaticData.Achievements.Where(row => row.IDText == "COLLECTOR").ToList();
        if (tiers.Count == 0 || InventoryController.Instance is not { } inventory)
            yield break;
        var reached = GetAchievementStatus(tiers[0].ID).Tier;
        // Copies of an item count once: five things of three types give 3.
        var kinds = inventory.Items.Values.Where(thing => thing.Index >= 0).Select(thing => thing.TypeID).Distinct().Count();
        // Only the tier right after the reached one is considered, so nothing is sent once the
        // last is reached. The tier itself rises only when a message from the server says so.
        if (tiers.Find(row => row.Tier == reached + 1) is { } next && (ulong)kinds >= next.Requirement)
            RealtimeConnection.Send(new CheckAchievement { achievement_id = tiers[0].ID });
    }

    /// <summary>The progress with an achievement; all zero if the server hasn't sent any.</summary>
    public static AchievementStatus GetAchievementStatus(uint id)
    {
        // The new status is stored, so that what callers write to it is kept. As this can add an
        // entry, don't call it while enumerating the dictionary.
        if (!Achievements.TryGetValue(id, out var status))
            Achievements[id] = status = new AchievementStatus();
        return status;
    }

    /// <summary>Claims the reward of the next tier.</summary>
    public static void ClaimAchievement(uint id)
    {
        AudioPlayerWrapper.PostEvent("ui/quests/quest_claim_reward");
        // The count is raised first and its new value sent: with 1 claimed, the message names tier
        // 2.
        var tier = ++GetAchievementStatus(id).Claimed;
        RealtimeConnection.Send(new ClaimAchievementReward { id = id, tier = tier });
        OnChanged.Invoke();
    }

    public static bool HasUnclaimedAchievements(Group? group = null) => Achievements.Any(a => a.Value.IsClaimable(a.Key, group));

    /// <summary>
    /// Counts achievements, not rewards: one with tier 3 reached and 1 claimed adds 1.
    /// </summary>
    public static int CountUnclaimedAchievements(Group? group = null) => Achievements.Count(a => a.Value.IsClaimable(a.Key, group));

    public static List<uint> GetUnclaimedAchievementsIDs() => [.. Achievements.Where(a => a.Value.IsClaimable(a.Key, null)).Select(a => a.Key)];

    private void OnAchievementData(AchievementData message)
    {
        // The message replaces the whole state, so an achievement that it doesn't name falls back
        // to zero. Status objects fetched earlier are no longer updated.
        Achievements.Clear();
        foreach (var achievement in message.achievements)
            Achievements[achievement.id] = new AchievementStatus { Tier = achievement.level, Claimed = achievement.rewards_claimed, Progress = achievement.progress };
        RaiseChanged();
    }

    private static void RaiseChanged()
    {
        // The progress of this achievement is also the captain's best rating, so it is copied
        // before listeners run.
        Captain.BestInfamy = GetAchievementStatus(AchievementRow.BestInfamy).Progress;
        OnChanged.Invoke();
    }

    private void OnAchievementUnlocked(AchievementUnlocked message)
    {
        // Set before the event, so that listeners already find the reward claimable. The progress
        // stays as it was.
        GetAchievementStatus(message.id).Tier = message.tier;
        AchievementPopup.Show(message.id, message.tier);
        SocialController.ReportUnlocked(message.id, message.tier);
        OnChanged.Invoke();
    }

    private void OnAchievementProgress(AchievementProgress message)
    {
        var status = GetAchievementStatus(message.achievement_id);
        // This must come before the new progress is stored, since the old value is the lower
        // bound: going from 950 to 1020 announces a map that needs 1000, but not one that needs
        // 950.
        if (message.achievement_id == AchievementRow.BestInfamy)
            StartRoutine(AnnounceMaps((int)status.Progress, (int)message.progress));
        status.Progress = message.progress;
        // The progress counts for the next tier.
        SocialController.ReportProgress(message.achievement_id, status.Tier + 1, message.progress);
        RaiseChanged();
    }

    /// <summary>Shows the maps that a better rating has unlocked, once the current map is shown.</summary>
    private static IEnumerator AnnounceMaps(int before, int now)
    {
        yield return Wait.Until(() => Account.Current.IsMapShown);
        MapUnlockedDialog.Evaluate(before, now);
    }
}
