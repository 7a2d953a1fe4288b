using System.Text.Json.Nodes;
using Zorth.Data;
using Zorth.Engine;

namespace Zorth.Practice.Tests;

public sealed class AccountTests : IDisposable
{
    private readonly string m_folder = Directory.CreateTempSubdirectory("gullwake-account").FullName;

    private string Path => System.IO.Path.Combine(m_folder, "practice.json");

    public void Dispose() => Directory.Delete(m_folder, true);

    /// <summary>Breaks one value of a good file after the other; the player must come to the harbour with all else.</summary>
    [Fact]
    public void AValueThatCannotBeReadCostsNothingElse()
    {
        using (var player = new Player(Path).InHarbour())
        {
            player.Session.Get<Wallet>().Add(ResourceType.Type.HC, 77);
            player.Session.Get<PlayerInventory>().Give(player.Session.Get<PlayerInventory>().ActiveShip.Type);
        }
        var good = File.ReadAllText(Path);
        var count = JsonNode.Parse(good)!["Cargo"]!["Things"]!.AsArray().Count;
        foreach (var (value, broken) in new (string, string?)[]
        {
            ("Cargo.Things[0].Xp", "\"many\""),
            ("Cargo.Things[0].Type", "-5"),
            ("Cargo.Things[1].Id", "{}"),
            ($"Cargo.Things[{count - 1}]", null),
            ($"Cargo.Things[{count - 1}].Context", "\"aboard\""),
            ("Cargo.LastId", "[]"),
            ("Cargo.ActiveShip", "99"),
            ("Purse.Amounts.SC_CREW", "\"x\""),
            ("Profile.Name", null),
            ("Profile.PremiumUntil", "\"tomorrow\""),
            ("Profile", "7"),
        })
        {
            var file = JsonNode.Parse(good)!;
            var at = value.LastIndexOfAny(['.', '[']);
            var parent = value[..Math.Max(at, 0)].Split(['.', '['], StringSplitOptions.RemoveEmptyEntries).Aggregate(file, (node, name) =>
                name.EndsWith(']') ? node[int.Parse(name[..^1])]! : node[name]!);
            if (value.EndsWith(']'))
                parent[int.Parse(value[(at + 1)..^1])] = broken == null ? null : JsonNode.Parse(broken);
            else
                parent[value[(at + 1)..]] = broken == null ? null : JsonNode.Parse(broken);
            File.WriteAllText(Path, file.ToJsonString());

            using var player = new Player(Path).InHarbour();
            var inventory = player.Session.Get<PlayerInventory>();
            Assert.InRange(inventory.Cargo.Things.Count, count - 1, count);
            Assert.Equal(inventory.Cargo.Things.Count, inventory.Cargo.Things.Select(t => t.Id).Distinct().Count());
            Assert.Equal(inventory.Cargo.Things.Count, inventory.Cargo.Things.Select(t => (t.Context, t.Index)).Distinct().Count());
            Assert.NotNull(inventory.ActiveShip);
            Assert.Equal(107, player.Session.Get<Wallet>()[ResourceType.Type.HC]);
            Assert.NotEmpty(player.Server.Account.Get<Profile>().Name);
        }
        Assert.NotEmpty(Directory.GetFiles(m_folder, "*.damaged*"));
    }

    /// <summary>A broken letter in any name or text costs at most what was changed since the save before.</summary>
    [Theory]
    [InlineData("Cargo", true)]
    [InlineData("Things", true)]
    [InlineData("Profile", true)]
    [InlineData("Captain", true)]
    [InlineData("Captain", false)]
    public void ALetterThatIsNoTextIsDamage(string word, bool hasLast)
    {
        int things;
        using (var player = new Player(Path).InHarbour())
        {
            player.Session.Get<PlayerInventory>().Give(player.Session.Get<PlayerInventory>().ActiveShip.Type);
            player.Run(3);
            player.Session.Get<Wallet>().Add(ResourceType.Type.HC, 77);
            things = player.Session.Get<PlayerInventory>().Cargo.Things.Count;
        }
        var bytes = File.ReadAllBytes(Path);
        bytes[bytes.AsSpan().IndexOf(System.Text.Encoding.UTF8.GetBytes($"\"{word}\"")) + 2] ^= 0x80;
        File.WriteAllBytes(Path, bytes);
        if (!hasLast)
            File.Delete(Path + ".last");
        using var again = new Player(Path).InHarbour();
        Assert.Equal(things, again.Session.Get<PlayerInventory>().Cargo.Things.Count);
        Assert.Equal(hasLast ? "Captain" : "C\ufffdptain", again.Server.Account.Get<Profile>().Name);
        Assert.Equal(bytes, File.ReadAllBytes(Path + ".damaged"));
    }

