/*
 * Checks what a player hears and receives when a season ends while they are away, while they are
 * in the harbour, or between two seasons. Captain writes a standing into the account before
 * arrival, because a season that is over is settled when the player arrives. The tests then read
 * player.Heard, where the order of messages matters as well as their number. One test shortens a
 * row of the shared season table and must put it back.
 */
using Zorth.Data;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Tables;

namespace Zorth.Practice.Tests;

/// <summary>Seasons end by the clock, wherever the player is then.</summary>
public sealed class SeasonTests
{
    /// <summary>
    /// A lower number is a higher tier: 2600 infamy stands in tier 1, a newcomer in 13.
    /// </summary>
    private const uint SilverTwo = 6;

    /// <summary>
    /// The given action receives the account's standing and the running season, and may leave both
    /// alone. The experience is needed because newcomers hear nothing of seasons.
    /// </summary>
    private static Player Captain(uint infamy, Action<SeasonState, Season> stand)
    {
        var player = new Player();
        var account = player.Server.Account;
        (account.Get<ProfileState>().Xp, account.Get<ProfileState>().Infamy) = (20_000, infamy);
        account.Get<CaptainLevelState>().PaidLevel = 30;
        stand(account.Get<SeasonState>(), GameDates.SeasonAt(player.Server.Clock.GetUtcNow())!);
        return player.InHarbour();
    }

    [Fact]
    public void ASeasonThatEndedWhileThePlayerWasAwayIsPaidOnceBeforeTheNextBegins()
    {
        // The standing belongs to the season before the running one, so that one ended unseen.
        // Twelve battles were fought in it, which makes the captain eligible; the test below has
        // none and is not.
        using var player = Captain(1149, (standing, now) => (standing.Season, standing.Tier, standing.Battles) = (now.Number - 1, SilverTwo, 12));
        var reward = Assert.Single(player.Heard.OfType<SeasonReward>());
        Assert.Equal((SilverTwo, 3u, 1149u, true), (reward.previous_tier, reward.league_id, reward.final_infamy, reward.is_eligible_for_reward));
        var bundle = Assert.Single(LeagueRewardRow.BundlesFor(reward.season_id, SilverTwo, reward.final_ranking));
        var points = bundle.GetResource(ResourceType.Type.SEASON_POINT)!.Value;
        Assert.Equal(points, player.Session.Get<Wallet>()[ResourceType.Type.SEASON_POINT]);
        // The badge is the highest level whose minimum the points reach.
        Assert.Equal(StaticData.BadgeLevels.Where(row => row.MinSeasonPoints <= points).Max(row => row.BadgeLevel), player.Server.Account.Get<ProfileState>().Badge);
        // Adds up all items heard of since arrival, so anything given beyond the bundle would fail
        // here too.
        Assert.Equal(bundle.Items.Count, player.Heard.OfType<AddInventory>().Sum(message => message.items.Count));

        // The page counts from the new balances, and the next season is news of its own.
        int At<T>(Func<T, bool> test) => player.Heard.FindLastIndex(message => message is T t && test(t));
        // Looks for the last message of each kind: even the latest balances must come before the
        // reward, and the reward before the new season.
        Assert.True(At<Resources>(_ => true) < At<SeasonReward>(_ => true) && At<SeasonReward>(_ => true) < At<ActiveSeason>(season => season.season_id == reward.season_id + 1));
        // Leaving for the harbour once more must not pay the season a second time.
        player.Send(new LeaveMatch());
        player.Run(2);
        Assert.Single(player.Heard.OfType<SeasonReward>());
        Assert.Equal(1149u, player.Ask<PlayerProfile2>(new GetPlayerProfile2 { user_id = player.Server.Account.Get<ProfileState>().UserId }).last_season_infamy);
    }

