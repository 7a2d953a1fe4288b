/*
 * Tests what becomes of a practice account on disk when its file is damaged, missing, older or
 * newer than the game, when the disk refuses a write, or when the clock was wrong. A test mostly
 * makes a real account by playing with a Player, whose disposal has to come before the file is
 * read, as the account must be on disk by then. It then changes bytes, JSON or the clock and opens
 * the same path again with a new Player or a bare Account. What counts is the load result, the
 * values in memory and the files left in the folder: the account itself, the copy ending in
 * ".last" and damaged ones put aside under names with ".damaged".
 */
using System.Reflection;
using System.Text.Json.Nodes;
using Zorth.Data;
using Zorth.Engine;

namespace Zorth.Practice.Tests;

public sealed class AccountTests : IDisposable
{
    /// <summary>
    /// xUnit makes a new instance of the class for each test case, rows of a theory included, so no
    /// case finds another's files here.
    /// </summary>
    private readonly string m_folder = Directory.CreateTempSubdirectory("gullwake-account").FullName;

    /// <summary>
    /// Hides System.IO.Path within the class, which is why that one is written with its namespace
    /// here.
    /// </summary>
    private string Path => System.IO.Path.Combine(m_folder, "practice.json");

    public void Dispose() => Directory.Delete(m_folder, true);

    /// <summary>The file as games wrote it that knew no check value, and left no other one to fall back on.</summary>
    private static string OfToday(string path)
    {
        // The copy goes from the disk, but the account file itself stays as it is: the older text
        // is only returned, and a caller that wants it loaded must write it.
        File.Delete(path + ".last");
        var file = JsonNode.Parse(File.ReadAllText(path))!.AsObject();
        // Remove is false for a name that isn't there, so this also proves that the file had both
        // members. It can be called only while the file is one that the present code saved.
        Assert.True(file.Remove("Check") && file.Remove("Version"));
        return file.ToJsonString(new System.Text.Json.JsonSerializerOptions { WriteIndented = true });
    }

    /// <summary>Breaks one value of a good file after the other; the player must come to the harbour with all else.</summary>
    [Fact]
    public void AValueThatCannotBeReadCostsNothingElse()
    {
        // The block ends before the file is read, since the player must be disposed first. The
        // second ship makes sure that there is more than one thing to break.
        using (var player = new Player(Path).InHarbour())
        {
            player.Session.Get<Wallet>().Add(ResourceType.Type.HC, 77);
            player.Session.Get<PlayerInventory>().Give(player.Session.Get<PlayerInventory>().ActiveShip.Type);
        }
        var good = OfToday(Path);
        var count = JsonNode.Parse(good)!["InventoryState"]!["Items"]!.AsArray().Count;
        // Each pair is the way to a value and the JSON text put in its place; null stands for a
        // JSON null. The last thing in the list is reached by its count, as the number of things
        // depends on what a new player gets.
        foreach (var (value, broken) in new (string, string?)[]
        {
            ("InventoryState.Items[0].Xp", "\"many\""),
            ("InventoryState.Items[0].Type", "-5"),
            ("InventoryState.Items[1].Id", "{}"),
            ($"InventoryState.Items[{count - 1}]", null),
            ($"InventoryState.Items[{count - 1}].Context", "\"aboard\""),
            ("InventoryState.LastId", "[]"),
            ("InventoryState.ActiveShip", "99"),
            ("WalletState.Amounts.SC_CREW", "\"x\""),
            ("ProfileState.Name", null),
            ("ProfileState.PremiumUntil", "\"tomorrow\""),
            ("ProfileState", "7"),
        })
        {
            // Parsed anew from the good text in each round, so that one fault is tested at a time
            // and they don't add up.
            var file = JsonNode.Parse(good)!;
            // Splits the way into parent and last step. "InventoryState.Items[0].Xp" is cut at its
            // last dot; the parent falls into "InventoryState", "Items" and "0]", where the
            // closing bracket tells an index from a name, and "Xp" is left to be set.
            // "ProfileState" has no separator: at is -1, the parent's way is empty, Aggregate
            // returns the file itself, and the name starts at 0.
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
            // One broken value may cost the thing it belongs to, but no second one.
            Assert.InRange(inventory.State.Items.Count, count - 1, count);
            // A thing whose Id can't be read, or a LastId that can't, must not lead to two things
            // with one Id. The next line asks the same of places: no two things may share a
            // Context and Index.
            Assert.Equal(inventory.State.Items.Count, inventory.State.Items.Select(t => t.Id).Distinct().Count());
            Assert.Equal(inventory.State.Items.Count, inventory.State.Items.Select(t => (t.Context, t.Index)).Distinct().Count());
            Assert.NotNull(inventory.ActiveShip);
            // 30 were there before the 77 were added, and breaking the amount of another resource
            // must leave them alone.
            Assert.Equal(107, player.Session.Get<Wallet>()[ResourceType.Type.HC]);
            Assert.NotEmpty(player.Server.Account.Get<ProfileState>().Name);
        }
        Assert.NotEmpty(Directory.GetFiles(m_folder, "*.damaged*"));
    }

