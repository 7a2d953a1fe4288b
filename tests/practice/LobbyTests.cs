/*
 * Checks the life of a custom battle's room, from invitation and choice of map through fighting,
 * watching and coming home to its end. A battle starts once a map is chosen and the host is ready;
 * each LoadMap must then be answered with MapReady before the map is shown. The tests follow this
 * by waiting for one message after another, so the order of sending and waiting is part of what
 * they check. Some reach into the running match to end it early, or into the session to play a
 * host's invitation.
 */
using Zorth.Data;
using Zorth.Proto;
using State = Zorth.Proto.LobbyMember.State;

namespace Zorth.Practice.Tests;

/// <summary>The rooms of custom battles, and the captains who come to them.</summary>
public sealed class LobbyTests
{
    /// <summary>
    /// Picks a captain who is online and won't be away in twenty minutes either, as the tests wait
    /// for their answers. Whoever draws 0.8 or more for "company" today is passed over. First
    /// throws if nobody is left.
    /// </summary>
    private static WorldCaptain SomebodyOnline(Player player) => player.Server.World.OnlineCaptains.First(captain => captain.ActivityAt(player.Server.World.Now.AddMinutes(20)) != CaptainActivity.Away
        && captain.RandomValue("company", GameDates.DayOf(player.Server.World.Now)) < 0.8f);

    [Fact]
    public void CaptainsComeToARoomAndFightOnTheirSides()
    {
        using var player = new Player().InHarbour();
        var room = player.Ask<Lobby>(new LobbyCreate());
        var me = Assert.Single(room.players).info.id;
        Assert.Equal(me, room.creator.id);
        var guest = SomebodyOnline(player);
        player.Send(new LobbySendInvite { lobby_id = room.lobby_id, user_id = guest.Id, team = 2 });
        Assert.Equal((guest.Name, State.InvitePending), (player.Get<LobbyInvite>().invitee.info.name, State.InvitePending));
        // The guest accepts and gets ready unprompted, on the side named in the invitation.
        Assert.Equal((guest.Id, 2u), (player.Get<LobbyAccept>(20).player.info.id, 2u));
        Assert.True(player.Get<LobbyReady>(20).is_ready);

        player.Send(new LobbySelectMap { lobby_id = room.lobby_id, map_id = 5 });
        player.Send(new LobbyReady { lobby_id = room.lobby_id, is_ready = true });
        Assert.True(player.Get<LobbyOngoingStatus>().is_game_ongoing);
        var map = player.Get<LoadMap>();
        Assert.Equal((5u, Data.MatchType.Type.CUSTOM), (map.map_id, map.arena_info.arena_rules.match_type));
        // Team 0 has no fighters. Only two people are in the room, so the other eight places are
        // filled up by the server.
        Assert.Equal([0, 5, 5], map.arena_info.teams.Select(team => team.players.Count));
        Assert.Contains(map.arena_info.teams[1].players, fighter => fighter.user_id == me);
        Assert.Contains(map.arena_info.teams[2].players, fighter => fighter.user_id == guest.Id);

        player.Send(new MapReady());
        player.Get<ShowMap>();
        // Who comes home early hears that the others fight on, can watch them, and waits for the next one.
        Assert.True(ComeHome(player).is_game_ongoing);
        player.Send(new LobbyObserveOngoing { lobby_id = room.lobby_id });
        map = player.Get<LoadMap>();
        // A watcher gets the same kind of LoadMap as a fighter, but stands in none of its teams.
        Assert.DoesNotContain(map.arena_info.teams.SelectMany(team => team.players), fighter => fighter.user_id == map.self_client_id);
        player.Send(new MapReady());
        player.Get<ShowMap>();
        var again = ComeHome(player);
        // The host's readiness doesn't outlast the start of a battle and has to be declared anew
        // for the next one.
        Assert.Equal((room.lobby_id, true, State.NotReady), (again.lobby_id, again.is_game_ongoing, again.players.Find(member => member.info.id == me)!.state));
        // Sent while the others still fight. The old battle's end is heard first, then the next
        // one begins without another request.
        player.Send(new LobbyReady { lobby_id = room.lobby_id, is_ready = true });
        Assert.False(player.Get<LobbyOngoingStatus>(400).is_game_ongoing);
        Assert.True(player.Get<LobbyOngoingStatus>(40).is_game_ongoing);
        // Custom battles don't count among the casual matches.
        Assert.Equal(0u, player.Server.Account.Get<ProfileState>().CasualMatches);
    }

