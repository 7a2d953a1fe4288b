/*
 * Plays whole battles through a scripted Player and checks the messages it hears against the state
 * held by its session and server. Tests that queue use Join, which returns once MapReady is sent;
 * Run then carries time past the opening phase, which is over after 8 seconds, and Damage or Place
 * on the Match forces an outcome quickly. Other tests build a BattleMap themselves to fix the
 * rules and the map. Order matters: balances are read before the battle that changes them, and
 * infamy is set before the queue picks opponents by it.
 */
using Zorth.Data;
using Zorth.Proto;
using Phase = Zorth.Proto.ArenaState.State;

namespace Zorth.Practice.Tests;

/// <summary>Battles as a client without screens hears them.</summary>
public class BattleTests
{
    /// <summary>
    /// Stops right after MapReady, so callers still find the opening phase and have to run time
    /// before anyone fights. A null eventId leaves event_id unset, which gives a ranked battle.
    /// </summary>
    private static BattleMap Join(Player player, uint? eventId)
    {
        var join = new JoinMatchmaking();
        if (eventId is { } id)
            join.event_id = id;
        player.Send(join);
        player.Get<MatchmakingStats>();
        var map = player.Get<LoadMap>();
        // Index 0 isn't one of the two sides, so Skip(1) leaves it out and counts five captains in
        // each of teams 1 and 2.
        Assert.Equal(3, map.arena_info!.teams.Count);
        Assert.All(map.arena_info.teams.Skip(1), team => Assert.Equal(5, team.players.Count));
        // Who watches the battle sees this of each captain; a newcomer has neither infamy nor league.
        Assert.All(map.arena_info.teams.SelectMany(team => team.players).Where(captain => captain.user_id >= World.FirstCaptainId), captain =>
            Assert.True(captain is { captain_level: > 0, country: > 0, border: > 0, infamySpecified: true }));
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
        // The player does nothing, so the bots have to bring the battle to its end in the 400
        // seconds allowed.
        var result = player.Get<ArenaResult>(400);
        Assert.Equal(5, result.teams[1].players.Count);
        Assert.True(player.Session.Get<Wallet>()[ResourceType.Type.SC_ITEM] > gold);
        player.Send(new LeaveMatch());
        // The harbour loads without arena_info, which tells its LoadMap from that of a battle.
        Assert.Null(player.Get<LoadMap>().arena_info);
    }

    [Fact]
    public void SidesHaveAScoreWhereTheServerCounts()
    {
        foreach (var (rules, counts) in new[] { (BattleRules.Casual, false), (BattleRules.Deathmatch, true), (BattleRules.CaptureTheFlag, true) })
        {
            using var player = new Player().InHarbour();
            player.Session.MoveToMap(new BattleMap(player.Session, player.Session.Get<Events>().MapsFor(rules)[0], rules, null));
            // scoreSpecified tells a score that was never sent from a score of zero.
            Assert.Equal(counts, player.Get<LoadMap>().arena_info!.teams[1].scoreSpecified);
        }
    }

    [Fact]
    public void EachMapIsSeenFromAllItsEnds()
    {
        using var player = new Player().InHarbour();
        foreach (var (rules, ends) in new[] { (BattleRules.Ranked, 2), (BattleRules.FreeForAll, 3) })
        {
            var row = player.Session.Get<Events>().MapsFor(rules)[0];
            // Each new BattleMap places the player anew. The twelve are built when Count runs
            // through the query; Ranked must show at least two distinct places and FreeForAll
            // three, while 12 is merely the number of tries.
            var seen = Enumerable.Range(0, 12).Select(_ => new BattleMap(player.Session, row, rules).Player.Ship!.State.Position).Distinct();
            Assert.InRange(seen.Count(), ends, 12);
        }
    }

    [Fact]
    public void WhoIsOutOfAFreeForAllSeesEverybody()
    {
        using var player = new Player().InHarbour();
        var rules = BattleRules.FreeForAll;
        var battle = new BattleMap(player.Session, player.Session.Get<Events>().MapsFor(rules)[0], rules, null);
        player.Session.MoveToMap(battle);
        // This battle didn't come from the queue, so the test hands it to the server itself before
        // time runs.
        player.Session.Server.Add(battle);
        player.Get<LoadMap>();
        player.Send(new MapReady());
        player.Get<ShowMap>();
        player.Run(8);
        // The player's fighter is the one without a bot. Somebody has to be hidden from its team
        // at first, or the check after the sinking would prove nothing.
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
        // Sorts the types by where each is first heard, which leaves the list as it is if those
        // places ascend. A type that wasn't heard has index -1 and would move to the front.
        Assert.Equal(order, order.OrderBy(types.IndexOf));
        // One boat in time isn't enough: even the last NewBoat has to come before the first
        // ArenaState.
        Assert.True(types.LastIndexOf(typeof(NewBoat)) < types.IndexOf(typeof(ArenaState)));
        // Everybody's skills are known before anybody fires.
        Assert.Equal(10, player.Heard.OfType<SkillData>().Select(s => s.player_id).Distinct().Count());
        // Nothing of combat is heard in the opening phase; the Get below waits for the message
        // that fighting has begun.
        Assert.Empty(player.Heard.OfType<CombatState>());
        Assert.True(player.Get<CombatState>().state);
    }

