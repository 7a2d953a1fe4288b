/*
 * Feeds the input with a made-up gamepad and checks that it steers, turns the view, aims, fires on
 * letting go, changes the weapon and holds a target. Hold states the pad's whole condition each
 * time, and most steps come in pairs, one that holds something and one that looks at the result.
 * The pad has to be told before the joystick input is initialised.
 */
using Zorth.Client.Battle.Combat;
using Zorth.Client.Battle.Hud;
using Zorth.Client.Battle.Sim;
using Zorth.Engine;
using Phase = Zorth.Proto.ArenaState.State;

namespace Zorth.Scenes;

/// <summary>A gamepad steers, aims, fires and chooses, once its controls are switched on.</summary>
public sealed class GamepadLook : SampleBattle
{
    private static PlayerBoat Ship => InstanceController.Instance!.CurrentPlayerBoat!;

    protected override void Begin() => TellSkills("DECK_GUN_R1_E1", "MORTAR_R2_E1", "PATCH_KIT_R4_E1");

    /// <summary>Both triggers share an axis.</summary>
    private static void Hold(float turning = 0, float throttle = 0, float lookX = 0, float lookY = 0, float trigger = 0, PadButton? button = null)
    {
        // All buttons are up but the one named, and axes not given are 0, so a bare Hold() lets go
        // of everything.
        var buttons = new bool[18];
        if (button is { } held)
            buttons[(int)held] = true;
        Input.TellGamepads(["NVIDIA Controller"], [turning, throttle, lookX, lookY, trigger], buttons);
    }

    internal override void Close()
    {
        // The pad is taken away first and the input initialised after that, so it starts over
        // without one.
        Input.TellGamepads([], [], []);
        JoystickInput.Initialize();
        base.Close();
    }

    protected override void Play()
    {
        var yaw = 0f;
        static float Yaw() => MathF.Atan2(Camera.Main!.Transform.Forward.X, Camera.Main.Transform.Forward.Z);
        Then("battle", () =>
        {
            Hold();
            JoystickInput.Initialize();
            TellPhase(Phase.BATTLE, 167);
        }, 0.5f);
        Then("sail and look about", () =>
        {
            // The controls are switched on by hand here, before the first stick is moved.
            Hud.Find("Controls")!.GetInChildren<JoystickControls>(true)!.Enabled = true;
            yaw = Yaw();
            Hold(turning: 0.5f, throttle: 1, lookX: 1);
        }, 0.6f);
        Then("she sails, the view turned", () =>
        {
            Assert.Equal((1, 0.5f), (Ship.GetThrottle(), Ship.GetTurning()));
            // The remainder takes the shorter way round the circle: from 3 to -3 radians the view
            // has turned by 0.28, not by 6.
            Assert.True(MathF.Abs(MathF.IEEERemainder(Yaw() - yaw, MathF.Tau)) > 0.4f);
        }, 0);
        Then("aim", () => Hold(lookX: 0.5f, trigger: 1), 0.5f);
        Then("the stick pulls the aim", () => Assert.True(Aiming.Instance!.ManualAimingActive && Aiming.Instance.Offset.X > 0.2f), 0);
        Then("fire", () => Hold(), 0.2f);
        // Letting go of the trigger ends the aiming and fires, which shows in the cooldown that
        // has begun.
        Then("the gun reloads", () => Assert.True(!Aiming.Instance!.ManualAimingActive && CombatSkills.Instance!.SelectedSkill!.TotalCooldown() > 0), 0);
        Then("the next weapon", () => Hold(button: PadButton.BumperRight), 0.2f);
        Then("the mortar", () => Assert.Equal("MORTAR", CombatSkills.Instance!.SelectedSkill!.Static.ID), 0);
        Then("hold the target", () => Hold(button: PadButton.BumperLeft), 0.2f);
        Then("locked", () => Assert.NotNull(Aiming.Instance!.GetTargeting().CurrentTarget), 0);
        Then("let go", () => Hold(), 0.2f);
        Then("free", () => Assert.Null(Aiming.Instance!.GetTargeting().CurrentTarget), 0);
    }
}
