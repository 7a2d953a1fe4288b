/*
 * Sinks ships, claims the reward and reads the answers as a client would, to check that a tier is
 * announced, paid into the wallet a single time, and left as it was by claims the server refuses.
 */
using Zorth.Data;
using Zorth.Proto;
using Zorth.Rules.Tables;

namespace Zorth.Practice.Tests;

/// <summary>Deeds count once, each tier is told and paid once.</summary>
public sealed class AchievementTests
{
    private static uint IdOf(string name) => StaticData.Achievements.First(row => row.IDText == name).ID;

    [Fact]
    public void ATierIsToldAndPaidOnce()
    {
        using var player = new Player().InHarbour();
        var wallet = player.Session.Get<Wallet>();
        var sinker = IdOf("SINKER");
        // The two reports add up, 9 + 2 = 11, and that sum is the progress which the refused
        // claims below must still show.
        player.Session.Report(new PlayerAction(QuestTrigger.Trigger.DESTROY_SHIP, 9));
        player.Session.Report(new PlayerAction(QuestTrigger.Trigger.DESTROY_SHIP, 2));
        var unlocked = player.Get<AchievementUnlocked>();
        Assert.Equal((sinker, 1u), (unlocked.id, unlocked.tier));

        var pearls = wallet[ResourceType.Type.HC];
        player.Ask<Resources>(new ClaimAchievementReward { id = sinker, tier = 1 });
        Assert.Equal(pearls + 5, wallet[ResourceType.Type.HC]);
        // Not twice, not ahead, not of nothing: the truth again.
        foreach (var (id, tier) in new[] { (sinker, 1u), (sinker, 2u), (sinker, 0u), (uint.MaxValue, 1u) })
        {
            // A refused claim is answered with the achievement data instead of Resources, so the
            // answer itself proves that level, claimed rewards and progress did not move.
            var told = player.Ask<AchievementData>(new ClaimAchievementReward { id = id, tier = tier }).achievements.Single(a => a.id == sinker);
            Assert.Equal((1u, 1u, 11ul), (told.level, told.rewards_claimed, told.progress));
        }
        Assert.Equal(pearls + 5, wallet[ResourceType.Type.HC]);
        Assert.Equal(1ul, player.Ask<AchievementProgress>(new CheckAchievement { achievement_id = IdOf("COLLECTOR") }).progress);
    }
}
