/*
 * Plays battles from the harbour to the result and back over a network with loss and delay. Begin
 * gives a journey that stands in the harbour; a test then gets into a battle, by matchmaking or by
 * moving the session to a map of its own, and hands over to SeeItThrough. That method waits for
 * the result, checks that neither errors nor stray messages were logged, and leaves the match.
 * What a test wants to observe has to be hooked up before that call.
 */
using Zorth.Client.Battle.Combat;
using Zorth.Client.Battle.Sim;
using Zorth.Client.Net;
using Zorth.Client.Startup;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Practice;
using Zorth.Proto;
using Zorth.Rules.Maps;
using Zorth.Rules.Tables;

namespace Zorth.Journeys;

/// <summary>Whole battles, from the harbour to the result and back, with the real client on a network as it is.</summary>
public class BattleJourneys
{
    /// <summary>
    /// The fixed seed makes the same losses come up again in another run with the same traffic.
    /// </summary>
    private static readonly NetworkConditions s_network = new() { Loss = 0.01, Delay = 0.05, Seed = 3 };

    private static Journey Begin()
    {
        var journey = new Journey(network: s_network, frameSeconds: 1 / 30f);
        journey.Until(() => InstanceController.Instance is { ShowMapReceived: true } && !LoadingScreen.Instance.IsAlive(), "The harbour");
        return journey;
    }

    private static void SeeItThrough(Journey journey)
    {
        journey.Until(() => ArenaController.Instance is { IsBattleState: true }, "The battle", 60);
        // Messages about what the client doesn't know come in the wrong order.
        var strays = new List<string>();
        void Hear(LogLevel level, string text)
        {
            if (level == LogLevel.Warning && text.Contains("received for", StringComparison.Ordinal))
                strays.Add(text);
        }

        Log.Written += Hear;
        // The tests give no orders during the battle; a Shipmaster steps before each frame
        // instead.
        journey.Loop.BeforeFrame += new Shipmaster().Step;
        journey.Until(() => ArenaController.Instance is { ArenaResult: not null }, "The result", 400);
        // Log.Written is static and outlives the journey, so the handler comes off before the
        // assertions can throw.
        Log.Written -= Hear;
        Assert.Empty(journey.Errors);
        Assert.Empty(strays);
        RealtimeConnection.Send(new LeaveMatch());
        journey.Until(() => PlayedMap.IsHub && InstanceController.Instance is { ShowMapReceived: true }, "The harbour again", 60);
    }

    /// <summary>What is seen to hit, hits: the client's picture of each shot against the server's. And one hears how it goes.</summary>
    [Fact]
    public void ACasualBattle()
    {
        using var journey = Begin();
        var heard = new List<string>();
        void Listen(string name, SoundAction action, SceneObject? owner, string? plays)
        {
            if (action == SoundAction.Play)
                heard.Add(name.Split('/')[^1]);
        }

        SoundEvents.Posted += Listen;
        RealtimeConnection.Send(new JoinMatchmaking { event_id = Practice.Events.CasualId });
        journey.Until(() => ArenaController.Instance is { IsPreBattleState: true }, "The countdown", 60);
        var map = (BattleMap)journey.Server.Realtime.Sessions.Single().Map!;
        var (match, helm) = (map.Match, map.Helms.Single());
        // Player, skill, start frame and target together name a hit on both sides, so the client's
        // and the server's lists can be matched without a shared shot number.
        List<(uint Player, uint Skill, uint Frame, uint Target)> seen = [], done = [];
        void See(Client.Battle.Combat.Projectile shot, Boat target) => seen.Add((shot.Player.ID, shot.Skill.Dynamic.index, shot.StartFrame, target.Player.ID));
        match.ShotHit += (shot, target) => done.Add((shot.Owner.Id, shot.Skill.Index, shot.Start, target.Id));
        Client.Battle.Combat.Projectile.HitEnemy += See;
        SeeItThrough(journey);
        Client.Battle.Combat.Projectile.HitEnemy -= See;
        SoundEvents.Posted -= Listen;
        string[] course = ["sea", "idle", "battle_idle", "battleStartCountdown", "battleStart", "battle_small_damage", "battle_normal", "menu"];
        // Names that weren't heard are dropped, so a missing sound fails here just like a wrong
        // order. Each name is placed by its first playing, but the menu by its last, because
        // listening starts in the harbour and the battle ends there too.
        Assert.Equal(course, course.Where(heard.Contains).OrderBy(name => name == "menu" ? heard.LastIndexOf(name) : heard.IndexOf(name)));
        Assert.Contains("cannon", heard);
        Assert.Equal(1, heard.Count(name => name is "result_victory" or "result_no_victory"));

        // An honest captain is never put back.
        Assert.Equal(0, helm.Corrections);
        var own = PlayedMap.PlayerID;
        foreach (var (who, of) in new (string, Func<uint, bool>)[] { ("own", id => id == own), ("others'", id => id != own) })
        {
            var (a, b) = (seen.Where(x => of(x.Player)).ToList(), done.Where(x => of(x.Player)).ToList());
            // Counts equal hits with their repeats: a key seen three times that was done twice
            // adds 2.
            var both = a.GroupBy(x => x).Sum(g => Math.Min(g.Count(), b.Count(x => x == g.Key)));
            TestContext.Current.TestOutputHelper?.WriteLine($"{who} shots: {a.Count} seen to hit, {b.Count} did, {both} the same");
            // Measured against the longer list, so hits invented by the client and hits it missed
            // both lower the share. With 20 seen and 18 done, 17 must agree.
            Assert.True(both >= 0.85 * Math.Max(a.Count, b.Count));
        }
    }

    [Theory]
    [InlineData("deathmatch")]
    [InlineData("point")]
    [InlineData("flags")]
    [InlineData("alone")]
    public void AShortBattleOfEachMode(string mode)
    {
        using var journey = Begin();
        var session = journey.Server.Realtime.Sessions.Single();
        // Taken before the battle adds its own listeners; the count at the end may not be higher,
        // or something of the battle is still listening.
        var listeners = RealtimeConnection.Instance!.RTC.CountListeners();
        var rules = mode switch
        {
            "deathmatch" => BattleRules.Deathmatch,
            "point" => BattleRules.PointControl(),
            "flags" => BattleRules.CaptureTheFlag,
            _ => BattleRules.FreeForAll,
        };
        // Shortens the battle, so that the result comes within the wait in SeeItThrough.
        rules.time_limit = 30 * 45;
        rules.respawn_timer = 60;
        // The mode's name chooses the rules and also the map: the first arena whose file lists it.
        // First throws if there is none.
        var row = StaticData.Maps.First(map => map.Type == MapType.Type.ARENA && MapFiles.Load(map.FileName)!.Modes.Contains(mode));
        var battle = new BattleMap(session, row, rules, null);
        session.MoveToMap(battle);
        journey.Server.Add(battle);
        journey.Until(() => ArenaController.Instance is { IsPreBattleState: true }, "The countdown", 60);
        journey.Until(() => ArenaController.Instance is { IsBattleState: true }, "The battle", 60);
        // Somebody sinks soon, the player too.
        foreach (var fighter in battle.Match.Fighters)
            Outing.Weaken(battle, fighter, fighter.Health / 8);
        SeeItThrough(journey);
        Assert.Contains(battle.Match.Fighters, fighter => fighter.Deaths > 0);
        journey.Until(() => !LoadingScreen.Instance.IsAlive(), "The rise of the curtain, which listens too");
        Assert.InRange(RealtimeConnection.Instance!.RTC.CountListeners(), 1, listeners);
    }
}
