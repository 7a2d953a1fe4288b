using Zorth.Client.Battle.Combat;
using Zorth.Client.Battle.Hud;
using Zorth.Client.Battle.Sim;
using Zorth.Client.Meta.Queues;
using Zorth.Client.Net;
using Zorth.Client.Startup;
using Zorth.Engine;
using Zorth.Proto;

namespace Zorth.Journeys;

public class NextBattleTests
{
    /// <summary>From the leave dialog straight into the next queue, and from there into another battle.</summary>
    [Fact]
    public void TheNextBattleComesWithoutTheHarbourBetween()
    {
        using var journey = new Journey(frameSeconds: 1 / 30f);
        journey.Until(() => InstanceController.Instance is { ShowMapReceived: true } && !LoadingScreen.Instance.IsAlive(), "The harbour");
        RealtimeConnection.Send(new JoinMatchmaking { event_id = Practice.Events.CasualId });
        journey.Until(() => ArenaController.Instance is { IsBattleState: true }, "The battle", 60);
        var first = PlayedMap.CurrentMap;

        var dialog = CombatHUD.Instance!.Object.Find("Leave")!;
        dialog.Active = true;
        journey.Loop.Step(2);
        Assert.True(dialog.Find("Panel/Next")!.Active);
        dialog.Require<LeaveInstanceDialog>().NextBattleClicked();
        Assert.True(MatchMakingView.Instance is { IsOn: true, QueueID: Practice.Events.CasualId });
        journey.Until(() => Engine.Scenes.FindOne<MatchMakingStats>()?.Object.Find("Time") is { Active: true }, "The time that it will take");
        journey.Until(() => PlayedMap.CurrentMap != first && ArenaController.Instance is { IsBattleState: true }, "The next battle", 90);
        Assert.Empty(journey.Errors);
    }
}