    private static Lobby ComeHome(Player player)
    {
        // What is in Heard from here on came after leaving.
        player.Heard.Clear();
        player.Send(new LeaveMatch());
        // This map is the harbour; the room is only sent once it has been reported ready.
        player.Get<LoadMap>();
        player.Send(new MapReady());
        return player.Get<Lobby>();
    }

    private static (Lobby Room, Match Battle) BeginOwnBattle(Player player)
    {
        var room = player.Ask<Lobby>(new LobbyCreate());
        player.Send(new LobbySelectMap { lobby_id = room.lobby_id, map_id = 5 });
        player.Send(new LobbyReady { lobby_id = room.lobby_id, is_ready = true });
        player.Get<LoadMap>();
        player.Send(new MapReady());
        player.Get<ShowMap>();
        // The cast holds only while the player is on the battle's map, hence the wait for ShowMap.
        // The match itself can still be used after the player has left it.
        return (room, ((BattleMap)player.Session.Map!).Match);
    }

    [Fact]
    public void WhoLeavesABattleAndWatchesItsRestSeesTheResults()
    {
        using var player = new Player().InHarbour();
        var (room, battle) = BeginOwnBattle(player);
        player.Run(12);
        ComeHome(player);
        player.Send(new LobbyObserveOngoing { lobby_id = room.lobby_id });
        player.Get<LoadMap>();
        player.Send(new MapReady());
        player.Get<ShowMap>();
        // ToList fixes the selection before anyone is hit, so changes to the fighters can't
        // disturb the loop. With team 2 gone, team 1 wins.
        foreach (var fighter in battle.Fighters.Where(fighter => fighter.Team == 2).ToList())
            battle.Damage(fighter, null, null, 1e6f);
        Assert.Equal(1u, player.Get<ArenaResult>(5).winning_team);
        // Both states must come in this order, after the result.
        Assert.Equal(ArenaState.State.BATTLE_END, player.Get<ArenaState>().state);
        Assert.Equal(ArenaState.State.POST_BATTLE, player.Get<ArenaState>().state);
        // The page stays until it is left.
        player.Run(20);
        // The LoadMap that led to watching has been fetched by Get and mustn't remain in Heard, or
        // this would fail.
        Assert.DoesNotContain(player.Heard, message => message is LoadMap);
        Assert.False(ComeHome(player).is_game_ongoing);
    }

    /// <summary>One look at "Custom" isn't a room for every harbour to come.</summary>
    [Fact]
    public void ARoomInWhichTheHostIsAloneComesBackFromItsOwnBattleOnly()
    {
        using var player = new Player().InHarbour();
        var (room, battle) = BeginOwnBattle(player);
        player.Run(20);
        foreach (var enemy in battle.Fighters.Where(fighter => fighter.Team == 2).ToList())
            battle.Damage(enemy, null, null, 1e6f);
        // The match needs to run on before it notices that one side is gone.
        player.Run(1);
        Assert.True(battle.IsOver);
        // The room returns with its number and chosen map. The pattern with var matches even null;
        // it only gives the answer a name, so that ComeHome runs once.
        Assert.Equal((room.lobby_id, 5u, false), ComeHome(player) is var again ? (again.lobby_id, again.map_id, again.is_game_ongoing) : default);
        player.Heard.Clear();
        // A way into the harbour that doesn't start from the room's battle. No room is sent this
        // time, and creating one gives a new number.
        player.Session.MoveToMap(new HubMap(player.Server));
        player.Send(new MapReady());
        player.Get<ShowMap>();
        Assert.Empty(player.Heard.OfType<Lobby>());
        Assert.NotEqual(room.lobby_id, player.Ask<Lobby>(new LobbyCreate()).lobby_id);
    }

    [Fact]
    public void WhatARoomCannotHoldIsRefused()
    {
        using var player = new Player().InHarbour();
        var room = player.Ask<Lobby>(new LobbyCreate());
        // Refusals here are answered with the room as it still is: one player, no map chosen, the
        // host in team 1.
        Assert.Single(player.Ask<Lobby>(new LobbySendInvite { lobby_id = room.lobby_id, user_id = 77, team = 1 }).players);
        Assert.False(player.Ask<Lobby>(new LobbySelectMap { lobby_id = room.lobby_id, map_id = 20 }).map_idSpecified);
        Assert.Equal(1u, player.Ask<Lobby>(new LobbySetPlayerTeam { lobby_id = room.lobby_id, user_id = room.creator.id, team = 9 }).players[0].team);
        var rules = new ArenaRules { match_type = Data.MatchType.Type.RANKED, time_limit = 1 };
        // The answer carries the room's own time limit, not the 1 that was asked for.
        Assert.Equal(room.rules.time_limit, player.Ask<LobbyGameMode>(new LobbyGameMode { lobby_id = room.lobby_id, rules = rules }).rules.time_limit);
        Assert.False(player.Ask<LobbyOngoingStatus>(new LobbyObserveOngoing { lobby_id = room.lobby_id }).is_game_ongoing);
        Assert.Equal(room.lobby_id, player.Ask<LobbyDisband>(new LobbyDisband { lobby_id = room.lobby_id }).lobby_id);
        // A disbanded room isn't handed out again.
        Assert.NotEqual(room.lobby_id, player.Ask<Lobby>(new LobbyCreate()).lobby_id);
    }

