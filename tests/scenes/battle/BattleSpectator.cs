using Xunit;
using Zorth.Battle;
using Zorth.Engine;
using Phase = Zorth.Proto.ArenaState.State;

namespace Zorth.Scenes;

/// <summary>A guest without a ship watches the best captain, and whom else they like.</summary>
public sealed class BattleSpectator : SampleBattle
{
    protected override uint Self => 99;

    private static string? Watched => ObserverCameraController.Current?.Boat?.Player.Name;

    protected override void Play()
    {
        Then("countdown", () => TellPhase(Phase.PRE_BATTLE, 8), 0.5f);
        Then("battle", () => TellPhase(Phase.BATTLE, 100), 1);
        Then("the best captain", () => Assert.True(Watched == "Marlow" && Hud.Find("Exit")!.Active && !Hud.Find("Controls")!.Active), 0);
        Then("back", () => Tap(Hud.Find("Observer/Bar/Previous")!), 1);
        Then("the other side too", () => Assert.Equal("Moss", Watched), 0);
    }
}
