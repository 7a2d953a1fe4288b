/*
 * Feeds achievement messages straight into a connection and checks which rewards the controller
 * reports as unclaimed, before and after claiming. A small table of three rows stands in the
 * static StaticData.Achievements during the test, and Dispose puts the previous one back.
 */
using Zorth.Client.Meta.Achievements;
using Zorth.Client.Net;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Tables;

namespace Zorth.Client.Tests;

public sealed class AchievementTests : IDisposable
{
    private readonly HeadlessLoop m_loop = new();
    /// <summary>
    /// Field initialisers run before the constructor's body, so this holds the table from before it
    /// is replaced.
    /// </summary>
    private readonly DataTable<AchievementRow> m_rows = StaticData.Achievements;

    public AchievementTests()
    {
        StaticData.Achievements = new DataTable<AchievementRow>(null);
        StaticData.Achievements.Data.AddRange(
        [
            new AchievementRow { ID = 1, Tier = 3, Group = Data.Achievement.Group.COMBAT },
            new AchievementRow { ID = 2, Tier = 1, Group = Data.Achievement.Group.CAPTAIN },
            new AchievementRow { ID = 3, Tier = 1, Status = AchievementRow.AchievementStatus.DISABLED },
        ]);
    }

    public void Dispose()
    {
        StaticData.Achievements = m_rows;
        m_loop.Dispose();
    }

    [Fact]
    public void RewardsWaitUntilEachTierIsClaimed()
    {
        RealtimeConnection.IsMultiThreaded = false;
        var connection = SceneObject.Create("Connection").AddComponent<RealtimeConnection>();
        SceneObject.Create("Map").AddComponent<AchievementsController>();
        m_loop.Step();
        var data = new AchievementData();
        // Level 3 with one reward claimed leaves two tiers to claim. The next entry, 3, has an
        // unclaimed level too, but its row is disabled and it must not be listed.
        data.achievements.Add(new Proto.Achievement { id = 1, level = 3, rewards_claimed = 1 });
        data.achievements.Add(new Proto.Achievement { id = 3, level = 1 });
        connection.RTC.Hear(data, default);
        connection.RTC.Hear(new AchievementUnlocked { id = 2, tier = 1 }, default);
        connection.RTC.Hear(new AchievementProgress { achievement_id = 2, progress = 7 }, default);
        m_loop.Step();
        Assert.Equal(7u, AchievementsController.GetAchievementStatus(2).Progress);
        // Sorted, so the test doesn't depend on the order in which the controller returns them.
        Assert.Equal([1u, 2u], AchievementsController.GetUnclaimedAchievementsIDs().Order());
        // Counts achievements, not tiers: number 1 has two tiers open and still counts once.
        Assert.Equal(1, AchievementsController.CountUnclaimedAchievements(Data.Achievement.Group.COMBAT));
        // Each call claims one tier, so the group has something left after the first and nothing
        // after the second.
        AchievementsController.ClaimAchievement(1);
        Assert.True(AchievementsController.HasUnclaimedAchievements(Data.Achievement.Group.COMBAT));
        AchievementsController.ClaimAchievement(1);
        Assert.False(AchievementsController.HasUnclaimedAchievements(Data.Achievement.Group.COMBAT));
        RealtimeConnection.IsMultiThreaded = true;
    }
}
