/*
 * Checks that the made-up world follows from its account, seed and clock alone, and that it stays
 * well filled at any tried date. The tests make a world, often make a second one from the same
 * account as a restart would, and compare the two. What must survive therefore has to be in the
 * account and not in the world object. The last test needs no world and checks the calendar of
 * weeks and seasons.
 */
using Zorth.Data;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Tables;

namespace Zorth.Practice.Tests;

/// <summary>The world's captains and guilds, at any time.</summary>
public sealed class WorldTests
{
    private static readonly DataFiles s_files = new(Content.Root);

    /// <summary>
    /// xUnit makes a new object of this class for each test, so a test that advances the clock
    /// doesn't move it for the others.
    /// </summary>
    private readonly MadeUpTime m_time = new(new DateTimeOffset(2026, 3, 6, 18, 30, 0, TimeSpan.Zero));

    /// <summary>
    /// Runs before each test, so the tables are there before the first world is made.
    /// </summary>
    public WorldTests() => StaticData.Load(s_files.GetText);

    /// <summary>All that others see of the world at this moment.</summary>
    private static byte[] Picture(World world)
    {
        var all = new GuildSearchResults { status = GuildSearchResults.SearchStatus.STATUS_OK };
        all.guilds.AddRange(world.Guilds.All.Select(guild => guild.ToSearchResult()));
        // The bytes are joined in the order in which the world lists its captains and guilds, so
        // two pictures also differ if only the order does. The activity is added to each profile
        // as one byte.
        return [.. world.Captains.SelectMany(captain => Serializer.ToBytes(captain.ToProfile()).Append((byte)captain.Activity)), .. Serializer.ToBytes(all)];
    }

    [Fact]
    public void TheSameSeedAndTimeTellTheSameWorldAlsoAfterARestart()
    {
        var account = new Account(null);
        var world = new World(account, 5, m_time, s_files.GetText);
        Assert.Equal(Picture(world), Picture(new World(new Account(null), 5, m_time, s_files.GetText)));
        // Another seed must give another picture, or the equality above would prove nothing.
        Assert.NotEqual(Picture(world), Picture(new World(new Account(null), 6, m_time, s_files.GetText)));

        m_time.Advance(TimeSpan.FromDays(40));
        var later = Picture(world);
        // The account remembers the seed, whatever the next start would draw.
        Assert.Equal(later, Picture(new World(account, 99, m_time, s_files.GetText)));
        // The same seed in an account that begins 40 days later gives another world, so the moment
        // of the first start matters as well as the seed.
        Assert.NotEqual(later, Picture(new World(new Account(null), 5, m_time, s_files.GetText)));
    }

    [Fact]
    public void EveryLeagueAndEveryHourHasEnoughPeopleWhateverTheClockSays()
    {
        var world = new World(new Account(null), 7, m_time, s_files.GetText);
        // Tags must be unique among all captains: a single pair that shares one makes the distinct
        // count smaller.
        Assert.Equal(world.Captains.Count, world.Captains.Select(captain => captain.Tag).Distinct().Count());
        Assert.All(world.Captains, captain => Assert.True(captain.Name.All(NameCharactersRow.IsAllowed) && captain.Name.Length is >= 3 and <= 16, captain.Name));
        // A guild has at least four members and at least one free place, and exactly one of its
        // captains leads it.
        Assert.All(world.Guilds.All, guild =>
            Assert.True(guild.MemberCount is > 3 and < (int)GuildRegister.MaxMembers && guild.Members.Count(m => guild.RoleOf(m.Id) == (int)Group.MemberFlags.MEMBER_LEADER) == 1, guild.Name));
        // The account was first used at day 0, so the negative days stand for a clock that was set
        // back, by up to about eleven years.
        foreach (var days in (int[])[0, 1, 30, 90, 700, -45, -4000])
        {
            var time = new MadeUpTime(m_time.GetUtcNow().AddDays(days));
            // The clock moves on together with the hour, so each date is seen at 18:30, 0:30, 6:30
            // and 12:30.
            for (var hour = 0; hour < 24; hour += 6, time.Advance(TimeSpan.FromHours(6)))
            {
                // The account already holds seed 7, so the 0 given here has no effect.
                var now = new World(world.Account, 0, time, s_files.GetText);
                Assert.All(Enumerable.Range(1, 5), league => Assert.InRange(now.Ranking((uint)league).Count, 101, 160));
                Assert.InRange(now.OnlineCaptains.Count, 10, 250);
                Assert.All(now.Captains, captain => Assert.True(captain.LastSeen <= time.GetUtcNow() && captain.LastSeen > time.GetUtcNow().AddDays(-30)));
            }
        }
    }

