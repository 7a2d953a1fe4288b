/*
 * Lets an account with a guild lie for days or years and checks what its return costs and what it
 * finds. A Player writes its account to a file and the next Player reads it, so one must be
 * disposed before another opens the same file. Skip moves only the clock of its own Player; each
 * new one starts from the present again.
 */
using Zorth.Proto;
using Group = Zorth.Data.Group;

namespace Zorth.Practice.Tests;

/// <summary>What a player finds who comes back after a long time.</summary>
public sealed class ReturnTests
{
    /// <summary>
    /// The short run afterwards lets the server deal with the new guild before the player leaves.
    /// </summary>
    private static void FoundGuild(Player player, Group.GroupFlags kind = 0, int minInfamy = 0)
    {
        player.Server.World.Guilds.CreateGuild(player.Server.Account.Get<ProfileState>().UserId,
            new Group.Properties { name = "The Long Tide", tag = "TIDE", flags = (int)kind, minimum_infamy = (uint)minInfamy });
        player.Run(2);
    }

    /// <summary>How much there was to do is measured in memory, since time differs from machine to machine.</summary>
    [Theory]
    [InlineData(Group.GroupFlags.GROUP_NONE, 0)]
    [InlineData(Group.GroupFlags.GROUP_NONE, 100_000)]
    [InlineData(Group.GroupFlags.GROUP_BYREQUEST, 0)]
    [InlineData(Group.GroupFlags.GROUP_INVITEONLY, 0)]
    public void AFounderReachesTheHarbourAfterAnyAbsence(Group.GroupFlags kind, int minInfamy)
    {
        var file = Path.Combine(Directory.CreateTempSubdirectory().FullName, "account.json");
        using (var player = new Player(file).InHarbour())
            FoundGuild(player, kind, minInfamy);
        // All three visits use the same account, so the absences add up: after visits on day 1 and
        // day 21, the last one is 709 days long.
        foreach (var days in (int[])[1, 21, 730])
        {
            using var player = new Player(file);
            player.Skip(TimeSpan.FromDays(days));
            // Counts what this thread allocates, whether or not it is collected later. It starts
            // after the skip, so only the arrival is measured, with 100 MB as the limit.
            var before = GC.GetAllocatedBytesForCurrentThread();
            player.InHarbour();
            Assert.InRange(GC.GetAllocatedBytesForCurrentThread() - before, 0, 100_000_000);
        }
    }

    /// <summary>Captains who joined meanwhile have worked for the guild since. Who comes again a minute later reads the same, and nothing counts as done just now.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void ARegattaEndsAsTheWholeGuildSailedIt(bool staysInHarbour)
    {
        var file = Path.Combine(Directory.CreateTempSubdirectory().FullName, "account.json");
        string first;
        var player = new Player(file).InHarbour();
        try
        {
            FoundGuild(player);
            // Either the player is away while the 30 days pass, or the same session lives through
            // them. Both must lead to the same end.
            if (!staysInHarbour)
            {
                player.Dispose();
                player = new Player(file);
            }
            player.Skip(TimeSpan.FromDays(30));
            if (!staysInHarbour)
                player.InHarbour();
            first = Read(player);
            // Only what comes from now on counts: quests done during the absence must not be
            // announced as just completed.
            player.Heard.Clear();
            player.Run(40);
            Assert.DoesNotContain(player.Heard, message => message is QuestComplete);
        }
        finally
        {
            player.Dispose();
        }
        using var again = new Player(file);
        again.Skip(TimeSpan.FromDays(30) + TimeSpan.FromMinutes(1));
        Assert.Equal(first, Read(again.InHarbour()));
        Assert.EndsWith("20 tokens; cups 1 0 0", first);

        // Puts the last board with an unclaimed reward and the latest guild cups into one line, so
        // order, scores and prize are compared at once. It throws if no such board was heard.
        static string Read(Player player)
        {
            var (over, guild) = (player.Heard.OfType<GuildRivalryLeaderboard>().Last(board => board.unclaimed_reward != null), player.Heard.OfType<GroupMembership>().Last().info);
            return $"{string.Join(", ", over.entries.Select(entry => $"{entry.guild_name} {entry.quests_completed}"))}; {over.unclaimed_reward.amount} tokens; "
                + $"cups {guild.rivalry_trophies_gold} {guild.rivalry_trophies_silver} {guild.rivalry_trophies_bronze}";
        }
    }
}
