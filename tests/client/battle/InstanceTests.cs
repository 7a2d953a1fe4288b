/*
 * Loads maps into the client's battle state on a headless loop and checks what follows from them:
 * sides, observed players, premium, message handling and game mode. Map table, account and played
 * map are static and shared, so the constructor swaps in a table of two invented maps and Dispose
 * puts the real one back. The tests that depend on the played map set it themselves before they
 * read it.
 */
using Zorth.Client.Accounts;
using Zorth.Client.Battle.Combat;
using Zorth.Client.Battle.Sim;
using Zorth.Client.Net;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Match;
using Zorth.Rules.Net;
using Zorth.Rules.Tables;
using GameMode = Zorth.Rules.Match.ArenaRulesExtensions.GameMode;

namespace Zorth.Client.Tests;

public sealed class InstanceTests : IDisposable
{
    private readonly HeadlessLoop m_loop = new();
    /// <summary>
    /// Field initialisers run before the constructor's body, so this still catches the real table.
    /// </summary>
    private readonly DataTable<MapRow> m_maps = StaticData.Maps;

    public InstanceTests()
    {
        // Map 1 is the hub and map 2 the arena that Arena() loads; an id outside these two, such
        // as 9, provokes the lookup's exception.
        StaticData.Maps = new DataTable<MapRow>(null);
        StaticData.Maps.Data.AddRange([new MapRow { ID = 1, FileName = "none", Type = MapType.Type.HUB }, new MapRow { ID = 2, FileName = "none", Type = MapType.Type.ARENA }]);
    }

    /// <summary>
    /// xUnit makes a new instance for each test and disposes it afterwards, so the swapped table
    /// lasts for one test.
    /// </summary>
    public void Dispose()
    {
        StaticData.Maps = m_maps;
        Account.Begin();
        m_loop.Dispose();
    }

    /// <summary>
    /// The index in the list is the side's number, with side 0 empty. The argument decides the
    /// role: 7 is Bert on side 2, while 99 is in no list and therefore a spectator.
    /// </summary>
    private static LoadMap Arena(uint self)
    {
        var map = new LoadMap { map_id = 2, self_client_id = self, arena_info = new ArenaInfo() };
        ArenaInfo.Team Side(params ArenaInfo.Player[] players)
        {
            var team = new ArenaInfo.Team();
            team.players.AddRange(players);
            return team;
        }
        map.arena_info.teams.AddRange([
            Side(),
            Side(new ArenaInfo.Player { user_id = 5, name = "Anna", infamy = 10 }, new ArenaInfo.Player { user_id = 0xFFFF8001, name = "Bot", infamy = 99 }),
            Side(new ArenaInfo.Player { user_id = 7, name = "Bert", infamy = 20, tag = "xy12", guild_tag = "SEA" }),
        ]);
        return map;
    }

    [Fact]
    public void AParticipantHasASideAndASpectatorChoosesOne()
    {
        PlayedMap.SetCurrentMap(Arena(7));
        Assert.Equal((false, 2u, 1u, 7u), (PlayedMap.PlayerIsObserver, PlayedMap.PlayerTeam, PlayedMap.EnemyTeam, PlayedMap.PreferredPlayerToObserve));

        PlayedMap.SetCurrentMap(Arena(99));
        // Bert with 20 infamy is chosen over Anna with 10; the bot's 99 doesn't count. The
        // observed side is then his.
        Assert.Equal((true, 2u, 7u), (PlayedMap.PlayerIsObserver, PlayedMap.ObservedTeam, PlayedMap.PreferredPlayerToObserve));

        // The id goes before the name and the name before the tag, each tried when the one before
        // finds nobody. Names and tags match whatever their case, and the result is the player's
        // id with his side.
        Assert.Equal(new(5, 1), PlayedMap.FindPlayerToObserver(5, "Bert", null));
        Assert.Equal(new(5, 1), PlayedMap.FindPlayerToObserver(null, "ANNA", "XY12"));
        Assert.Equal(new(7, 2), PlayedMap.FindPlayerToObserver(55, "nobody", "XY12"));
        // The exception comes before anything is replaced, so the arena loaded earlier is still
        // the current map.
        Assert.Throws<FindSingleException>(() => PlayedMap.SetCurrentMap(new LoadMap { map_id = 9 }));
        Assert.Equal(MapType.Type.ARENA, PlayedMap.MapData!.Type);
    }

