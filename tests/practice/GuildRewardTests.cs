/*
 * Checks that finished guild work nobody fetched is paid out unasked, either when the player
 * leaves the guild or when two weeks go by. Both tests join a guild, finish its boards, and note
 * what is promised and what the purse holds just before the event. Afterwards they compare the
 * purse with those two. The promise is read from messages the player has heard, the purse from the
 * wallet itself, so the two sides of the comparison have separate sources.
 */
using Zorth.Data;
using Zorth.Engine;
using Zorth.Proto;

namespace Zorth.Practice.Tests;

/// <summary>What is done in a guild and wasn't fetched is paid before it can't be fetched any more.</summary>
public sealed class GuildRewardTests
{
    /// <summary>
    /// The order matters: Promised and Purse build their arrays in it, and CheckPaid takes index 0
    /// for SC_GUILD and index 1 for HC.
    /// </summary>
    private static readonly ResourceType.Type[] s_pay = [ResourceType.Type.SC_GUILD, ResourceType.Type.HC];

    /// <summary>Puts the player into a guild of the world, as if they had come a month ago.</summary>
    private static void Join(Player player)
    {
        var (world, me) = (player.Server.World, player.Session.Account.Get<ProfileState>().UserId);
        (player.Session.Account.Get<ProfileState>().Xp, player.Session.Account.Get<CaptainLevelState>().PaidLevel) = (5000, 30);
        world.Guilds.Join(me, world.Guilds.Find(100)!);
        // The date is set after joining but before both EnterHub calls, so they already run with
        // thirty days of membership.
        player.Session.Account.Get<GuildRegisterState>().MemberSince[me] = world.Now.AddDays(-30);
        player.Session.Get<GuildQuests>().EnterHub();
        player.Session.Get<GuildRivalry>().EnterHub();
        player.Run(0.5);
    }

    /// <summary>Does the last bit of all quests on the boards that hang there.</summary>
    private static void FinishBoards(Player player)
    {
        var quests = player.Session.Get<GuildQuests>();
        var week = GameDates.WeekOf(player.Server.World.Now);
        // Progress is written straight into the player's week. The guild's week must exist by
        // then, so Join has to come first.
        foreach (var task in quests.GuildWeekOf(week)!.OpenedBoards[^1])
            quests.GetOrCreatePlayerWeek(week)!.Progress[task.Quest.ID] = 1_000_000;
        // Entering the hub again lets the player hear the new progress, which Promised reads from
        // the last GuildQuestState.
        quests.EnterHub();
        player.Run(0.5);
    }

    /// <summary>What the boards and the last rivalry promise the player now.</summary>
    private static int[] Promised(Player player)
    {
        // Last throws if no GuildQuestState was heard since Heard was last cleared.
        var boards = player.Heard.OfType<GuildQuestState>().Last().boards;
        // A quest counts only while COMPLETE, but a board's own reward counts once each of its
        // quests is COMPLETE or CLAIMED. With two complete and one claimed, that makes two quest
        // rewards and the board's; with one unfinished, the board's falls away. The last rivalry
        // prize that isn't null is added.
        var done = boards.SelectMany(board => board.quests).Where(quest => quest.state == Quest.State.COMPLETE).SelectMany(quest => quest.reward)
            .Concat(boards.Where(board => board.quests.TrueForAll(quest => quest.state is Quest.State.COMPLETE or Quest.State.CLAIMED)).SelectMany(board => board.reward))
            .Select(reward => reward.resource).Append(player.Heard.OfType<GuildRivalryLeaderboard>().Select(board => board.unclaimed_reward).LastOrDefault(prize => prize != null)).ToList();
        // Without a rivalry prize the list ends in null, which matches neither type and adds 0.
        return [.. s_pay.Select(type => done.Sum(resource => resource?.type == type ? (int)resource.amount : 0))];
    }

    private static int[] Purse(Player player) => [.. s_pay.Select(type => player.Session.Get<Wallet>()[type])];

    private static void CheckPaid(int[] promised, int[] before, int[] after)
    {
        // A promise of nothing would let the test pass without any payment.
        Assert.All(promised, amount => Assert.True(amount > 0));
        // Those who did most get a little more.
        Assert.InRange(after[0] - before[0], promised[0], promised[0] * 2);
        // HC has to match exactly, so a second payment shows here. For a promise of [100, 10],
        // gains of 150 and 10 pass, 150 and 20 don't.
        Assert.Equal(promised[1], after[1] - before[1]);
    }

    [Fact]
    public void WhoLeavesIsPaidForAllThatIsDoneAndNothingTwice()
    {
        using var player = new Player().InHarbour();
        Join(player);
        FinishBoards(player);
        var (work, world) = (player.Session.Account.Get<GuildQuestsState>(), player.Server.World);
        // A mate's wind that nobody has taken yet.
        while (!work.Gifts.ContainsValue(false))
            player.NextDay();
        // Taken only after the days above have passed, since they may change all three numbers.
        var (promised, before, boosts) = (Promised(player), Purse(player), work.Boosts.Values.Sum(battles => battles));
        player.Ask<LeftGroup>(new LeaveGroup { group_type = Group.Type.Guild });
        CheckPaid(promised, before, Purse(player));
        // The mate's wind is paid in battles with a boost, not in money, so CheckPaid can't see
        // it.
        Assert.True(work.Boosts.Values.Sum(battles => battles) > boosts);

        // Another guild, and back again: all that was done there has been paid.
        foreach (var guild in new[] { world.Guilds.All.First(guild => guild is { Id: > 100, Properties.flags: 0 } && guild.MemberCount < guild.Capacity), world.Guilds.Find(100)! })
        {
            // Otherwise Promised would still find the rivalry prize of the guild just left.
            player.Heard.Clear();
            world.Guilds.Join(player.Session.Account.Get<ProfileState>().UserId, guild);
            player.Session.Get<GuildQuests>().EnterHub();
            player.Session.Get<GuildRivalry>().EnterHub();
            player.Run(0.5);
            Assert.Equal([0, 0], Promised(player));
            before = Purse(player);
            player.Ask<LeftGroup>(new LeaveGroup { group_type = Group.Type.Guild });
            Assert.Equal(before, Purse(player));
        }
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void WhatWasDoneBeforeTwoMondaysIsPaid(bool staysInHarbour)
    {
        // The account lies in a file of its own, so that a second Player can read what the first
        // one left.
        var file = Path.Combine(Directory.CreateTempSubdirectory().FullName, "account.json");
        var player = new Player(file).InHarbour();
        try
        {
            Join(player);
            FinishBoards(player);
            // The boards of the week before are another matter.
            var (promised, before) = (Promised(player), Purse(player));
            if (staysInHarbour)
            {
                player.Skip(TimeSpan.FromDays(14));
            }
            else
            {
                // The first player has to be gone before another opens the same file. The clock is
                // then put ahead before entering the harbour, so the weeks have passed on arrival.
                player.Dispose();
                player = new Player(file);
                ((MadeUpTime)player.Server.Clock).SetAhead(TimeSpan.FromDays(14));
                player.InHarbour();
            }
            // The numbers from before are plain arrays and outlive the first player, so they can
            // be compared with the purse of the reloaded account.
            CheckPaid(promised, before, Purse(player));
            // Fourteen days on, the current week less two is the one whose boards were finished.
            Assert.DoesNotContain(GameDates.WeekOf(player.Server.World.Now) - 2, player.Session.Account.Get<GuildQuestsState>().Weeks.Keys);
        }
        finally
        {
            player.Dispose();
        }
    }
}
