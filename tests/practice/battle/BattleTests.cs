using Zorth.Battle;
using Zorth.Data;
using Zorth.Proto;
using Phase = Zorth.Proto.ArenaState.State;

namespace Zorth.Practice.Tests;

/// <summary>Battles as a client without screens hears them.</summary>
public class BattleTests
{
    private static BattleMap Join(Player player, uint? eventId)
    {
        var join = new JoinMatchmaking();
        if (eventId is { } id)
            join.event_id = id;
        player.Send(join);
        player.Get<MatchmakingStats>();
        var map = player.Get<LoadMap>();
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
        var result = player.Get<ArenaResult>(400);
        Assert.Equal(5, result.teams[1].players.Count);
        Assert.True(player.Session.Get<Wallet>()[ResourceType.Type.SC_ITEM] > gold);
        player.Send(new LeaveMatch());
        Assert.Null(player.Get<LoadMap>().arena_info);
    }

    [Fact]
    public void SidesHaveAScoreWhereTheServerCounts()
    {
        foreach (var (rules, counts) in new[] { (BattleRules.Casual, false), (BattleRules.Deathmatch, true), (BattleRules.CaptureTheFlag, true) })
        {
            using var player = new Player().InHarbour();
            player.Session.Travel(new BattleMap(player.Session, player.Session.Get<Matchmaking>().MapsFor(rules)[0], rules, null));
            Assert.Equal(counts, player.Get<LoadMap>().arena_info!.teams[1].scoreSpecified);
        }
    }

    [Fact]
    public void WhoIsOutOfAFreeForAllSeesEverybody()
    {
        using var player = new Player().InHarbour();
        var rules = BattleRules.FreeForAll;
        var battle = new BattleMap(player.Session, player.Session.Get<Matchmaking>().MapsFor(rules)[0], rules, null);
        player.Session.Travel(battle);
        player.Session.Server.Add(battle);
        player.Get<LoadMap>();
        player.Send(new MapReady());
        player.Get<ShowMap>();
        player.Run(8);
        var own = battle.Match.Fighters.Single(fighter => fighter.Bot == null);
        Assert.Contains(battle.Match.Fighters, fighter => !battle.Match.Sees(own.Team, fighter));
        battle.Match.Damage(own, null, null, 1e6f);
        player.Run(1);
        Assert.All(battle.Match.Fighters, fighter => Assert.True(battle.Match.Sees(own.Team, fighter)));
    }

    [Fact]
    public void WhatTheClientNeedsFirstComesFirst()
    {
        using var player = new Player().InHarbour();
        Join(player, null);
        player.Run(1);
        var types = player.Heard.Select(m => m.GetType()).ToList();
        Type[] order = [typeof(Self), typeof(ShipStatsData), typeof(NewBoat), typeof(SkillData), typeof(ArenaState), typeof(ShowMap)];
        Assert.Equal(order, order.OrderBy(types.IndexOf));
        Assert.True(types.LastIndexOf(typeof(NewBoat)) < types.IndexOf(typeof(ArenaState)));
        // Everybody's skills are known before anybody fires.
        Assert.Equal(10, player.Heard.OfType<SkillData>().Select(s => s.player_id).Distinct().Count());
    }

    [Fact]
    public void WhoeverCheatsHearsTheTruth()
    {
        using var player = new Player().InHarbour();
        var battle = Join(player, Events.CasualId);
        player.Run(8);
        var me = battle.Player;
        var gun = me.Skills[0];
        ItemActivate Shot(uint number, float aside = 0)
        {
            var place = me.Ship!.State.Position;
            return new ItemActivate
            {
                skill_index = 0,
                timestamp = battle.Match.Frame,
                position = new Vector3 { x = place.X + aside, y = 0.4f, z = place.Z },
                velocity = new Vector3 { x = gun.Speed, y = 1 },
                gravity = -2,
                userdata = number,
            };
        }

        Assert.Equal(1u, player.Ask<ItemActivationSequence>(Shot(1)).user_data);
        // Too soon, then from elsewhere.
        var fired = gun.ReadyAt;
        Assert.Equal(fired, player.Ask<CooldownChanged>(Shot(2)).cooldown_end);
        player.Run(4);
        player.Ask<CooldownChanged>(Shot(3, aside: 20));
        Assert.Equal(fired, gun.ReadyAt);

        // Half as fast again as the ship goes.
        var state = me.Ship!.State;
        var speed = me.Ship.Stats.Speed * 1.5f;
        player.Heard.Clear();
        for (var i = 1; i < 150 && !player.Heard.OfType<PhysUpdate>().Any(); i++)
        {
            var way = state.MovementVector * (speed * i / 30);
            player.Send(new PhysUpdate
            {
                position = new Vector3 { x = state.Position.X + way.X, z = state.Position.Z + way.Z },
                orientation = state.Orientation,
                velocity = new Vector3 { x = state.MovementVector.X * speed, z = state.MovementVector.Z * speed },
            }, Channel.Semantic.Physics);
            player.Run(1 / 30.0);
        }
        Assert.Contains(player.Heard, message => message is PhysUpdate { timestampSpecified: true });
    }

    [Fact]
    public void WhoLeavesASunkShipStillHearsTheResult()
    {
        using var player = new Player().InHarbour();
        var battle = Join(player, null);
        player.Run(8);
        battle.Match.Damage(battle.Player, null, null, 99999);
        player.Get<ShipDeath>();
        player.Send(new LeaveMatch());
        player.Get<LoadMap>();
        player.Send(new MapReady());
        var news = player.Get<BattleFinished>(400);
        Assert.Contains(news.resources, r => r is { type: ResourceType.Type.SC_ITEM, amount: > 0 });
        var entry = Assert.Single(player.Ask<BattleHistory>(new GetBattleHistory()).entries);
        Assert.Equal(news.team_scores[0] > news.team_scores[1], entry.result == BattleHistory.Entry.Result.WIN);
        Assert.Equal(10, player.Ask<BattleInfo>(new GetBattleInfo { battle_id = entry.battle_id }).participants.Count);
        Assert.Empty(player.Ask<BattleHistory>(new GetBattleHistory { page = 1 }).entries);
    }
}
