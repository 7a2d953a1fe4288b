/*
 * Plays a battle through keyboard, mouse and touch, and checks after each group of inputs what
 * ship, aim and weapons made of it. Begin hands out five weapons, whose order decides which digit
 * key chooses which. Play runs from sailing through aiming, the ways to cancel a shot, target lock
 * and co-pilot to the editor of the controls. Its steps build on each other: m_shots and m_heading
 * carry values from one to the next, and the cancelling steps expect exactly one shot before them.
 * Close removes the listener and lets go of keys that may still be held.
 */
using System.Numerics;
using Zorth.Client.Battle.Combat;
using Zorth.Client.Battle.Hud;
using Zorth.Client.Battle.Sim;
using Zorth.Client.Ui;
using Zorth.Engine;
using Phase = Zorth.Proto.ArenaState.State;

namespace Zorth.Scenes;

/// <summary>The own ship sails and fires by keys and mouse, as a player at a desk does it.</summary>
public sealed class SteeringLook : SampleBattle
{
    private static PlayerBoat Ship => InstanceController.Instance!.CurrentPlayerBoat!;

    /// <summary>
    /// In radians from the z axis towards x, so a turn to starboard raises it. It jumps from PI to
    /// -PI, which is why two headings can't simply be subtracted.
    /// </summary>
    private static float Heading => MathF.Atan2(Ship.Transform.Forward.X, Ship.Transform.Forward.Z);

    /// <summary>
    /// Holds the ship's heading for the turning steps and later the gun's heading for the aiming
    /// steps, both in radians.
    /// </summary>
    private float m_heading;
    private int m_shots;
    private Boat? m_target;

    /// <summary>
    /// The digit keys follow this order: 2 is the mortar, 3 the torpedo and 5 full steam, which
    /// Play also finds as Skills[4].
    /// </summary>
    protected override void Begin() => TellSkills("DECK_GUN_R1_E1", "MORTAR_R2_E1", "TORPEDO_R3_E1", "PATCH_KIT_R4_E1", "FULL_STEAM_R1_E1");

    private static void Hold(params Key[] keys)
    {
        foreach (var key in keys)
            Input.TellKey(key, true);
    }

    private static void LetGo(params Key[] keys)
    {
        foreach (var key in keys)
            Input.TellKey(key, false);
    }

    /// <summary>Degrees from a heading to where the gun points.</summary>
    private static float AimFrom(float heading)
    {
        // The direction from the ship to the aim, of which only x and z count. Seen from heading
        // 0, an aim 10 ahead and 10 to starboard gives 45 degrees.
        var aim = Aiming.Instance!.GetCurrentAimingPositionWithOffset() - Ship.Transform.Position;
        return Maths.DeltaAngle(heading, MathF.Atan2(aim.X, aim.Z)) * 180 / MathF.PI;
    }

    private static readonly Vector2 s_rest = new(700, 500);

    /// <summary>
    /// While aiming holds the mouse, its position stays at s_rest even after TellMouse has reported
    /// it elsewhere: the movement turns the gun instead.
    /// </summary>
    private static bool IsHeld => Aiming.Instance!.ManualAimingActive && Input.IsMouseHeld && Input.MousePosition == s_rest;

    private static bool IsBack => !Aiming.Instance!.ManualAimingActive && !Input.IsMouseHeld && Input.MousePosition == s_rest;

    /// <summary>
    /// Aims with Space, lets something interrupt it and checks twice that no shot was fired: while
    /// Space is still down and after it is let go, which would otherwise fire. ends undoes what
    /// happens did, so that the next interruption starts afresh. The mouse has to lie at s_rest and
    /// m_shots has to be 1 beforehand.
    /// </summary>
    private void ThenItIsBack(string what, Action happens, Action? ends = null)
    {
        Then("aim again", () => Hold(Key.Space), 0.4f);
        Then("the mouse is gone", () => Assert.True(IsHeld), 0);
        Then(what, happens, 0.2f);
        Then("it is back, and nothing was fired", () => Assert.True(IsBack && m_shots == 1), 0);
        Then("let go", () => { LetGo(Key.Space); ends?.Invoke(); });
        Then($"nothing after {what} either", () => Assert.True(IsBack && m_shots == 1), 0);
    }

    /// <summary>Where no ship happens to be.</summary>
    private static void TapSea()
    {
        var sea = Engine.Scenes.FindTagged("Backplane")!;
        // Tries 40 points from 31 to 70 percent of the screen's width, at 60 percent of its
        // height, and takes the first where the pointer meets the sea and not a ship or a button.
        // First throws if all of them are covered.
        var place = Enumerable.Range(1, 40).Select(i => new Vector2(Device.ScreenWidth * (0.3f + 0.01f * i), Device.ScreenHeight * 0.6f)).First(at => Pointers.ObjectAt(at) == sea);
        Pointers.Press(901, sea, place);
        Pointers.Release(901);
    }