    [Fact]
    public void WhoeverCheatsHearsTheTruth()
    {
        using var player = new Player().InHarbour();
        var battle = Join(player, Events.CasualId);
        player.Run(8);
        var me = battle.Player;
        var gun = me.Skills[0];
        // Builds a shot fired in the current frame from the ship's own place; aside shifts it
        // along x to make it a lie. userdata comes back in the answer and tells which shot was
        // accepted.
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
        // The refusal carries the server's own ReadyAt, so the client can set its cooldown right.
        Assert.Equal(fired, player.Ask<CooldownChanged>(Shot(2)).cooldown_end);
        player.Run(4);
        player.Ask<CooldownChanged>(Shot(3, aside: 20));
        // ReadyAt is still that of the first shot, so a refused one costs no cooldown.
        Assert.Equal(fired, gun.ReadyAt);

        // Half as fast again as the ship goes.
        var state = me.Ship!.State;
        var speed = me.Ship.Stats.Speed * 1.5f;
        player.Heard.Clear();
        // Claims go on from the fixed start at one and a half times the ship's speed: after 30
        // steps, one second, the claimed place is 1.5 times Stats.Speed away. The loop stops at
        // the first correction or after 149 steps, just under five seconds.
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
        // The claims above leave the timestamp unset, so a PhysUpdate that has one is the server's
        // word.
        Assert.Contains(player.Heard, message => message is PhysUpdate { timestampSpecified: true });
    }

    [Fact]
    public void WhoLeavesASunkShipStillHearsTheResult()
    {
        using var player = new Player();
        // No new level makes the harbour be told all anew.
        var me = player.Server.Account.Get<ProfileState>();
        (me.Infamy, me.Xp, player.Server.Account.Get<CaptainLevelState>().PaidLevel) = (50, 400_000, 30);
        player.InHarbour();
        var battle = Join(player, null);
        player.Run(8);
        battle.Match.Damage(battle.Player, null, null, 99999);
        player.Get<ShipDeath>();
        player.Send(new LeaveMatch());
        player.Get<LoadMap>();
        player.Send(new MapReady());
        var news = player.Get<BattleFinished>(400);
        Assert.Contains(news.resources, r => r is { type: ResourceType.Type.SC_ITEM, amount: > 0 });
        // An open log asks anew, and the harbour follows.
        player.Get<ReloadBattleHistory>();
        Assert.Equal(me.Infamy, player.Get<Infamy>().value);
        var entry = Assert.Single(player.Ask<BattleHistory>(new GetBattleHistory()).entries);
        // The player's side comes first in team_scores, so a higher first number has to agree with
        // WIN in the log.
        Assert.Equal(news.team_scores[0] > news.team_scores[1], entry.result == BattleHistory.Entry.Result.WIN);
        var fighters = player.Ask<BattleInfo>(new GetBattleInfo { battle_id = entry.battle_id }).participants;
        Assert.Equal(10, fighters.Count);
        Assert.Contains(fighters, fighter => fighter.tokens > 0);
        // Pages count from zero: the single entry is on the default page, and page 1 is already
        // empty.
        Assert.Empty(player.Ask<BattleHistory>(new GetBattleHistory { page = 1 }).entries);
    }

    /// <summary>The news says who has won by numbers only, and none of them is made up.</summary>
    [Theory]
    [InlineData(true, 100, 0)]
    [InlineData(false, 0, 100)]
    public void ABattleLeftEarlyThatTheRingDecidesTellsTheRingsPerCent(bool isWon, uint own, uint other)
    {
        using var player = new Player().InHarbour();
        var battle = Join(player, null);
        player.Run(8);
        // Without bots nobody acts, so the outcome hangs on the blows dealt here.
        foreach (var fighter in battle.Match.Fighters)
            fighter.Bot = null;
        // One ship falls on each side, credited to an opponent, so neither side leads by kills and
        // the ring has to decide.
        battle.Match.Damage(battle.Player, battle.Match.Enemies(battle.Player).First(), null, 99999);
        battle.Match.Damage(battle.Match.Enemies(battle.Player).First(), battle.Match.Fighters.Last(f => f.Team == battle.Player.Team), null, 99999);
        var ring = battle.Match.Map.Rings[0].Place;
        // The condition reads as (same side as the player) == isWon: true picks the last ship of
        // the player's side, false the last enemy. The ring's place is flat, so its Y becomes z in
        // the world.
        battle.Match.Fighters.Last(f => f.Team == battle.Player.Team == isWon).Ship!.Place(new System.Numerics.Vector3(ring.X, 0, ring.Y), 0, battle.Match.Frame);
        player.Send(new LeaveMatch());
        player.Get<LoadMap>();
        player.Send(new MapReady());
        Assert.Equal([own, other], player.Get<BattleFinished>(400).team_scores);
    }