    [Formerly("Chest")]
    private sealed class Box
    {
        [Formerly("Coins")]
        public int Gold = 1;
        public int Silver = 2;
    }

    [Fact]
    public void AnOlderFileIsCarriedOver()
    {
        File.WriteAllText(Path, """{ "Chest": { "Coins": "30", "Copper": 5 }, "Unknown": 6 }""");
        for (var i = 0; i < 2; i++)
        {
            var account = new Account(Path);
            Assert.Equal((30, 2), (account.Get<Box>().Gold, account.Get<Box>().Silver));
            account.Save();
        }
        Assert.Single(Directory.GetFiles(m_folder, "*.last"));
        Assert.Empty(Directory.GetFiles(m_folder, "*.damaged"));
        Assert.DoesNotContain("Coins", File.ReadAllText(Path));
    }

    [Fact]
    public void PartsAreFoundUnderTheNamesThatTheyHad()
    {
        File.WriteAllText(Path, """{ "DeedBook": { "Defeats": 3 }, "WheelBook": { "Week": 4 }, "StoreBook": { "PearlDay": 5 }, "GuildOfficeBook": { "Guild": 6 } }""");
        var account = new Account(Path);
        Assert.Equal((3, 4, 5, 6u),
            (account.Get<AchievementBook>().Defeats, account.Get<RaffleBook>().Week, account.Get<PurchaseBook>().PearlDay, account.Get<GuildMembersBook>().Guild));
    }

    [Fact]
    public void ADamagedFileWaitsForRoomOnTheDisk()
    {
        File.WriteAllText(Path, "{ broken");
        var full = Directory.CreateDirectory(Path + ".damaged.new");
        var account = new Account(Path);
        account.Get<Box>().Gold = 7;
        account.Save();
        Assert.Equal("{ broken", File.ReadAllText(Path));
        full.Delete();
        account.Save();
        Assert.Equal(("{ broken", 7), (File.ReadAllText(Path + ".damaged"), new Account(Path).Get<Box>().Gold));
        FileKeeper.TakeNews();
    }

    [Fact]
    public void ADiskThatRefusesCostsNothingOnceThereIsRoom()
    {
        var account = new Account(Path);
        void Earn(int gold)
        {
            account.Get<Box>().Gold = gold;
            account.Save();
        }
        Earn(7);
        // A folder under the file's name refuses it, as a full disk does.
        var full = Directory.CreateDirectory(Path + ".new");
        Earn(8);
        Earn(9);
        Assert.Equal((true, false), (FileKeeper.TakeNews(), FileKeeper.TakeNews()));
        Assert.Equal(7, new Account(Path).Get<Box>().Gold);
        full.Delete();
        account.Save();
        Assert.Equal(9, new Account(Path).Get<Box>().Gold);
    }

    /// <summary>Somebody plays with the clock three weeks ahead, and then puts it right: nothing takes three weeks longer.</summary>
    [Fact]
    public void AClockThatIsSetBackDelaysNothing()
    {
        const uint gunner = 20;
        DateTimeOffset ahead;
        using (var player = new Player(Path))
        {
            ((MadeUpTime)player.Server.Clock).SetAhead(TimeSpan.FromDays(21));
            player.Server.Account.Get<Profile>().Xp = 9000;
            player.Server.Account.Get<Profile>().Name = "2026-06-20";
            player.InHarbour();
            var roster = player.Server.Account.Get<Roster>();
            (roster.Training, roster.TrainingEnds, ahead) = (gunner, player.Server.Clock.GetUtcNow().AddHours(1), player.Server.Clock.GetUtcNow());
        }
        using (var player = new Player(Path).InHarbour())
        {
            var (account, now) = (player.Server.Account, player.Server.Clock.GetUtcNow());
            Assert.True(now < ahead.AddDays(-20));
            Assert.Equal(60, (account.Get<Roster>().TrainingEnds - now).TotalMinutes, 6.0);
            Assert.Equal("2026-06-20", account.Get<Profile>().Name);
            Assert.Equal(default, account.Get<DiveLog>().NextFree);
            Assert.InRange(account.Get<MarketLoad>().Until, now, now.AddHours(9));
            // Today's gift lies in the calendar.
            player.Send(new Proto.ClaimCalendarDailyReward { day = player.Heard.OfType<Proto.Calendar>().Last().current_day });
            player.Run(0.5);
            Assert.Contains(Almanac.DayOf(now), account.Get<LogOfDays>().Fetched);
        }
    }
}
