using System.Text.Json.Nodes;
using Zorth.Data;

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
            player.Session.Get<Hold>().Give(player.Session.Get<Hold>().ActiveShip.Type);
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
            var hold = player.Session.Get<Hold>();
            Assert.InRange(hold.Cargo.Things.Count, count - 1, count);
            Assert.Equal(hold.Cargo.Things.Count, hold.Cargo.Things.Select(t => t.Id).Distinct().Count());
            Assert.Equal(hold.Cargo.Things.Count, hold.Cargo.Things.Select(t => (t.Context, t.Index)).Distinct().Count());
            Assert.NotNull(hold.ActiveShip);
            Assert.Equal(107, player.Session.Get<Wallet>()[ResourceType.Type.HC]);
            Assert.NotEmpty(player.Server.Account.Get<Profile>().Name);
        }
        Assert.NotEmpty(Directory.GetFiles(m_folder, "*.damaged*"));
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
}