    [Fact]
    public void PremiumLastsThroughABattle()
    {
        // An expiry of 1 is long past, yet premium holds while the arena is the current map. Level
        // 2 satisfies a plain question but not one for level 3, and with the hub loaded the same
        // expiry counts again.
        PlayedMap.SetCurrentMap(Arena(7));
        (Account.Current.PremiumExpiresAt, Account.Current.PremiumLevel) = (1, 2);
        Assert.True(Account.Current.IsPremium());
        Assert.False(Account.Current.IsPremium(3));
        PlayedMap.SetCurrentMap(new LoadMap { map_id = 1 });
        Assert.False(Account.Current.IsPremium());
    }

    [Fact]
    public void AnArenaListsItsPlayersAndMessagesForStrangersAreDropped()
    {
        RealtimeConnection.IsMultiThreaded = false;
        // The connection has to exist first: it starts out deferring messages, and setting up the
        // map's components ends that.
        var connection = SceneObject.Create("Connection").AddComponent<RealtimeConnection>();
        connection.DeferMessages = true;
        PlayedMap.SetCurrentMap(Arena(7));
        var instance = SceneObject.Create("Map").AddComponent<InstanceController>();
        instance.Object.AddComponent<SkillController>();
        Assert.False(connection.DeferMessages);
        Assert.Equal("SEA", instance.Players[7].GuildTag);
        Assert.Equal([1u, 1u, 2u], instance.Players.Values.Select(p => p.Team));

        var errors = new List<string>();
        void Note(LogLevel level, string line)
        {
            if (level == LogLevel.Error)
                errors.Add(line);
        }
        // Both conversions of Note give equal delegates, as method and captured variables are the
        // same, so the removal below finds this handler. Log.Written would otherwise keep it
        // beyond the test.
        Log.Written += Note;
        // Every message that the map hears, empty or for somebody it doesn't know.
        foreach (var (type, _) in MessageTypes.Opcodes)
            connection.RTC.Hear(Activator.CreateInstance(type)!, new Frame(3, default));
        // The loop has to run before the log is read, so that messages waiting for a frame are
        // handled too.
        m_loop.Step(5);
        Log.Written -= Note;
        Assert.True(instance.ShowMapReceived);
        // The buff message is the one that may complain, because no skill data came before it; an
        // error from any other handler would lengthen the list.
        Assert.Equal(["OnNewBuff received for player before OnSkillData!\nEffect ID: 0"], errors);
        RealtimeConnection.IsMultiThreaded = true;
    }

    [Fact]
    public void TheModeFollowsFromTheRules()
    {
        ArenaRules Rules(Action<ArenaRules> fill)
        {
            var rules = new ArenaRules();
            fill(rules);
            return rules;
        }
        Assert.Equal(GameMode.TEAM_ELIMINATION, ((ArenaRules?)null).GuessGameMode());
        // Missing rules and empty rules both count as elimination.
        Assert.Equal(GameMode.TEAM_ELIMINATION, new ArenaRules().GuessGameMode());
        Assert.Equal(GameMode.CAPTURE_THE_FLAG, Rules(r => r.capture_the_flag = true).GuessGameMode());
        Assert.Equal(GameMode.TEAM_DEATHMATCH, Rules(r => (r.respawns, r.time_limit) = (true, 300)).GuessGameMode());
        Assert.Equal(GameMode.POINT_CONTROL, Rules(r => (r.respawns, r.retain_capture, r.break_capture) = (true, true, false)).GuessGameMode());
        // Leaving break_capture unset differs from setting it to false: without the explicit false
        // the same rules match no mode, and the name becomes MT_ERROR.
        Assert.Equal("MT_ERROR", Rules(r => (r.respawns, r.retain_capture) = (true, true)).GetGameModeName());
        Assert.True(((ArenaRules?)null).Capture());
        Assert.False(Rules(r => r.capture = false).Capture());
        Assert.Equal(4, ((ArenaRules?)null).Rewards().Count);
    }
}