    /// <summary>A broken letter in any name or text costs at most what was changed since the save before.</summary>
    [Theory]
    [InlineData("InventoryState", true)]
    [InlineData("Items", true)]
    [InlineData("ProfileState", true)]
    [InlineData("Captain", true)]
    [InlineData("Captain", false)]
    [InlineData("InventoryState", false)]
    [InlineData("Items", false)]
    public void ALetterThatIsNoTextIsDamage(string word, bool hasLast)
    {
        int things;
        using (var player = new Player(Path).InHarbour())
        {
            // The ship is given before the run and the money after it, so that the copy of the
            // save before already has the ship. The number of things must then be the same whether
            // the copy is taken or the damaged file is read.
            player.Session.Get<PlayerInventory>().Give(player.Session.Get<PlayerInventory>().ActiveShip.Type);
            player.Run(3);
            player.Session.Get<Wallet>().Add(ResourceType.Type.HC, 77);
            things = player.Session.Get<PlayerInventory>().State.Items.Count;
        }
        var bytes = File.ReadAllBytes(Path);
        // The search includes the quotes, so + 2 skips the opening quote and the first letter.
        // Flipping the top bit of the second makes a byte that starts a longer UTF-8 sequence,
        // which the plain letter after it can't continue: in "Captain" 0x61 becomes 0xE1.
        bytes[bytes.AsSpan().IndexOf(System.Text.Encoding.UTF8.GetBytes($"\"{word}\"")) + 2] ^= 0x80;
        File.WriteAllBytes(Path, bytes);
        if (!hasLast)
            File.Delete(Path + ".last");
        using var again = new Player(Path).InHarbour();
        Assert.Equal(things, again.Session.Get<PlayerInventory>().State.Items.Count);
        // Only a name that was hit itself, with no copy to turn to, may show the damage: the
        // broken byte is read as U+FFFD and the other letters stay.
        Assert.Equal(hasLast || word != "Captain" ? "Captain" : "C\ufffdptain", again.Server.Account.Get<ProfileState>().Name);
        // The file is put aside byte for byte as it was found, not as it was understood.
        Assert.Equal(bytes, File.ReadAllBytes(Path + ".damaged"));
    }

    /// <summary>The values of an account, each behind the names that lead to it. Numbers that lead there may be damaged like others.</summary>
    private static IEnumerable<string> ValuesOf(JsonNode? node, string way = "") => node switch
    {
        JsonObject { Count: > 0 } members => members.SelectMany(member => ValuesOf(member.Value, member.Key.All(char.IsAsciiLetter) ? $"{way}.{member.Key}" : way)),
        JsonArray { Count: > 0 } elements => elements.SelectMany(element => ValuesOf(element, way)),
        _ => [$"{way} {node?.ToJsonString()}"],
    };

