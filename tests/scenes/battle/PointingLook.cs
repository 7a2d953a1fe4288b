/*
 * Checks steering by direction: the on-screen stick is dragged to an angle from the ship's bow,
 * and her throttle and turning are read afterwards. Begin switches on the two options this needs,
 * and Close lets go of the stick and removes them again. The stick must be pressed before each
 * round of pointing, and letting go must stop the ship.
 */
using System.Numerics;
using Zorth.Client.Battle.Combat;
using Zorth.Client.Battle.Sim;
using Zorth.Engine;
using Phase = Zorth.Proto.ArenaState.State;

namespace Zorth.Scenes;

/// <summary>Steering by pointing: the ship goes where the stick points as the camera sees it, astern if that is nearer.</summary>
public sealed class PointingLook : SampleBattle
{
    private static readonly string[] s_options = ["controls.camera_relative_steering", "controls.reversing_enabled"];

    private static PlayerBoat Ship => InstanceController.Instance!.CurrentPlayerBoat!;

    private static SceneObject Stick => Hud.Find("Controls/Steering/Stick")!;

    protected override void Begin()
    {
        foreach (var option in s_options)
            ZorthPrefs.SetBool(option, true);
    }

    internal override void Close()
    {
        Release();
        foreach (var option in s_options)
            ZorthPrefs.DeleteKey(option);
        base.Close();
    }

    /// <summary>Degrees from the ship's bow; the camera stands behind her, but not quite still.</summary>
    private static void Point(float angle)
    {
        var camera = SimpleCamera.Instance!.Camera!.Transform.Forward;
        var bow = Ship.Transform.Forward;
        // The stick is read as the camera sees it, so the bearing between bow and camera is added:
        // with the bow at 10 degrees and the camera at 5, pointing 60 off the bow means 65 on the
        // screen, where 0 is up.
        var (sin, cos) = MathF.SinCos(angle * MathF.PI / 180 + MathF.Atan2(bow.X, bow.Z) - MathF.Atan2(camera.X, camera.Z));
        DragBy(Stick, new Vector2(sin, cos) * 160);
    }

    protected override void Play()
    {
        Then("battle", () => TellPhase(Phase.BATTLE, 167), 1);
        Then("take the stick", () => Press(Stick), 0.1f);
        Then("at rest", () => Assert.Equal((0, 0), (Ship.GetThrottle(), Ship.GetTurning())), 0);
        Then("point to starboard", () => Point(60), 0.1f);
        // The throttle is rounded as it may fall a hair short of 1, while the turning must be
        // exactly 1.
        Then("full ahead, hard over", () => Assert.Equal((1f, 1f), (MathF.Round(Ship.GetThrottle(), 2), Ship.GetTurning())), 0);
        Then("point to port", () => Point(-60), 0.1f);
        Then("hard over to port", () => Assert.Equal(-1, Ship.GetTurning()), 0);
        Then("let go", Release, 0.3f);
        Then("stopped", () => Assert.Equal((0, 0), (Ship.GetThrottle(), Ship.GetTurning())), 0);
        Then("take it again", () => Press(Stick), 0.1f);
        Then("point astern", () => Point(170), 0.1f);
        // 170 degrees is only 10 from the stern, so she backs at full throttle and does not come
        // about.
        Then("she goes astern", () => Assert.Equal(-1, MathF.Round(Ship.GetThrottle(), 2)), 0.5f);
    }
}