    /// <summary>
    /// Looked up anew at each use, because Play opens this dialog twice and each copy is an object
    /// of its own.
    /// </summary>
    private static SceneObject Editor => DialogManager.Instance!.Object.Find("CustomizeControls")!;

    private static SceneObject Trigger => FireButton.Instance!.Object;

    /// <summary>
    /// A method and not a lambda, so that Close can remove the very listener that Play added.
    /// </summary>
    private void Counts() => m_shots++;

    internal override void Close()
    {
        FireButton.OnFire.RemoveListener(Counts);
        LetGo(Key.W, Key.D, Key.Space);
        // One step takes the focus away and a later one gives it back; this covers a scene that is
        // closed between them.
        Device.IsFocused = true;
        Preferences.Open(null);
        base.Close();
    }

    protected override void Play()
    {
        Preferences.Open(null);
        FireButton.OnFire.AddListener(Counts);
        Then("battle", () => TellPhase(Phase.BATTLE, 167), 0.5f);
        string KeysOfWheel() => string.Concat(Hud.GetAllInChildren<PrintedKey>().Where(key => key.Object.Parent!.Name == "Keys").Select(key => key.Require<Label>().Text));
        // Only the letter shown for the key changes. Key.W remains the key for full ahead, and the
        // wheel reads ZASD in place of WASD.
        Then("a French keyboard", () => KeyNames.SetLetter(Key.W, 'z'));
        Then("the wheel names its keys", () => Assert.Equal("ZASD", KeysOfWheel()), 0);
        Then("and so do the lessons", () => Assert.Equal("The ring lies ahead. Hold Z.", Localization.Instance.Get("TUTORIAL_SEA_RING_HELP", "en")), 0);
        Then("an American one", () => KeyNames.SetLetter(Key.W, 'w'));
        Then("W: full ahead", () => Hold(Key.W), 1.2f);
        Then("she sails", () =>
        {
            Assert.Equal((1, 0), (Ship.GetThrottle(), Ship.GetTurning()));
            Assert.True(Ship.Predicted.Velocity.Length() > 0.5f);
            m_heading = Heading;
        }, 0);
        Then("and D: to starboard", () => Hold(Key.D), 0.8f);
        Then("she turns", () =>
        {
            Assert.Equal((1, 1), (Ship.GetThrottle(), Ship.GetTurning()));
            // The remainder brings the difference into -PI to PI. From 3.0 to -3.0 the plain
            // difference is -6.0, but the ship turned by 0.28 to starboard.
            Assert.True(MathF.IEEERemainder(Heading - m_heading, MathF.Tau) > 0.1f);
        }, 0);
        Then("let go", () => LetGo(Key.W, Key.D), 0.3f);
        // The mouse has to be at s_rest before aiming takes hold of it, since IsHeld and IsBack
        // compare with that very point.
        Then("Space: aim", () => { Input.PutMouse(s_rest); Hold(Key.Space); }, 0.8f);
        Then("aiming", () =>
        {
            Assert.True(Aiming.Instance!.ManualAimingActive && Ship.GetThrottle() == 0);
            Assert.True(Aiming.Instance.AimVizObj!.Active && Engine.Scenes.FindAll<AimingReticle>().Count == 1);
        }, 0);
        Then("the mouse to the right", () =>
        {
            // AimFrom(0) is the gun's own heading in degrees. It is kept in radians, as AimFrom
            // expects it, to measure the next turn from.
            m_heading = AimFrom(0) * MathF.PI / 180;
            Input.TellMouse(s_rest + new Vector2(100, 0));
        }, 0.5f);
        // 100 pixels turn the gun by 8 degrees divided by the zoom, so by 4 at a zoom of 2, give
        // or take 1. The next step measures again to see that it doesn't drift on.
        Then("aims as far to the right", () => Assert.True(IsHeld && MathF.Abs(AimFrom(m_heading) - 8 / Aiming.Instance!.ZoomLevel) < 1), 0.5f);
        Then("and rests with it", () => Assert.Equal(8 / Aiming.Instance!.ZoomLevel, AimFrom(m_heading), 1f), 0);
        Then("fire", () => LetGo(Key.Space), 0.3f);
        Then("one shot", () => Assert.True(m_shots == 1 && IsBack), 0);
        ThenItIsBack("Escape", () => { Hold(Key.Escape); LetGo(Key.Escape); });
        ThenItIsBack("a click", () => Input.TellButton(MouseButton.Left, true), () => Input.TellButton(MouseButton.Left, false));
        ThenItIsBack("another window", () => Device.IsFocused = false, () => Device.IsFocused = true);
        ThenItIsBack("a dialog", () => Content.Load<SceneObject>("CustomizeControls")!.Copy(DialogManager.Instance!.Object, "CustomizeControls"), () => Tap(Editor.Find("Panel/Done")!));
        Then("the right button over the mortar", () =>
        {
            // The mouse lies over the second weapon, the mortar. The right button there has to aim
            // with the deck gun and not choose what is under the mouse.
            Input.TellMouse(Pointers.MiddleOf(CombatSkills.Instance!.Object.Children[1]));
            Input.TellButton(MouseButton.Right, true);
        });
        Then("only aims", () => Assert.True(Aiming.Instance!.ManualAimingActive && CombatSkills.Instance!.SelectedSkill!.Static.ID == "DECK_GUN"), 0);
        Then("E: the next ship", () => { m_target = Aiming.Instance!.GetTargeting().CurrentTarget; Hold(Key.E); });
        Then("she stays the target", () =>
        {
            Assert.NotEqual(m_target, Aiming.Instance!.GetTargeting().CurrentTarget);
            // The new target is remembered before button and key are let go, so that the next step
            // can tell whether the lock outlasts them.
            m_target = Aiming.Instance.GetTargeting().CurrentTarget;
            Input.TellButton(MouseButton.Right, false);
            LetGo(Key.E);
        });
        Then("locked", () => Assert.Equal(m_target, Aiming.Instance!.GetTargeting().CurrentTarget), 0);
        Then("F lets her go", () => { Hold(Key.F); LetGo(Key.F); });
        // The steps with the right button don't check the count. Setting it to 1 here makes the
        // later checks tell of shots fired from now on.
        Then("free", () => { Assert.Null(Aiming.Instance!.GetTargeting().CurrentTarget); m_shots = 1; }, 0);
        Then("5: full steam", () => { Hold(Key.Digit5); LetGo(Key.Digit5); }, 0.2f);
        // Full steam works at once without being aimed, so its running cooldown is the sign that
        // the key used it.
        Then("under steam", () => Assert.True(CombatSkills.Instance!.Skills[4].TotalCooldown() > 0), 0);
        Then("2: the mortar", () => Hold(Key.Digit2), 0.2f);
        Then("chosen", () => Assert.Equal("MORTAR", CombatSkills.Instance!.SelectedSkill!.Static.ID), 0);
        Then("aim it", () => { LetGo(Key.Digit2); Hold(Key.Space); }, 0.8f);
        // Space is still held during the tap. Letting it go afterwards must not fire, because the
        // tap has ended the aiming.
        Then("a tap on the sea cancels", TapSea, 0.2f);
        Then("no longer aiming", () => Assert.False(Aiming.Instance!.ManualAimingActive), 0);
        Then("no shot then", () => LetGo(Key.Space), 0.3f);
        Then("still one", () => Assert.Equal(1, m_shots), 0);
        Then("drag the trigger", () => Press(Trigger), 0.3f);
        Then("to the edge of the screen", () => DragBy(Trigger, new Vector2(Device.ScreenWidth, 0)), 0.3f);
        Then("let go there", Release, 0.3f);
        Then("no shot either", () => Assert.True(m_shots == 1 && !Aiming.Instance!.ManualAimingActive), 0);
        Then("the co-pilot takes the helm", () => CoPilotButton.Instance!.SetEnabled(true), 1.5f);
        Then("he sails", () => Assert.Equal(1, Ship.GetThrottle()), 0);
        Then("and gives it back", () => CoPilotButton.Instance!.SetEnabled(false), 0.2f);
        Then("she stands still", () => Assert.Equal((0, 0), (Ship.GetThrottle(), Ship.GetTurning())), 0);
        Then("3: the torpedo", () => Hold(Key.Digit3), 0.2f);
        Then("aim along the water", () => { LetGo(Key.Digit3); Hold(Key.Space); }, 0.8f);
        Then("off", () => LetGo(Key.Space), 0.4f);
        Then("arrange the controls", () => Content.Load<SceneObject>("CustomizeControls")!.Copy(DialogManager.Instance!.Object, "CustomizeControls"), 0.5f);
        Then("a larger trigger, no co-pilot", () =>
        {
            Editor.Find("Panel/Rows/Fire/Size")!.Require<Slider>().Set(1.4f, true);
            Tap(Editor.Find("Panel/Rows/CoPilot/Shown")!);
        });
        Then("done", () => Tap(Editor.Find("Panel/Done")!));
        // Scale and visibility are read from the battle's own buttons, not from the editor: the
        // changes have to arrive without a new battle.
        Then("it holds in this battle", () => Assert.True(MathF.Abs(FireButton.Instance!.Transform.LocalScale.X - 1.4f) < 0.01f && !CoPilotButton.Instance!.Object.Active), 0);
    }
}