    /// <summary>What a player has, as one comes to the harbour with it.</summary>
    private string Captain()
    {
        // Reads what lies at the path at this moment through an Account of its own, which isn't
        // saved. Callers put the file in place first, and get one text that can be compared as a
        // whole.
        var account = new Account(Path);
        return string.Join('\n', new object[]
        {
            account.Get<ProfileState>(), account.Get<InventoryState>(), account.Get<WalletState>(), account.Get<CrewState>(),
            account.Get<ChatState>(), account.Get<TutorialState>(), account.Get<AchievementState>(),
        }.Select(part => System.Text.Json.JsonSerializer.Serialize(part, AccountPartReader.JsonOptions)));
    }

    /// <summary>Whatever happens to the file, the next start has the whole captain or the one before the last change, and says so.</summary>
    [Fact]
    public void ADamagedFileGivesWayToTheLastGoodOne()
    {
        using (var player = new Player(Path).InHarbour())
        {
            // What comes before the run is in both files; the 77 after it are only in the newer
            // one, which makes the two states different.
            player.Session.Get<PlayerInventory>().Give(player.Session.Get<PlayerInventory>().ActiveShip.Type);
            player.Server.Account.Get<CrewState>().Levels[20] = 4;
            player.Run(3);
            player.Session.Get<Wallet>().Add(ResourceType.Type.HC, 77);
        }
        var (good, last) = (File.ReadAllBytes(Path), File.ReadAllBytes(Path + ".last"));
        var (whole, before) = (Captain(), "");
        // The copy takes the file's place for a moment, so that Captain can tell what a player
        // would have after falling back on it.
        File.WriteAllBytes(Path, last);
        before = Captain();
        // If both were the same, the rounds below couldn't tell which of the two was loaded.
        Assert.NotEqual(whole, before);
        // The fixed seed gives the same damage in each run, so a failing round can be repeated.
        var dice = new Random(7);
        var copies = 0;
        for (var i = 0; i < 600; i++)
        {
            var damaged = good.ToArray();
            // Round 0 has no file at all, round 1 an empty one, round 2 one that lacks at least
            // its last three bytes. From round 3 on, a single bit of a single byte is flipped.
            if (i > 2)
                damaged[dice.Next(good.Length)] ^= (byte)(1 << dice.Next(8));
            File.WriteAllBytes(Path, i == 1 ? [] : i == 2 ? good[..dice.Next(good.Length - 2)] : damaged);
            File.WriteAllBytes(Path + ".last", last);
            if (i == 0)
                File.Delete(Path);
            var account = new Account(Path);
            // The load result must be honest: LastCopy goes with the state before the money, and
            // any other result has to come with the whole captain.
            Assert.Equal(account.LoadResult == AccountLoadResult.LastCopy ? before : whole, Captain());
            copies += account.LoadResult == AccountLoadResult.LastCopy ? 1 : 0;
            // Three rounds in twenty go on to save, which makes 90 of the 600, the three special
            // ones among them.
            if (i % 20 > 2)
                continue;
            // The next save keeps the good copy, and the damaged file has a name of its own.
            account.Get<Box>().Gold = 7;
            account.Save();
            // After falling back, the save must not push the good copy out with the damaged file.
            // If the file was taken as whole, it becomes the copy as usual, flipped bit included.
            Assert.Equal(account.LoadResult == AccountLoadResult.LastCopy ? last : damaged, File.ReadAllBytes(Path + ".last"));
            Assert.Equal(AccountLoadResult.Whole, new Account(Path).LoadResult);
            if (i == 0)
                continue;
            foreach (var copy in Directory.GetFiles(m_folder, "*.damaged*"))
                File.Delete(copy);
        }
        // A few flipped bits may leave a file that still loads whole, but no more than ten in 600.
        Assert.InRange(copies, 590, 600);

        // A game that knows no check value loads whole, and so does what it makes of a newer file.
        File.WriteAllBytes(Path, good);
        // This also deletes the copy, so a whole captain below can only come from the file itself.
        var today = OfToday(Path);
        var moved = JsonNode.Parse(today)!.AsObject();
        // A check value made up here, in a file without a version, must not make the rest count as
        // damaged.
        moved.Insert(0, "Check", "0123");
        foreach (var text in (string[])[today, moved.ToJsonString(AccountPartReader.JsonOptions)])
        {
            File.WriteAllText(Path, text);
            Assert.Equal((whole, AccountLoadResult.Whole), (Captain(), new Account(Path).LoadResult));
        }
    }

