using Zorth.Battle;
using Zorth.Engine;
using Zorth.Net;
using Zorth.Practice;
using Zorth.Proto;
using Zorth.Startup;

namespace Zorth.Journeys;

/// <summary>Whole battles, from the queue to the harbour, with the real client on a network as it is.</summary>
public class BattleJourneys
{
    private static readonly NetworkConditions s_network = new() { Loss = 0.01, Delay = 0.05, Seed = 3 };

    [Fact]
    public void ACasualBattle()
    {
        using var journey = new Journey(network: s_network);
        journey.Until(() => InstanceController.Instance is { ShowMapReceived: true } && !LoadingScreen.Instance.IsAlive(), "The harbour");
        RealtimeConnection.Send(new JoinMatchmaking { event_id = Practice.Events.CasualId }, Proto.Channel.Semantic.Control);
        journey.Until(() => ArenaController.Instance is { IsBattleState: true }, "The battle", 60);
        var master = new Shipmaster();
        var (seen, done) = (0, 0);
        Battle.Projectile.SeenToHit += (shot, _) => seen += shot.Player.ID == InstanceController.PlayerID ? 1 : 0;
        InstanceController.OnHealthChange.AddListener(change => done += change is { sourceIsSelf: true, amount: < 0 } ? 1 : 0);
        journey.Loop.Before += master.Step;
        journey.Until(() => ArenaController.Instance is { ArenaResult: not null }, "The result", 400);
        TestContext.Current.TestOutputHelper?.WriteLine($"{master.Shots} shots, {seen} seen to hit, {done} did damage");
        Assert.Empty(journey.Errors);
        RealtimeConnection.Send(new LeaveMatch(), Proto.Channel.Semantic.Control);
        journey.Until(() => InstanceController.IsHub && InstanceController.Instance is { ShowMapReceived: true }, "The harbour again", 60);
    }
}
