/*
 * Plays a battle to its result, returns to the harbour and then asks HeldObjects for destroyed
 * objects that something still refers to. The check comes last, because until the harbour is
 * loaded and a few more frames have run, the battle may rightly still be in use.
 */
using Zorth.Client.Battle.Combat;
using Zorth.Client.Battle.Sim;
using Zorth.Client.Net;
using Zorth.Client.Startup;
using Zorth.Engine;
using Zorth.Proto;

namespace Zorth.Journeys;

public class MemoryTests
{
    /// <summary>One listener that isn't taken back, one entry in a static list, and a whole battle stays in memory.</summary>
    [Fact]
    public void NothingHoldsABattleThatIsOver()
    {
        using var journey = new Journey(frameSeconds: 1 / 20f);
        journey.StartServer(o => o with { MaxBattleSeconds = 15 });
        journey.ReachHarbour();
        RealtimeConnection.Send(new JoinMatchmaking { event_id = Practice.Events.CasualId }, Proto.Channel.Semantic.Control);
        var fight = new Shipmaster().Step;
        journey.Loop.BeforeFrame += fight;
        journey.Until(() => ArenaController.Instance is { ArenaResult: not null }, "The result", 400);
        // The subscription is a reference of its own: if kept, it would tie the Shipmaster to the
        // loop during the check.
        journey.Loop.BeforeFrame -= fight;
        journey.Loop.Run(3);
        RealtimeConnection.Send(new LeaveMatch(), Proto.Channel.Semantic.Control);
        journey.Until(() => PlayedMap.IsHub && InstanceController.Instance is { ShowMapReceived: true } && !LoadingScreen.Instance.IsAlive(), "The harbour again", 60);
        journey.Loop.Run(3);
        var held = HeldObjects.Destroyed().ToList();
        Assert.True(held.Count == 0, string.Join('\n', held.Take(10)));
    }
}