    /// <summary>With no good copy at hand a damaged place costs what lies there, in whichever byte of the file it is.</summary>
    [Fact]
    public void WithoutACopyAllThatIsWholeIsTaken()
    {
        using (var player = new Player(Path).InHarbour())
            player.Session.Get<Wallet>().Add(ResourceType.Type.HC, 77);
        // Here the salvage is tested on text alone, without an Account. Each letter is changed
        // once, and set right again at the end of its round.
        var good = File.ReadAllText(Path);
        var values = ValuesOf(JsonNode.Parse(good)).ToArray();
        var damaged = good.ToCharArray();
        for (var i = 0; i < good.Length; i++)
        {
            // Only the lower seven bits are flipped, one after the other, so an ASCII letter
            // becomes another ASCII one. Letter 8, for example, has bit 1 flipped.
            damaged[i] ^= (char)(1 << (i % 7));
            // Another digit makes another number, which nobody can tell from the right one.
            if (!char.IsAsciiDigit(good[i]) || !char.IsAsciiDigit(damaged[i]))
            {
                // Values are counted, not just looked up, as several things may have the same
                // value behind the same names. One is lost when fewer of it are left than there
                // were, and at most four different ones may go with a letter.
                var left = ValuesOf(JsonSalvage.Read(new string(damaged))).CountBy(value => value).ToDictionary();
                var lost = values.CountBy(value => value).Where(value => left.GetValueOrDefault(value.Key) < value.Value).Select(value => value.Key).ToArray();
                Assert.True(lost.Length <= 4, $"{string.Join(", ", lost)} went with the letter {i} of {good.Length}: {new string(damaged)[Math.Max(0, i - 60)..Math.Min(good.Length, i + 20)]}");
            }
            damaged[i] = good[i];
        }
    }

    /// <summary>Nothing is written before somebody plays on.</summary>
    [Fact]
    public void WhoHasPlayedHereIsNoNewcomer()
    {
        using (var player = new Player(Path).InHarbour())
            player.Session.Get<Wallet>().Add(ResourceType.Type.HC, 77);
        File.Delete(Path + ".last");
        var good = File.ReadAllBytes(Path);

        // Replays tell that somebody has played here.
        File.Delete(Path);
        // With no file, no copy and no replays this is a new player, and nothing is wrong. An
        // empty replay folder is enough to turn the same start into Lost.
        Assert.Equal(AccountLoadResult.Whole, new Account(Path).LoadResult);
        var replays = Directory.CreateDirectory(AccountFile.ReplayFolderOf(Path));
        Assert.Equal(AccountLoadResult.Lost, new Account(Path).LoadResult);
        replays.Delete();

        // The tutorial for newcomers is none for this captain.
        File.WriteAllBytes(Path, good[..(good.Length * 2 / 3)]);
        var kept = File.ReadAllBytes(Path);
        // A server that keeps its account in memory may read the damaged file, but must leave its
        // bytes as they are.
        using (var server = new PracticeServer(new PracticeOptions { AccountFile = Path, InMemory = true }))
            server.Step();
        Assert.Equal(kept, File.ReadAllBytes(Path));
        // The first start salvages what is left, and its save must be good enough for the second
        // to load whole. Both must reach the harbour.
        for (var i = 0; i < 2; i++)
        {
            using var player = new Player(Path, isTaught: true).InHarbour();
            Assert.Equal(i == 0 ? AccountLoadResult.Salvaged : AccountLoadResult.Whole, player.Server.Account.LoadResult);
            Assert.True(player.Session.IsInHarbour);
        }
        Assert.Contains(Directory.GetFiles(m_folder, "*.damaged*"), copy => File.ReadAllBytes(copy).AsSpan().SequenceEqual(kept));
    }

