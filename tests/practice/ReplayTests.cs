/*
 * Fights ranked battles on a practice server, then watches the recordings and compares what they
 * show with what was fought. StartBattle puts the player straight into a battle, GoHome brings
 * them back to the harbour, and Watch plays the viewer's part up to the closing states. The
 * helpers answer the server in a fixed order: LoadMap is awaited, MapReady sent, and ShowMap
 * awaited before anything else is asked. Told turns a result into bytes, so that a fought and a
 * watched battle can be compared as a whole.
 */
using Zorth.Data;
using Zorth.Proto;
using Zorth.Rules.Tables;

namespace Zorth.Practice.Tests;

/// <summary>Battles are recorded, and watched again with the same result.</summary>
public sealed class ReplayTests
{
    /// <summary>Watches a battle from its first word to its last, with which the results show.</summary>
    private static ArenaResult Watch(Player player)
    {
        // The viewer must be in none of the teams. That tells a replay from a battle in which the
        // player takes part.
        var map = player.Get<LoadMap>();
        Assert.DoesNotContain(map.arena_info.teams.SelectMany(team => team.players), captain => captain.user_id == map.self_client_id);
        player.Send(new MapReady());
        player.Get<ShowMap>();
        // A replay runs as long as its battle did, hence the long wait. The two closing states are
        // then awaited after the result, in this order.
        var result = player.Get<ArenaResult>(600);
        Assert.Equal(ArenaState.State.BATTLE_END, player.Get<ArenaState>().state);
        Assert.Equal(ArenaState.State.POST_BATTLE, player.Get<ArenaState>().state);
        return result;
    }

    /// <summary>Also one of the older replays, which have no check value: what is shown of it ends, and every word in it can be read.</summary>
    private static void ADamagedReplayIsRefused(byte[] replay)
    {
        // The fixed seed damages the same 60 places in each run, so a failure can be repeated.
        var dice = new Random(3);
        var frames = ReplayRecording.Read(replay)!.Messages[^1].Frame;
        for (var i = 0; i < 60; i++)
        {
            // Each round starts from a fresh copy and flips exactly one bit. The last 36 bytes are
            // never hit, so the damage is still there when they are cut off below.
            var damaged = replay.ToArray();
            // The mark of the check value may be hit, which harms nothing.
            damaged[dice.Next(replay.Length - 36)] ^= (byte)(1 << dice.Next(8));
            Assert.Null(ReplayRecording.Read(damaged));
            // Without its last 36 bytes the replay is read as one of the older kind. It may be
            // refused or shown, but what is shown must hold at least one message, end near the
            // true last frame and parse.
            if (ReplayRecording.Read(damaged[..^36]) is not { } shown)
                continue;
            Assert.InRange(shown.Messages[^1].Frame, 0u, frames + 1800);
            // Positions and unknown opcodes have no message type to be parsed as, so they are left
            // out. For the rest, an exception from Parse fails the test.
            Assert.All(shown.Messages.Where(take => !take.IsPosition && Opcodes.TypeOf(take.Opcode) != null), take => Serializer.Parse(Opcodes.TypeOf(take.Opcode)!, take.Body));
        }
        // Undamaged, the older form must be readable. Without this the loop would also pass if
        // each replay without a check value were refused.
        Assert.NotNull(ReplayRecording.Read(replay[..^36]));
    }

    /// <summary>
    /// Builds the map by hand instead of searching for a match, so that the test holds the
    /// BattleMap itself and can reach its Tag, Match and Player. The player must have a session
    /// already.
    /// </summary>
    private static BattleMap StartBattle(Player player)
    {
        var battle = new BattleMap(player.Session, StaticData.Maps.First(map => map.Type == MapType.Type.ARENA), BattleRules.Ranked, null);
        player.Session.MoveToMap(battle);
        player.Server.Add(battle);
        player.Get<LoadMap>();
        player.Send(new MapReady());
        player.Get<ShowMap>();
        return battle;
    }

    /// <summary>
    /// Waits until the harbour is shown, so the next request is sent from there and its LoadMap
    /// isn't mistaken for this one.
    /// </summary>
    private static void GoHome(Player player)
    {
        player.Send(new LeaveMatch());
        player.Get<LoadMap>();
        player.Send(new MapReady());
        player.Get<ShowMap>();
    }

    /// <summary>What a battle tells of its captains; not what it brought the player.</summary>
    private static byte[] Told(ArenaResult result) => [(byte)result.winning_team, .. result.teams.SelectMany(Serializer.ToBytes)];

    [Fact]
    public void ABattleIsWatchedAgainWithTheSameResultAlsoAfterARestart()
    {
        // The account gets a folder of its own, since replays are kept beside it in
        // "account.replays" and the whole folder is deleted at the end.
        var file = Path.Combine(Path.GetTempPath(), Path.GetRandomFileName(), "account");
        try
        {
            string tag;
            ArenaResult fought;
            using (var player = new Player(file).InHarbour())
            {
                // So many lie there already, written while the clock was ahead.
                var folder = Directory.CreateDirectory(file + ".replays");
                // OLDA to OLDT all look newer than the battle about to be fought. Its replay must
                // be kept all the same, though by date it is the oldest.
                for (var i = 0; i < 20; i++)
                {
                    var old = Path.Combine(folder.FullName, "OLD" + (char)('A' + i));
                    File.WriteAllText(old, "");
                    File.SetLastWriteTimeUtc(old, DateTime.UtcNow.AddYears(1));
                }
                tag = StartBattle(player).Tag;
                // Idle, the player is sunk or not; the others decide.
                fought = player.Get<ArenaResult>(600);
                player.Run(1);
                GoHome(player);
                var entry = player.Ask<BattleHistory>(new GetBattleHistory()).entries.Single();
                Assert.True(player.Ask<BattleInfo>(new GetBattleInfo { battle_id = entry.battle_id }).replay_available);
                // The first time the battle is found by its id from the history, after the restart
                // by its tag.
                player.Send(new WatchReplay { battle_id = entry.battle_id });
                Assert.Equal(Told(fought), Told(Watch(player)));
            }
            ADamagedReplayIsRefused(File.ReadAllBytes(Path.Combine(file + ".replays", tag)));
            using var again = new Player(file).InHarbour();
            // From the replay folder this tag leads to the account file, which does exist. The
            // answer must still be a failure.
            again.Ask<WatchReplayFailed>(new WatchReplay { battle_tag = "../account" });
            // Tags are found whatever their case.
            again.Send(new WatchReplay { battle_tag = tag.ToLowerInvariant() });
            Assert.Equal(Told(fought), Told(Watch(again)));
        }
        finally
        {
            Directory.Delete(Path.GetDirectoryName(file)!, true);
        }
    }