    /// <summary>The crew fights on, and its pay waits in the harbour, also on a server that was started anew.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void ALostConnectionCostsNobodyTheBattle(bool serverRestarts)
    {
        // GetTempFileName creates an empty file, which is deleted so that just an unused path
        // remains for the account.
        var file = Path.GetTempFileName();
        File.Delete(file);
        // There is no using here, because a restart replaces the player; the finally block
        // disposes of whichever is current.
        var player = new Player(file).InHarbour();
        try
        {
            player.Server.Account.Get<ProfileState>().Infamy = 50;
            var info = Join(player, null);
            var gold = player.Session.Get<Wallet>()[ResourceType.Type.SC_ITEM];
            player.Run(8);
            Assert.True(info.Player.IsAfloat);
            if (serverRestarts)
            {
                player.Dispose();
                player = new Player(file);
            }
            player.InHarbour();
            var news = player.Get<BattleFinished>(400);
            // A server that ends takes the battle as it stands.
            Assert.Equal(serverRestarts, news.infamy_delta == 0);
            var paid = Assert.Single(news.resources, r => r.type == ResourceType.Type.SC_ITEM).amount;
            // A new captain's level may pay too.
            Assert.True(paid > 0 && player.Session.Get<Wallet>()[ResourceType.Type.SC_ITEM] >= gold + paid);
            Assert.Single(player.Ask<BattleHistory>(new GetBattleHistory()).entries);
            player.Heard.Clear();
            player.InHarbour().Run(1);
            Assert.DoesNotContain(player.Heard, m => m is BattleFinished);

            // While a crew is out there alone, no second one fights for the captain.
            for (var i = 0; i < 3; i++)
            {
                Join(player, null);
                player.Run(1);
                player.InHarbour();
            }
            player.Run(400);
            // With the server kept running, three joins add one battle to the log and not three;
            // after a restart the count stays at one.
            Assert.Equal(serverRestarts ? 1 : 2, player.Ask<BattleHistory>(new GetBattleHistory()).entries.Count);
        }
        finally
        {
            player.Dispose();
            File.Delete(file);
        }
    }

    /// <summary>Captains meet others of their league, and it adds to their pay.</summary>
    [Fact]
    public void ARankedBattleIsPaidByTheLeague()
    {
        // Wins one ranked battle at the given infamy and returns the gold with the whole result.
        // At 90 all fighters must lie between -60 and 240, at 1500 between 1350 and 1650.
        static (uint Gold, ArenaResult Result) Fight(uint infamy)
        {
            using var player = new Player().InHarbour();
            player.Session.Account.Get<ProfileState>().Infamy = infamy;
            var battle = Join(player, null);
            Assert.All(battle.Match.Fighters, f => Assert.InRange((int)f.Infamy!, (int)infamy - 150, (int)infamy + 150));
            player.Run(8);
            foreach (var enemy in battle.Match.Enemies(battle.Player).ToList())
                battle.Match.Damage(enemy, null, null, 99999);
            // The next battle may begin without a visit to the harbour.
            var balances = player.Get<Resources>(30);
            // types and total_amounts run in parallel, so the index of a type is also that of its
            // balance.
            Assert.Equal(player.Session.Get<Wallet>()[ResourceType.Type.SC_ITEM], balances.total_amounts[balances.types.IndexOf(ResourceType.Type.SC_ITEM)]);
            Assert.Equal(infamy + 15, player.Get<Infamy>(1).value);
            var result = player.Get<ArenaResult>(1);
            Assert.Equal(infamy + 15, player.Session.Account.Get<ProfileState>().Infamy);
            return (result.rewards.Find(r => r.resource_id == ResourceType.Type.SC_ITEM)!.amount, result);
        }

        var (plain, _) = Fight(90);
        var (golden, result) = Fight(1500);
        // The higher league pays 1.4 times as much, for example 70 instead of 50; the tolerance of
        // 1 allows for rounding to whole amounts.
        Assert.Equal(plain * 1.4f, golden, 1f);
        // The sides are 1 and 2, so 3 minus the winner is the loser.
        Assert.All(result.teams[3 - (int)result.winning_team].players, p => Assert.True(p.new_infamy < p.old_infamy));
        Assert.All(result.teams[(int)result.winning_team].players, p => Assert.True(p.tokens >= 2));
    }
}