    /// <summary>An older game keeps what it doesn't know, or leaves the whole file alone.</summary>
    [Fact]
    public void WhatANewerGameAddedStays()
    {
        using (var player = new Player(Path).InHarbour())
            player.Session.Get<PlayerInventory>().Give(player.Session.Get<PlayerInventory>().ActiveShip.Type);
        var file = JsonNode.Parse(OfToday(Path))!;
        var (things, type) = (file["InventoryState"]!["Items"]!.AsArray(), (uint)file["InventoryState"]!["Items"]![0]!["Type"]!);
        // The type fits a uint but not an int, and this game doesn't know it. The thing, a member
        // of it, a perk, a member of the inventory and a resource are all made unknown in their
        // own way.
        things[0]!["Type"] = 4_000_000_000;
        things[0]!["Shine"] = 3;
        things[1]!["Perks"]!.AsArray().Add(4_000_000_001);
        file["InventoryState"]!["Cellar"] = new JsonObject { ["Wine"] = 5 };
        file["WalletState"]!["Amounts"]!["CORAL"] = 6;
        File.WriteAllText(Path, file.ToJsonString());
        // Two starts with a save each show that the unknown neither wears off nor doubles. Each
        // adds 7, hence 44 from 30.
        for (var i = 0; i < 2; i++)
        {
            using var player = new Player(Path).InHarbour();
            player.Session.Get<Wallet>().Add(ResourceType.Type.HC, 7);
            Assert.NotEqual(4_000_000_000, player.Session.Get<PlayerInventory>().ActiveShip.Type);
        }
        file = JsonNode.Parse(File.ReadAllText(Path))!;
        Assert.Equal((5, 6, 44), ((int)file["InventoryState"]!["Cellar"]!["Wine"]!, (int)file["WalletState"]!["Amounts"]!["CORAL"]!, (int)file["WalletState"]!["Amounts"]!["HC"]!));
        // The unknown perk was taken off its thing and is kept as an entry of its own, after the
        // unknown ship.
        Assert.Equal([4_000_000_000, 4_000_000_001], file["InventoryState"]!["Unknown"]!.AsArray().Select(thing => (uint)thing!["Type"]!));
        Assert.Equal(3, (int)file["InventoryState"]!["Unknown"]![0]!["Shine"]!);

        // A game that knows it has it again.
        file["InventoryState"]!["Unknown"]![0]!["Type"] = type;
        // The text was changed by hand, so the old check value would no longer fit it.
        file.AsObject().Remove("Check");
        File.WriteAllText(Path, file.ToJsonString());
        using (var player = new Player(Path).InHarbour())
            Assert.Equal(2, player.Session.Get<PlayerInventory>().State.Items.Count(thing => thing.Type == type));

        // A version too new to be read must leave the file untouched even after a player has been
        // in the harbour.
        file["Version"] = 99;
        File.WriteAllText(Path, file.ToJsonString());
        var newer = File.ReadAllText(Path);
        using (var player = new Player(Path).InHarbour())
            Assert.Equal(AccountLoadResult.TooNew, player.Server.Account.LoadResult);
        Assert.Equal(newer, File.ReadAllText(Path));
    }