    [Fact]
    public void AlsoOneThatWasLeftAndAMatesAreWatchedToTheirEnd()
    {
        using var player = new Player().InHarbour();
        var battle = StartBattle(player);
        Assert.Equal(ArenaState.State.BATTLE, player.Get<ArenaState>().state);
        // Far more damage than a ship can bear: the player is sunk and leaves, while the others
        // fight on.
        battle.Match.Damage(battle.Player, null, null, 1e6f);
        GoHome(player);
        // The replay is asked for only once the battle is over. The player left before the result,
        // so the winner is taken from the match itself.
        player.Get<BattleFinished>(600);
        player.Send(new WatchReplay { battle_tag = battle.Tag });
        Assert.Equal(battle.Match.Winner, Watch(player).winning_team);
        GoHome(player);

        var guild = player.Server.World.Guilds.All.First(guild => guild.Members.Any(mate => mate.Activity == CaptainActivity.Harbour));
        player.Server.World.Guilds.Join(player.Session.Account.Get<ProfileState>().UserId, guild);
        player.Session.Get<SharedBattles>().StartBattle(guild);
        GroupMessage.BattleShareParams? shown;
        // Other guild messages have no battle_share and are passed over until one has.
        while ((shown = player.Get<GroupMessage>(300).battle_share) == null)
            continue;
        player.Send(new WatchReplay { battle_tag = shown.battle_tag });
        Assert.NotEmpty(Watch(player).teams);
    }

    [Fact]
    public void AnOlderReplayThatBreaksOffLeadsHome()
    {
        using var player = new Player().InHarbour();
        var (match, map) = SpectatedBattles.MakeRankedMatch(player.Session, player.Server.World.Captains[0]);
        // Shown directly, without a tag or a file. After MapReady the test sends nothing more, so
        // the server must lead home by itself; a LoadMap without arena_info is the harbour.
        player.Session.Get<Replays>().Show(ReplayMap.Create(player.Server, SpectatedBattles.StartRecorded(match, map)));
        player.Get<LoadMap>();
        player.Send(new MapReady());
        Assert.Null(player.Get<LoadMap>().arena_info);
    }

    [Fact]
    public void WhoWatchesSeesEverybodysMedalsAndHearsTheCalls()
    {
        using var player = new Player().InHarbour();
        var battle = StartBattle(player);
        Assert.Equal(ArenaState.State.BATTLE, player.Get<ArenaState>().state);
        // A mate and not the player, because a mate's medal is not told during the battle but must
        // be told in the replay.
        var mate = battle.Match.Fighters.First(fighter => fighter != battle.Player && fighter.Team == battle.Player.Team);
        battle.Match.Medals.Give(mate, "DOUBLE");
        var answer = player.Ask<Emote>(new Emote { action = Emote.Action.FOLLOW, sequence = 7 });
        Assert.NotEqual(battle.Player.Id, answer.sender);
        Assert.DoesNotContain(player.Heard, message => message is AchievementProgress medal && medal.user_id == mate.Id);
        battle.Match.EndNow();
        player.Get<ArenaResult>();
        GoHome(player);
        // Listening starts only after the battle, so what is seen comes from the replay alone.
        var seen = new List<object>();
        player.Connection.RTC.OnMessage += (message, _) => seen.Add(message);
        player.Send(new WatchReplay { battle_tag = battle.Tag });
        Watch(player);
        Assert.Contains(seen.OfType<AchievementProgress>(), medal => medal.user_id == mate.Id);
        // The player's call comes first and the mate's answer second, each once and under its own
        // sender.
        Assert.Equal([(battle.Player.Id, Emote.Action.FOLLOW), (answer.sender, answer.action)], seen.OfType<Emote>().Select(call => (call.sender, call.action)));
    }

    /// <summary>Also by who comes when it should long be over.</summary>
    [Theory]
    [InlineData(20)]
    [InlineData(300)]
    public void ACaptainsBattleCanBeWatched(uint elapsed)
    {
        using var player = new Player().InHarbour();
        player.Send(new ObserveMatch { @params = new ObserveSearchParameters { map_type = MapType.Type.ARENA, user_id = World.FirstCaptainId + 5, time_elapsed = elapsed } });
        var map = player.Get<LoadMap>();
        Assert.Contains(map.arena_info.teams.SelectMany(team => team.players), captain => captain.user_id == World.FirstCaptainId + 5);
        player.Send(new MapReady());
        // Even with 300 elapsed the viewer must arrive while the battle is still being fought, and
        // then see its result.
        Assert.Equal(ArenaState.State.BATTLE, player.Get<ArenaState>().state);
        Assert.NotEmpty(player.Get<ArenaResult>(600).teams);
    }
}
