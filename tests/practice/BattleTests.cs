/*
 * Queues a practice player for a battle, confirms the loaded map and then reads the messages and
 * the server's own match side by side. One test follows a casual match from its first phase to the
 * pay and back to the harbour, the other checks the order in which a battle introduces itself.
 */
using Zorth.Battle;
using Zorth.Data;
using Zorth.Proto;
using Phase = Zorth.Proto.ArenaState.State;

namespace Zorth.Practice.Tests;

/// <summary>Battles as a client without screens hears them.</summary>
public class BattleTests
{
    /// <summary>
    /// With eventId null the field stays unset, so the request names no event at all instead of
    /// event 0.
    /// </summary>
    private static BattleMap Join(Player player, uint? eventId)
    {
        var join = new JoinMatchmaking();
        if (eventId is { } id)
            join.event_id = id;
        player.Send(join);
        player.Get<MatchmakingStats>();
        var map = player.Get<LoadMap>();
        // The entry at index 0 is no fighting side: three entries are that one and two teams of
        // five, hence Skip(1) here and teams[1] in the result.
        Assert.Equal(3, map.arena_info!.teams.Count);
        Assert.All(map.arena_info.teams.Skip(1), team => Assert.Equal(5, team.players.Count));
        player.Send(new MapReady());
        return (BattleMap)player.Session.Map!;
    }

    [Fact]
    public void ACasualBattleRunsFromTheQueueToItsPay()
    {
        using var player = new Player().InHarbour();
        var battle = Join(player, Events.CasualId);
        var gold = player.Session.Get<Wallet>()[ResourceType.Type.SC_ITEM];
        player.Get<ShowMap>();
        Assert.Equal(Phase.PRE_BATTLE, battle.Match.Phase);
        player.Run(8);
        Assert.Equal(Phase.BATTLE, battle.Match.Phase);
        // The wait is widened to 400 because the whole match has to be fought before its result is
        // sent.
        var result = player.Get<ArenaResult>(400);
        Assert.Equal(5, result.teams[1].players.Count);
        Assert.True(player.Session.Get<Wallet>()[ResourceType.Type.SC_ITEM] > gold);
        player.Send(new LeaveMatch());
        Assert.Null(player.Get<LoadMap>().arena_info);
    }

    [Fact]
    public void WhatTheClientNeedsFirstComesFirst()
    {
        using var player = new Player().InHarbour();
        Join(player, null);
        player.Run(1);
        var types = player.Heard.Select(m => m.GetType()).ToList();
        Type[] order = [typeof(Self), typeof(ShipStatsData), typeof(NewBoat), typeof(SkillData), typeof(ArenaState), typeof(ShowMap)];
        // Sorting by the place where a type was first heard must give the list back unchanged.
        Assert.Equal(order, order.OrderBy(types.IndexOf));
        Assert.True(types.LastIndexOf(typeof(NewBoat)) < types.IndexOf(typeof(ArenaState)));
        // Everybody's skills are known before anybody fires.
        Assert.Equal(10, player.Heard.OfType<SkillData>().Select(s => s.player_id).Distinct().Count());
    }
}