    /// <summary>
    /// A small part that only the tests know. Its older names let a file with "Chest" and "Coins"
    /// fill Box and Gold.
    /// </summary>
    [Formerly("Chest")]
    private sealed class Box
    {
        [Formerly("Coins")]
        public int Gold = 1;
        /// <summary>
        /// Has no older name and is missing from the older file, so it must keep its 2 there.
        /// </summary>
        public int Silver = 2;
    }

    /// <summary>
    /// The first round reads the older names, and a number written as text; the second reads what
    /// the first saved. Neither the quotes nor members that nobody knows may count as damage, so no
    /// damaged copy may appear.
    /// </summary>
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

    /// <summary>The sample holds every value of the parts as they were called until the end of 2026.</summary>
    [Fact]
    public void AnAccountWithOlderNamesLoadsWhole()
    {
        File.Copy(System.IO.Path.Combine(AppContext.BaseDirectory, "samples", "account-1.json"), Path);
        var before = JsonNode.Parse(File.ReadAllText(Path))!.AsObject();
        var account = new Account(Path);
        Assert.Equal(AccountLoadResult.Whole, account.LoadResult);
        // Finds the parts by the older names in the sample, so a part that loses such a name is
        // missed by the count below. All but two of the sample's members must have a part.
        var parts = typeof(Account).Assembly.GetTypes().Where(type => type.GetCustomAttribute<FormerlyAttribute>() is { } formerly && formerly.Names.Any(before.ContainsKey)).ToList();
        Assert.Equal(before.Count - 2, parts.Count);
        foreach (var part in parts)
            typeof(Account).GetMethod(nameof(Account.Get))!.MakeGenericMethod(part).Invoke(account, null);
        account.Save();

        // Takes the values alone, in their order, since the names are what changes. The order and
        // the way each value is written must stay the same, and empty objects and lists leave no
        // trace.
        static IEnumerable<string> Values(JsonNode? node) => node switch
        {
            JsonObject members => members.SelectMany(member => Values(member.Value)),
            JsonArray elements => elements.SelectMany(Values),
            _ => [node?.ToJsonString() ?? "null"],
        };
        var after = JsonNode.Parse(File.ReadAllText(Path))!;
        foreach (var part in parts)
            Assert.Equal(Values(before[part.GetCustomAttribute<FormerlyAttribute>()!.Names.First(before.ContainsKey)]), Values(after[part.Name]));
        Assert.DoesNotContain("Things", File.ReadAllText(Path));
    }

    /// <summary>
    /// Each older name has a number of its own, so a part that took another's values would show.
    /// </summary>
    [Fact]
    public void PartsAreFoundUnderTheNamesThatTheyHad()
    {
        File.WriteAllText(Path, """{ "DeedBook": { "Defeats": 3 }, "WheelBook": { "Week": 4 }, "StoreBook": { "PearlDay": 5 }, "GuildOfficeBook": { "Guild": 6 } }""");
        var account = new Account(Path);
        Assert.Equal((3, 4, 5, 6u),
            (account.Get<AchievementState>().Defeats, account.Get<GuildRaffleState>().Week, account.Get<PurchaseState>().PearlDay, account.Get<GuildMemberState>().Guild));
    }