    [Fact]
    public void AGuestWatchesTheBattleThatRunsAndFightsInTheNext()
    {
        using var player = new Player().InHarbour();
        var host = SomebodyOnline(player);
        // The invitation is made on the server, as if the host's battle had already begun.
        var id = player.Session.Get<Lobbies>().ReceiveInvitation(host, isRunning: true);
        Assert.Equal(host.Id, player.Get<LobbyInvite>().sender.id);
        var room = player.Ask<Lobby>(new LobbyAccept { lobby_id = id });
        Assert.Equal((host.Id, true), (room.creator.id, room.is_game_ongoing));
        var me = room.players.Find(member => member.info.id == player.Server.Account.Get<ProfileState>().UserId)!;
        // Team 0 means no side yet. The guest is given one only after the running battle has
        // ended, as the last line checks.
        Assert.Equal(0u, me.team);

        player.Run(20);
        player.Send(new LobbyObserveOngoing { lobby_id = id });
        var map = player.Get<LoadMap>();
        Assert.DoesNotContain(map.arena_info.teams.SelectMany(team => team.players), fighter => fighter.user_id == map.self_client_id);
        player.Send(new MapReady());
        // The watcher arrives in the middle, so the first state heard is BATTLE.
        Assert.Equal(ArenaState.State.BATTLE, player.Get<ArenaState>().state);
        player.Send(new LeaveMatch());
        player.Get<LoadMap>();
        player.Send(new MapReady());
        Assert.True(player.Get<Lobby>().is_game_ongoing);
        Assert.False(player.Get<LobbyOngoingStatus>(400).is_game_ongoing);
        Assert.NotEqual(0u, player.Get<LobbySetPlayerTeam>().team);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void WhoHasNoCompanyIsAskedAlong(bool hasRoom)
    {
        using var player = new Player().InHarbour();
        player.Session.Account.Get<ProfileState>().Xp = 400_000;
        player.Server.World.Guilds.Join(player.Session.Account.Get<ProfileState>().UserId, player.Server.World.Guilds.Find(100)!);
        if (hasRoom)
            player.Ask<Lobby>(new LobbyCreate());
        // Each round skips 20 seconds and then runs briefly so that messages can arrive. At most
        // 400 rounds make 8000 seconds, some 133 minutes, and the first invitation ends the
        // search.
        for (var tries = 0; tries < 400 && !player.Heard.Exists(message => message is LobbyInvite); tries++)
        {
            player.Skip(TimeSpan.FromSeconds(20));
            player.Run(0.6);
        }
        Assert.Contains(player.Heard, message => message is LobbyInvite);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void ARoomWithGuestsWaitsForItsHostForAWhile(bool hasGuest)
    {
        // The new Guid keeps the two cases from sharing an account.
        var file = Path.Combine(Path.GetTempPath(), $"gullwake-lobby-{Guid.NewGuid():N}.json");
        try
        {
            ulong id;
            // The first player is disposed at the end of this block, before the second opens the
            // same file. Only the number of the room is carried over.
            using (var player = new Player(file).InHarbour())
            {
                id = player.Ask<Lobby>(new LobbyCreate()).lobby_id;
                // It is enough that the guest has been invited; the test doesn't wait for an
                // answer.
                if (hasGuest)
                    player.Ask<LobbyInvite>(new LobbySendInvite { lobby_id = id, user_id = SomebodyOnline(player).Id, team = 2 });
            }
            // With a guest, exactly one room is sent on arrival, without being asked for. Without
            // one, none comes.
            using (var player = new Player(file).InHarbour())
                Assert.Equal(hasGuest ? [id] : [], player.Heard.OfType<Lobby>().Select(room => room.lobby_id));
        }
        finally
        {
            File.Delete(file);
        }
    }
}