    [Fact]
    public void ASeasonEndsInTheHarbourAndTheTopLeagueBeginsAnew()
    {
        using var player = Captain(2600, (_, _) => { });
        var active = player.Heard.OfType<ActiveSeason>().Single();
        Assert.Equal(1u, active.league_tier);
        Assert.True(player.Connection.SecondsTo(active.start_time) < -86400);
        // Seasons are numbered from 1, the rows from 0.
        var row = StaticData.Seasons[(int)active.season_id - 1];
        var duration = row.Duration;
        try
        {
            var passed = player.Server.Clock.GetUtcNow() - GameDates.FindSeason((int)active.season_id)!.Start;
            // Lets the season end at the next 64th of an hour, at most 56.25 seconds away and so
            // within the wait of 120. After 100.01 hours, 6400.64 is rounded up to 6401, which
            // gives 100.015625 hours, about 20 seconds ahead. A float holds such fractions
            // exactly, so the end can't slip into the past.
            row.Duration = (float)Math.Ceiling(passed.TotalHours * 64) / 64;
            var reward = player.Get<SeasonReward>(120);
            Assert.Equal((2600u, false), (reward.final_infamy, reward.is_eligible_for_reward));
            // The new season starts the captain at 2300 instead of 2600.
            Assert.Equal(2300u, player.Server.Account.Get<ProfileState>().Infamy);
            Assert.Equal(0, player.Session.Get<Wallet>()[ResourceType.Type.SEASON_POINT]);
        }
        finally
        {
            row.Duration = duration;
        }
    }

    /// <summary>Who missed a season hears of the next when that has begun, not of the one that is over.</summary>
    [Fact]
    public void BetweenTwoSeasonsNoneBegins()
    {
        using var player = new Player();
        var account = player.Server.Account;
        // If the running season is 8, the account stands in 7 and the clock goes to an hour after
        // the end of 8. At that time 8 is over and 9 has not begun, so only 7 is spoken of.
        var missed = GameDates.SeasonAt(player.Server.Clock.GetUtcNow())!;
        (account.Get<ProfileState>().Xp, account.Get<CaptainLevelState>().PaidLevel) = (20_000, 30);
        (account.Get<SeasonState>().Season, account.Get<SeasonState>().Tier) = (missed.Number - 1, SilverTwo);
        ((MadeUpTime)player.Server.Clock).SetAhead(missed.End.AddHours(1) - player.Server.Clock.GetUtcNow());
        player.InHarbour();
        Assert.Equal(missed.Number - 1, player.Heard.OfType<ActiveSeason>().Single().season_id);
        // Eleven hours after the end the next season is open, and the missed one is passed over.
        player.Skip(TimeSpan.FromHours(10));
        player.Run(1);
        Assert.Equal(missed.Number + 1, player.Heard.OfType<ActiveSeason>().Single().season_id);
    }

    [Fact]
    public void NewcomersHearOfSeasonsWhenTheyOpen()
    {
        using var player = new Player().InHarbour();
        Assert.Empty(player.Heard.OfType<ActiveSeason>());
        // More experience is enough; the player need not arrive anew.
        player.Server.Account.Get<ProfileState>().Xp = 20_000;
        Assert.Equal(13u, player.Get<ActiveSeason>().league_tier);
    }

    [Fact]
    public void BoardsAreWholeAndHaveThePlayerInTheRightPlace()
    {
        using var player = Captain(1149, (_, _) => { });
        var active = player.Heard.OfType<ActiveSeason>().Single();
        var me = player.Server.Account.Get<ProfileState>().UserId;
        foreach (var type in new[] { Leaderboard.Type.GLOBAL_INFAMY, Leaderboard.Type.LOCAL_INFAMY, Leaderboard.Type.GLOBAL_GUILD, Leaderboard.Type.SEASONAL_INFAMY, Leaderboard.Type.FRIEND_INFAMY })
        {
            var board = player.Ask<Leaderboard>(new OpenLeaderboard { type = type, league_id = active.league_id, season_id = active.season_id });
            Assert.Equal(type, board.type);
            // Ranks run from 1 without gaps or repeats, and points never rise from one entry to
            // the next.
            Assert.Equal(Enumerable.Range(1, board.entries.Count), board.entries.Select(entry => (int)entry.rank));
            Assert.Equal(board.entries.Select(entry => entry.points).OrderDescending(), board.entries.Select(entry => entry.points));
            // The guild board lists guilds, so the player's id is not on it. On the others it
            // occurs exactly once.
            Assert.Equal(type == Leaderboard.Type.GLOBAL_GUILD ? 0 : 1, board.entries.Count(entry => entry.id == me));
            if (type is Leaderboard.Type.GLOBAL_INFAMY or Leaderboard.Type.SEASONAL_INFAMY)
                Assert.True(board.entries.Count > 100);
        }
        // An unknown league and season get an empty board as their answer. The season number is
        // also too large for an int.
        Assert.Empty(player.Ask<Leaderboard>(new OpenLeaderboard { type = Leaderboard.Type.SEASONAL_INFAMY, league_id = 99, season_id = uint.MaxValue }).entries);
    }
}