    /// <summary>
    /// A damaged file may be written over only once it has been put aside. A folder under the name
    /// needed for that stops it, so the first save has to leave the broken text where it is, and
    /// the second does both.
    /// </summary>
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
        // Takes the failure that the refused save reported, so that it isn't left for a later test
        // that asks.
        WriteErrorReporter.TakeNewFailure();
    }

    /// <summary>
    /// A refused save leaves the last good file in place and the newer values in memory. One save
    /// after the folder is gone writes 9, without the 8 being made up for.
    /// </summary>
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
        // Two saves were refused, but the failure is told once: the first call takes it, and the
        // second finds nothing new.
        Assert.Equal((true, false), (WriteErrorReporter.TakeNewFailure(), WriteErrorReporter.TakeNewFailure()));
        Assert.Equal(7, new Account(Path).Get<Box>().Gold);
        full.Delete();
        account.Save();
        Assert.Equal(9, new Account(Path).Get<Box>().Gold);
    }

    /// <summary>The clock is ahead for one start, in which some more is bought, and then right again.</summary>
    [Theory]
    [InlineData(365)]
    [InlineData(10)]
    public void AClockThatWasAheadUsesUpNoPremium(int days)
    {
        DateTimeOffset end;
        using (var player = new Player(Path).InHarbour())
        {
            end = player.Server.Clock.GetUtcNow().AddDays(20);
            player.Server.Account.Get<ProfileState>().PremiumUntil = end;
        }
        using (var player = new Player(Path))
        {
            ((MadeUpTime)player.Server.Clock).SetAhead(TimeSpan.FromDays(days));
            player.InHarbour();
            player.Run(1000);
            var me = player.Server.Account.Get<ProfileState>();
            var now = player.Server.Clock.GetUtcNow();
            me.PremiumUntil = (me.PremiumUntil > now ? me.PremiumUntil.Value : now).AddDays(7);
        }
        for (var i = 0; i < 2; i++)
        {
            using var player = new Player(Path).InHarbour();
            // Seven days were bought, so the end must have moved by just these, within twelve
            // minutes, and stay so at a second start. The tolerance has to be a double: xUnit
            // takes an int there as a number of decimal places.
            Assert.Equal(0, (player.Server.Account.Get<ProfileState>().PremiumUntil!.Value - end.AddDays(7)).TotalMinutes, 12.0);
        }
    }

    /// <summary>A machine may start with a wrong time and have the right one at its next start.</summary>
    [Theory]
    [InlineData(-365)]
    [InlineData(-10)]
    [InlineData(10)]
    [InlineData(365)]
    [InlineData(10, true)]
    public void AStartWithAWrongClockCostsNothing(int days, bool isWeekDone = false)
    {
        GuildQuestsWeek GuildWeekOf(Player player) => player.Session.Get<GuildQuests>().GetOrCreatePlayerWeek(GameDates.WeekOf(player.Server.World.Now))!;
        // Puts all that a wrong clock could cost into one text, so that one comparison covers it
        // and a failure shows both states. Only weekly quests are listed, each with its first
        // progress.
        string Kept(Player player)
        {
            var (account, weekly) = (player.Server.Account, player.Server.World.Quests.OfCategory(QuestCategory.Category.WEEKLY_QUEST).Select(quest => quest.ID).ToHashSet());
            var (me, season) = (account.Get<ProfileState>(), account.Get<SeasonState>());
            return $"premium until {me.PremiumUntil:u}, {me.Infamy} infamy, {season.Battles} battles in season {season.Season}, "
                + string.Join(' ', account.Get<QuestsState>().Quests.Where(quest => weekly.Contains(quest.Type)).Select(quest => $"{quest.Type}: {quest.Progress[0]}"))
                + $", for the guild {GuildWeekOf(player).Progress.GetValueOrDefault(1u)}";
        }
        string before;
        // More than seven days back is sure to be an earlier week, so the start after it is one in
        // a new week.
        using (var player = new Player(Path))
        {
            ((MadeUpTime)player.Server.Clock).SetAhead(TimeSpan.FromDays(-8.5));
            player.Server.Account.Get<ProfileState>().Xp = 20_000;
            player.InHarbour();
        }
        using (var player = new Player(Path).InHarbour())
        {
            var me = player.Server.Account.Get<ProfileState>();
            me.Infamy = 2600;
            player.Server.World.Guilds.Join(me.UserId, player.Server.World.Guilds.Find(100)!);
            GuildWeekOf(player).Progress[1] = 5;
            me.PremiumUntil = player.Server.Clock.GetUtcNow().AddDays(20);
            player.Server.Account.Get<SeasonState>().Battles = 5;
            player.Server.Account.Get<QuestsState>().Quests.ForEach(quest => quest.Progress[0] = 1);
            // Quests go when their reward is claimed, and don't come again in the same week.
            if (isWeekDone)
                player.Server.Account.Get<QuestsState>().Quests.Clear();
            before = Kept(player);
        }
        // Only the first start has the wrong clock. The two after it are an hour and two hours
        // past the right time, and must find all as it was.
        for (var start = 0; start < 3; start++)
        {
            using var player = new Player(Path);
            ((MadeUpTime)player.Server.Clock).SetAhead(start == 0 ? TimeSpan.FromDays(days) : TimeSpan.FromHours(start));
            player.InHarbour();
            if (start > 0)
                Assert.Equal(before, Kept(player));
        }
    }

    /// <summary>An older version replaces the week's quests when <see cref="QuestsState.NextWeekly"/> has come, and knows of nothing else. Here the player does all of them there.</summary>
    [Fact]
    public void TheWeeksQuestsComeOnceWhicheverVersionOpensTheAccount()
    {
        // Three quests come on day 0 and are still there on day 1. On day 7 the older version has
        // replaced them and all are done, so none may come then or on day 8.
        foreach (var (day, count) in new[] { (0, 3), (1, 3), (7, 0), (8, 0) })
        {
            using var player = new Player(Path);
            ((MadeUpTime)player.Server.Clock).SetAhead(TimeSpan.FromDays(day));
            var (quests, now) = (player.Server.Account.Get<QuestsState>(), player.Server.Clock.GetUtcNow());
            player.Server.Account.Get<ProfileState>().Xp = 20_000;
            // Plays the older version's part before this one enters the harbour: the quests are
            // cleared and the next ones put off to the coming week.
            if (day > 0 && quests.NextWeekly <= now)
            {
                quests.Quests.Clear();
                quests.NextWeekly = GameDates.StartOfWeek(GameDates.WeekOf(now) + 1);
            }
            player.InHarbour();
            var weekly = player.Server.World.Quests.OfCategory(QuestCategory.Category.WEEKLY_QUEST).Select(quest => quest.ID).ToList();
            // The day stands on both sides only so that a failure names it.
            Assert.Equal((day, count), (day, quests.Quests.Count(quest => weekly.Contains(quest.Type))));
        }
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
            player.Server.Account.Get<ProfileState>().Xp = 9000;
            // A name that looks like a date must not be moved along with the real times.
            player.Server.Account.Get<ProfileState>().Name = "2026-06-20";
            player.InHarbour();
            var roster = player.Server.Account.Get<CrewState>();
            (roster.Training, roster.TrainingEnds, ahead) = (gunner, player.Server.Clock.GetUtcNow().AddHours(1), player.Server.Clock.GetUtcNow());
        }
        using (var player = new Player(Path).InHarbour())
        {
            var (account, now) = (player.Server.Account, player.Server.Clock.GetUtcNow());
            // Makes sure that the clock did go back. The training had an hour left by the wrong
            // clock, and must have about an hour left by the right one.
            Assert.True(now < ahead.AddDays(-20));
            Assert.Equal(60, (account.Get<CrewState>().TrainingEnds - now).TotalMinutes, 6.0);
            Assert.Equal("2026-06-20", account.Get<ProfileState>().Name);
            // A time that was never set must stay unset and not be shifted.
            Assert.Equal(default, account.Get<TreasureDiveState>().NextFree);
            Assert.InRange(account.Get<MarketState>().Until, now, now.AddHours(9));
            // Today's gift lies in the calendar.
            player.Send(new Proto.ClaimCalendarDailyReward { day = player.Heard.OfType<Proto.Calendar>().Last().current_day });
            player.Run(0.5);
            Assert.Contains(GameDates.DayOf(now), account.Get<CalendarState>().ClaimedDays);
        }
    }
}
