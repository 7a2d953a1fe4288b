using Zorth.Data;
using Zorth.Proto;
using Zorth.Rules.Tables;

namespace Zorth.Practice.Tests;

/// <summary>Battles are filmed, and watched again with the same result.</summary>
public sealed class ReplayTests
{
    /// <summary>What a watcher hears of a battle from its first word to its end.</summary>
    private static (List<object> Told, ArenaResult Result) Watch(Player player)
    {
        var map = player.Get<LoadMap>();
        Assert.DoesNotContain(map.arena_info.teams.SelectMany(team => team.players), captain => captain.user_id == map.self_client_id);
        player.Send(new MapReady());
        player.Get<ShowMap>();
        var result = player.Get<ArenaResult>(600);
        player.Run(1);
        return ([.. player.Heard], result);
    }

    /// <summary>Also one of the older films, which have no check value: what is shown of it ends, and every word in it can be read.</summary>
    private static void ADamagedFilmIsRefused(byte[] film)
    {
        var dice = new Random(3);
        var frames = Film.Read(film)!.Takes[^1].Frame;
        for (var i = 0; i < 60; i++)
        {
            var damaged = film.ToArray();
            // The mark of the check value may be hit, which harms nothing.
            damaged[dice.Next(film.Length - 36)] ^= (byte)(1 << dice.Next(8));
            Assert.Null(Film.Read(damaged));
            if (Film.Read(damaged[..^36]) is not { } shown)
                continue;
            Assert.InRange(shown.Takes[^1].Frame, 0u, frames + 1800);
            Assert.All(shown.Takes.Where(take => !take.IsPlace && Opcodes.TypeOf(take.Opcode) != null), take => Serializer.Parse(Opcodes.TypeOf(take.Opcode)!, take.Body));
        }
        Assert.NotNull(Film.Read(film[..^36]));
    }

    [Fact]
    public void ABattleIsWatchedAgainWithTheSameResultAlsoAfterARestart()
    {
        var file = Path.Combine(Path.GetTempPath(), Path.GetRandomFileName(), "account");
        try
        {
            string tag;
            ArenaResult fought;
            using (var player = new Player(file).InHarbour())
            {
                var battle = new BattleMap(player.Session, StaticData.Maps.First(map => map.Type == MapType.Type.ARENA), BattleRules.Ranked, null);
                tag = battle.Tag;
                player.Session.Travel(battle);
                player.Server.Add(battle);
                player.Get<LoadMap>();
                player.Send(new MapReady());
                player.Get<ShowMap>();
                // Idle, the player is sunk or not; the others decide.
                fought = player.Get<ArenaResult>(600);
                player.Run(1);
                player.Send(new LeaveMatch());
                player.Get<LoadMap>();
                player.Send(new MapReady());
                player.Get<ShowMap>();
                var entry = player.Ask<BattleHistory>(new GetBattleHistory()).entries.Single();
                Assert.True(player.Ask<BattleInfo>(new GetBattleInfo { battle_id = entry.battle_id }).replay_available);
                player.Send(new WatchReplay { battle_id = entry.battle_id });
                Assert.Equal(Serializer.ToBytes(fought), Serializer.ToBytes(Watch(player).Result));
            }
            ADamagedFilmIsRefused(File.ReadAllBytes(Path.Combine(file + ".replays", tag)));
            using var again = new Player(file).InHarbour();
            again.Ask<WatchReplayFailed>(new WatchReplay { battle_tag = "../account" });
            again.Send(new WatchReplay { battle_tag = tag.ToLowerInvariant() });
            Assert.Equal(Serializer.ToBytes(fought), Serializer.ToBytes(Watch(again).Result));
        }
        finally
        {
            Directory.Delete(Path.GetDirectoryName(file)!, true);
        }
    }

    /// <summary>Also by who comes when it should long be over.</summary>
    [Theory]
    [InlineData(20)]
    [InlineData(300)]
    public void ACaptainsBattleCanBeWatched(uint elapsed)
    {
        using var player = new Player().InHarbour();
        player.Send(new ObserveMatch { @params = new ObserveSearchParameters { map_type = MapType.Type.ARENA, user_id = World.FirstSkipper + 5, time_elapsed = elapsed } });
        var map = player.Get<LoadMap>();
        Assert.Contains(map.arena_info.teams.SelectMany(team => team.players), captain => captain.user_id == World.FirstSkipper + 5);
        player.Send(new MapReady());
        Assert.Equal(ArenaState.State.BATTLE, player.Get<ArenaState>().state);
        Assert.NotEmpty(player.Get<ArenaResult>(600).teams);
    }
}
