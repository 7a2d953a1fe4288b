using System.Numerics;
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
        DevTools.DeveloperMode.IsOn = true;
        Then("countdown", () => TellPhase(Phase.PRE_BATTLE, 8), 0.5f);
        Then("battle", () => TellPhase(Phase.BATTLE, 100), 1);
        Then("the best captain", () => Assert.True(Watched == "Marlow" && Hud.Find("Exit")!.Active && !Hud.Find("Controls")!.Active), 0);
        Then("back", () => Tap(Hud.Find("Observer/Bar/Previous")!), 1);
        Then("the other side too", () => Assert.Equal("Moss", Watched), 0);

        // A key sets the camera free: the screen is clear, and a drag on its left half flies.
        var before = Vector3.Zero;
        Then("free", () => Input.TellKey(Key.C, true), 0.5f);
        Vector2 Finger(float pixels) => new(Device.ScreenWidth * 0.25f, Device.ScreenHeight * 0.4f + pixels);
        Then("finger down", () =>
        {
            Assert.False(Hud.ActiveInScene);
            before = SimpleCamera.Instance!.PositionCurrent;
            Pointers.Press(901, Engine.Scenes.FindTagged("Backplane")!, Finger(0));
        }, 0.2f);
        Then("fly", () => Pointers.Move(901, Finger(205)), 1);
        Then("land", () =>
        {
            Pointers.Release(901);
            Assert.InRange(Vector3.Distance(before, SimpleCamera.Instance!.PositionCurrent), 1.5f, 5);
            Input.TellKey(Key.C, false);
        }, 0.3f);
        Then("watch again", () => Input.TellKey(Key.C, true), 1);
        Then("somebody is watched", () =>
        {
            Input.TellKey(Key.C, false);
            Assert.True(Hud.ActiveInScene && Watched != null);
        }, 0);
    }
}