    [Fact]
    public void WhatThePlayerChangesAmongTheGuildsIsKept()
    {
        const uint player = 1001;
        var account = new Account(null);
        var register = new World(account, 5, m_time, s_files.GetText).Guilds;
        Assert.Null(register.PlayersGuild);
        var other = register.All.First();
        register.Join(player, other);
        // Members lists only the captains, while MemberCount also counts the player, hence the 1.
        Assert.Equal(other.Members.Count + 1, register.PlayersGuild!.MemberCount);
        register.Leave(player);

        var own = register.CreateGuild(player, new Group.Properties { name = "The Long Tide", tag = "TIDE" });
        var friend = other.Members[0];
        register.MoveCaptain(friend.Id, own.Id);
        // A new register from the same account stands for a restart. The guild, its leader and the
        // captain who moved must all come back from the account.
        register = new World(account, 5, m_time, s_files.GetText).Guilds;
        Assert.Equal(("TIDE", friend.Id, (int)Group.MemberFlags.MEMBER_LEADER), (register.PlayersGuild!.Tag, register.PlayersGuild.Members.Single().Id, register.PlayersGuild.RoleOf(player)));
        Assert.Equal(own.Address, register.FindGuildOf(friend.Id)!.Address);
        // It goes on without the player, and ends with the last member.
        register.Leave(player);
        Assert.Null(register.PlayersGuild);
        Assert.Equal(own.Id, register.FindGuildOf(friend.Id)!.Id);
        register.Join(player, own);
        // Guild 0 means none. The player joins first, so that the guild still has a member when
        // the captain goes, and only the player's leaving ends it.
        register.MoveCaptain(friend.Id, 0);
        register.Leave(player);
        Assert.Null(register.Find(own.Id));
    }

    /// <summary>
    /// The weeks are counted from that of Friday, 6 March 2026. One second divides Sunday from
    /// Monday and so week 0 from week 1. The season turns from 5 to 6 between 9:59 and 10:01 on a
    /// Monday, while the week stays the same, so the two don't change together. Null is a time
    /// without a season.
    /// </summary>
    [Theory]
    [InlineData("2026-03-08T23:59:59Z", 0, 5)]
    [InlineData("2026-03-09T00:00:00Z", 1, 5)]
    [InlineData("2026-03-16T09:59:00Z", 2, 5)]
    [InlineData("2026-03-16T10:01:00Z", 2, 6)]
    [InlineData("2025-12-01T00:00:00Z", -13, null)]
    [InlineData("2040-06-11T12:00:00Z", 745, 377)]
    public void WeeksBeginOnMondayAndSeasonsAsTheTableSays(string text, int weeks, int? season)
    {
        var time = DateTimeOffset.Parse(text, System.Globalization.CultureInfo.InvariantCulture);
        // Only the distance between two weeks is compared, so the test doesn't depend on where the
        // count of weeks begins.
        Assert.Equal(GameDates.WeekOf(m_time.GetUtcNow()) + weeks, GameDates.WeekOf(time));
        Assert.Equal(DayOfWeek.Monday, GameDates.StartOfWeek(GameDates.WeekOf(time)).DayOfWeek);
        Assert.Equal((uint?)season, GameDates.SeasonAt(time)?.Number);
    }
}
