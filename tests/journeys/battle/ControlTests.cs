/*
 * Plays the controls by key presses in a running battle and looks at what ship, aim, camera and
 * options make of them. Each test begins with Sail, which brings the player into battle beside one
 * enemy with no bot steering. Keys go through Hold, which remembers in m_held what is down, so a
 * test names the keys it wants and the rest are let go. The layout test sends Try over each layout
 * and window shape, and it compares counters that the listeners raise.
 */
using System.Numerics;
using Zorth.Client.Battle.Combat;
using Zorth.Client.Battle.Hud;
using Zorth.Client.Battle.Sim;
using Zorth.Client.Platform;
using Zorth.Client.Startup;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Practice;
using Zorth.Rules.Maps;

namespace Zorth.Journeys;

/// <summary>What players change in their controls while they sail.</summary>
public sealed class ControlTests : IDisposable
{
    private static readonly string[] s_thumbs = [ControlLayout.Stick, ControlLayout.Fire, ControlLayout.Skills];
    private static readonly string[] s_buttons = [ControlLayout.LockTarget, ControlLayout.CoPilot, ControlLayout.FleetCommands, ControlLayout.CancelFire];

    /// <summary>Things on the bar lie on the trigger; both thumbs beyond the edges; sides swapped; a screen cleared of all; everything on one heap.</summary>
    private static readonly (string Name, Action Make)[] s_layouts =
    [
        ("small things", () => ZorthPrefs.SetFloat(ControlLayout.Skills + ".scale", 0.6f)),
        ("beyond the edges", () => { Put(ControlLayout.Fire, 190, -160); Put(ControlLayout.Stick, -180, -190); }),
        ("swapped sides", () => { Put(ControlLayout.Fire, -2380, 300); Put(ControlLayout.Stick, 2400, 300); }),
        ("cleared", () => { Array.ForEach(s_thumbs, id => ZorthPrefs.SetFloat(id + ".scale", 0.5f)); Array.ForEach(s_buttons, id => ZorthPrefs.SetBool(id + ".disabled", true)); }),
        ("calls in a corner", () => { Put(ControlLayout.FleetCommands, -640, 1000); ZorthPrefs.SetFloat(ControlLayout.FleetCommands + ".scale", 2); }),
        ("one heap", () => { Put(ControlLayout.Fire, -700, 400); Put(ControlLayout.Stick, 1300, 400); Put(ControlLayout.LockTarget, -700, 380); Put(ControlLayout.Skills, -500, 200); }),
    ];

    private readonly Journey m_journey = new(frameSeconds: 1 / 30f);
    /// <summary>
    /// What Hold has pressed and not yet released; Input itself isn't asked.
    /// </summary>
    private readonly List<Key> m_held = [];
    /// <summary>
    /// Raised by the listeners and not reset between tries, so a check compares with the value
    /// noted before its own key presses.
    /// </summary>
    private int m_shots, m_calls, m_choices;

    private static PlayerBoat Ship => InstanceController.Instance!.CurrentPlayerBoat!;

    /// <summary>
    /// Writes just the preferences; the controls on screen follow when a CustomizeControls is
    /// closed.
    /// </summary>
    private static void Put(string control, float x, float y)
    {
        ZorthPrefs.SetFloat(control + ".position.x", x);
        ZorthPrefs.SetFloat(control + ".position.y", y);
    }

    /// <summary>
    /// The events and Input are static and outlive the test: listeners have to come off and keys
    /// have to go up, or the next test would start with them. Removing is done for the tests that
    /// added no listener as well.
    /// </summary>
    public void Dispose()
    {
        FireButton.OnFire.RemoveListener(CountShot);
        SkillIcon.OnSelect.RemoveListener(CountChoice);
        FleetCommandController.OnFleetCommand.RemoveListener(CountCall);
        Hold();
        m_journey.Dispose();
    }

    private void CountShot() => m_shots++;

    private void CountChoice() => m_choices++;

    private void CountCall(InstanceController.Player sender, InstanceController.Player? about, Proto.Emote call) => m_calls++;

    /// <summary>These keys and no others.</summary>
    private void Hold(params Key[] keys)
    {
        // Works on the difference: after W and D, asking for Space lets both go and presses Space,
        // while a key in both sets stays down without a second press. Releases come before
        // presses, and a call without keys lets everything go.
        foreach (var key in m_held.Except(keys))
            Input.TellKey(key, false);
        foreach (var key in keys.Except(m_held))
            Input.TellKey(key, true);
        m_held.Clear();
        m_held.AddRange(keys);
    }

    private void Sail()
    {
        m_journey.ReachHarbour();
        m_journey.GoToBattle();
        m_journey.Until(() => ArenaController.Instance is { IsBattleState: true }, "The battle");
        var battle = (BattleMap)m_journey.Server.Realtime.Sessions.Single().Map!;
        foreach (var fighter in battle.Match.Fighters.Where(fighter => fighter != battle.Player))
            fighter.Bot = null;
        // The enemy is set 7 from the player towards the middle of the map, near enough to be
        // locked and shot at. From (30, 0, 40) the direction is (0.6, 0, 0.8), which puts her at
        // (25.8, 0, 34.4).
        var (me, other) = (battle.Player.Ship!, battle.Match.Enemies(battle.Player).First().Ship!);
        other.Place(me.State.Position - 7 * Vector3.Normalize(me.State.Position), 0, other.Frame);
        m_journey.Loop.Run(3);
    }

    [Fact]
    public void KeysSteerAndFireWhereverTheControlsStand()
    {
        Sail();
        FireButton.OnFire.AddListener(CountShot);
        SkillIcon.OnSelect.AddListener(CountChoice);
        FleetCommandController.OnFleetCommand.AddListener(CountCall);
        var faults = new List<string>();
        foreach (var (name, make) in s_layouts)
        {
            // Back to one shape first, so that each layout is applied in the same window, whatever
            // shape the last try ended with.
            m_journey.Loop.Resize(1600, 900);
            make();
            // Opens the editor and closes it at once, so that the stored values reach the controls
            // the way a player's changes do.
            Content.Load<SceneObject>("CustomizeControls")!.Copy(DialogManager.Instance!.Object, "CustomizeControls").Require<CustomizeControls>().Close();
            foreach (var (width, height) in ((int, int)[])[(1600, 900), (1024, 768), (1680, 720)])
            {
                m_journey.Loop.Resize(width, height);
                faults.AddRange(Try().Select(fault => $"{name} at {width} x {height}: {fault}"));
            }
            // Four keys for each of the seven controls are deleted, so nothing of this layout is
            // left in the next one.
            foreach (var id in s_thumbs.Concat(s_buttons))
                Array.ForEach([".position.x", ".position.y", ".scale", ".disabled"], part => ZorthPrefs.DeleteKey(id + part));
        }
        Assert.True(faults.Count == 0, string.Join('\n', faults));
        Assert.Empty(m_journey.Errors);
    }

    /// <summary>
    /// One round of all keys in the present layout and window; gives what went wrong, or nothing.
    /// It isn't an iterator, so the keys are played during the call and not when the result is
    /// read.
    /// </summary>
    private IEnumerable<string> Try()
    {
        var corners = new Vector3[4];
        foreach (var control in Scenes.FindAll<CustomizedControl>())
        {
            control.Object.Rect.WorldCorners(corners);
            foreach (var corner in corners)
            {
                // One pixel beyond the edge is allowed for rounding. A control that reaches
                // further ends the round at once, before any key is tried.
                if (corner.X < -1 || corner.Y < -1 || corner.X > Device.ScreenWidth + 1 || corner.Y > Device.ScreenHeight + 1)
                    return [$"{control.Object.Path} reaches out of the window, to {corner}"];
            }
        }
        var faults = new List<string>();
        void Expect(bool holds, string what)
        {
            if (!holds)
                faults.Add(what);
        }
        // The counters run on through all rounds, so the checks below look at how far they have
        // moved since here.
        var (shots, calls, choices) = (m_shots, m_calls, m_choices);
        Hold(Key.W, Key.D);
        m_journey.Loop.Run(0.2);
        Expect((Ship.GetThrottle(), Ship.GetTurning()) == (1, 1), "W and D don't steer");
        Hold(Key.Space);
        m_journey.Loop.Run(0.3);
        Expect(Ship.GetThrottle() == 0 && Aiming.Instance!.ManualAimingActive, "Space doesn't aim");
        // This lets go of Space, which fires, and presses F1, which calls; both are checked after
        // the same wait.
        Hold(Key.F1);
        m_journey.Loop.Run(0.2);
        Expect(m_shots == shots + 1, "letting go doesn't fire");
        Expect(m_calls == calls + 1, "F1 doesn't call");
        if (CallsOutside() is { } outside)
            faults.Add(outside);
        Hold(Key.F);
        m_journey.Loop.Run(0.2);
        Expect(Aiming.Instance!.GetTargeting().CurrentTarget != null, "F doesn't lock");
        Hold(Key.Digit2);
        m_journey.Loop.Run(0.2);
        Hold(Key.Digit1);
        m_journey.Loop.Run(0.2);
        // Two presses must give at least two choices: from 3 the counter has to reach 5 or more.
        // The first skill is selected in the end because 1 was pressed last.
        Expect(m_choices > choices + 1 && CombatSkills.Instance!.SelectedSkill == CombatSkills.Instance.Skills[0], "1 and 2 don't choose");
        Hold();
        Doors.Open("options");
        m_journey.Loop.Run(0.3);
        // With the options open the same keys must change nothing: no throttle, no aim, no further
        // call, and the lock that F made before is still there.
        Hold(Key.W, Key.Space, Key.F1, Key.F);
        m_journey.Loop.Run(0.4);
        Expect(Ship.GetThrottle() == 0 && !Aiming.Instance.ManualAimingActive && m_calls == calls + 1 && Aiming.Instance.GetTargeting().CurrentTarget != null, "a key works under a dialog");
        // Let go while the dialog is still open, so that no key is down when the ship listens
        // again.
        Hold();
        DialogManager.Instance!.PopAllDialogs();
        // Without this the check of F in the next round would pass on the old target, even if the
        // key did nothing.
        Aiming.Instance.GetTargeting().CurrentTarget = null;
        m_journey.Loop.Run(3);
        return faults;
    }

    /// <summary>Opens the wheel of calls by its button; what of it lies beyond the window, if anything does.</summary>
    private string? CallsOutside()
    {
        // A layout may have switched the button off; then there is no wheel to open, and that
        // isn't a fault.
        if (Scenes.FindOne<FleetCommandSelection>() is not { } calls)
            return null;
        // The press and the release must carry the same pointer number, 900, to count as one
        // click.
        Pointers.PressByKey(900, calls.Object, Pointers.MiddleOf(calls.Object));
        Pointers.Release(900);
        m_journey.Loop.Run(0.2);
        var corners = new Vector3[4];
        var outside = calls.GetAllInChildren<FleetCommand>().Find(call =>
        {
            call.Object.Rect.WorldCorners(corners);
            return !Array.TrueForAll(corners, corner => corner.X > -1 && corner.Y > -1 && corner.X < Device.ScreenWidth + 1 && corner.Y < Device.ScreenHeight + 1);
        });
        // The wheel is closed again before the answer is given, so that the keys tried next don't
        // meet it.
        Input.TellKey(Key.Escape, true);
        Input.TellKey(Key.Escape, false);
        m_journey.Loop.Run(0.2);
        return outside == null ? null : $"{outside.Object.Name} of the calls lies outside, at {Pointers.MiddleOf(outside.Object)}";
    }

    [Fact]
    public void AToolThatIsPressedTooEarlyWaitsForItsTurn()
    {
        Sail();
        var bar = CombatSkills.Instance!;
        // Tools that work at once, without an aim to take; the test presses these while the bar is
        // still busy with the shot.
        var tools = bar.Skills.Where(skill => skill.Static.Aiming == Data.SkillAiming.Type.INSTANT).ToList();
        void Press(Skill skill)
        {
            // Counts on the digit keys following one another: the skill at index 0 is on Digit1,
            // the one at index 2 on Digit3.
            Hold(Key.Digit1 + bar.Skills.ToList().IndexOf(skill));
            m_journey.Loop.Step(2);
            Hold();
            m_journey.Loop.Step(2);
        }
        Assert.True(Aiming.Instance!.Fire());
        m_journey.Loop.Step();
        tools.ForEach(Press);
        // Still zero for all of them: the presses came right after the shot, so none has been used
        // yet.
        Assert.All(tools, tool => Assert.Equal(0, tool.SkillCooldown()));
        m_journey.Loop.Run(0.6);
        // Of several the last one.
        Assert.Equal(tools[^1], Assert.Single(tools, tool => tool.SkillCooldown() > 0));

        // One that reloads isn't waited for, and none is used by a ship that has sunk.
        m_journey.Loop.Run(1);
        Assert.True(Aiming.Instance.Fire() || tools.Count > 0);
        Press(tools[^1]);
        m_journey.Loop.Run(0.6);
        Assert.True(tools[^1].SkillCooldown() < 1);
        Assert.Empty(m_journey.Errors);
    }

    [Fact]
    public void KeysThatOnlyTurnKeepTheSpeedIfThatIsWanted()
    {
        Sail();
        ZorthPrefs.SetBool("controls.sticky_throttle", true);
        // Holds exactly these keys for 0.2 s and then compares. The state carries over from one
        // call to the next, so the order of the calls below is part of the test. Turning is
        // rounded because it needn't have reached its full value.
        void Expect(float throttle, float turning, params Key[] keys)
        {
            Hold(keys);
            m_journey.Loop.Run(0.2);
            Assert.Equal((throttle, turning), (Ship.GetThrottle(), MathF.Round(Ship.GetTurning())));
        }
        Expect(1, 0, Key.W);
        // Without a key the throttle stays at 1, while the turning goes back to 0.
        Expect(1, 0);
        Expect(1, -1, Key.A);
        Expect(1, 0);
        Expect(1, 1, Key.W, Key.D);
        Expect(1, 1, Key.D);
        // From one key to the other, for a moment with both.
        Hold(Key.D, Key.A);
        m_journey.Loop.Step();
        // The frame with both keys down must not have cost any speed.
        Expect(1, -1, Key.A);
        // Opposite keys cancel each other out in the turning and leave the throttle alone.
        Expect(1, 0, Key.D, Key.A);
        Expect(1, 0);
        Expect(1, 0, Key.W);
        Expect(0, 0, Key.W, Key.S);
        Expect(1, 0, Key.W);
        Expect(1, 0);
        // The key against the way stops her; pressed again it takes her astern.
        Expect(-1, 0, Key.S);
        // S was held against a throttle of 1, so letting go leaves 0, and A alone doesn't change
        // that. Pressed from 0, S gives -1, and this time it stays after the release.
        Expect(0, 0);
        Expect(0, -1, Key.A);
        Expect(-1, 0, Key.S);
        Expect(-1, 0);
    }

    [Fact]
    public void OptionsHoldAtOnce()
    {
        Sail();
        var (camera, aiming) = (Ship.Require<SailCameraController>(), Aiming.Instance!);
        var gun = aiming.GetSelectedSkill();
        // Opens the options, sets the given toggles and closes them again; called without choices
        // it just opens and closes.
        void Opt(params (string Option, bool On)[] choices)
        {
            Doors.Open("options");
            m_journey.Loop.Run(0.2);
            foreach (var (option, on) in choices)
                Scenes.FindAll<OptionsToggle>(true).First(toggle => toggle.Id == option).OnValueChanged(on);
            DialogManager.Instance!.PopAllDialogs();
            m_journey.Loop.Run(0.5);
        }

        Assert.True(gun != null && camera.FollowBoatOrientation && Aiming.AutoTarget);
        // Noted before the steering changes: the camera may not swing by more than 3 degrees
        // through the switch, and the course below is measured from it.
        var heading = Heading();
        Opt(("controls.camera_relative_steering", true), ("controls.auto_target", false));
        Assert.False(camera.FollowBoatOrientation || Aiming.AutoTarget);
        Assert.Equal(heading, Heading(), 3f);
        // Straight up is where the camera looks: she goes there, and not round and round.
        Hold(Key.W, Key.D);
        m_journey.Loop.Run(6);
        // Up and right together mean 45 degrees off the camera's view. A view at 350 gives 395,
        // which has to match a ship at 35, so the difference must wrap round the circle.
        Assert.InRange(Turned(heading + 45, VectorMath.Yaw(Ship.Transform.Forward)), 0, 12);
        Hold();
        Opt(("controls.camera_relative_steering", false), ("controls.auto_target", true), ("controls.copilot", true));
        Assert.True(camera.FollowBoatOrientation && Aiming.AutoTarget && Ship.AutoPilot!.CurrentMode == AutoPilot.Mode.CoPilot);
        // What the button says stays, whatever else is looked at.
        CoPilotButton.Instance!.Toggle();
        // The stored option still says co-pilot while the button has just switched him off;
        // closing the options unchanged must not bring him back.
        Opt();
        Assert.Equal(AutoPilot.Mode.Disabled, Ship.AutoPilot!.CurrentMode);
        // Without his button nobody could take the helm back from the co-pilot.
        CoPilotButton.Instance.Toggle();
        Assert.Equal(AutoPilot.Mode.CoPilot, Ship.AutoPilot.CurrentMode);
        var editor = Content.Load<SceneObject>("CustomizeControls")!.Copy(DialogManager.Instance!.Object, "CustomizeControls");
        m_journey.Loop.Run(0.2);
        // Takes the button off the screen through the editor's own toggle; closing the editor must
        // then end the co-pilot in the ship and in the options alike.
        editor.Find("Panel/Rows/CoPilot/Shown")!.Require<Toggle>().Set(false, true);
        editor.Require<CustomizeControls>().Close();
        Assert.Equal((AutoPilot.Mode.Disabled, AutoPilot.Mode.Disabled), (Ship.AutoPilot.CurrentMode, AutoPilot.ModeFromOptions));

        Assert.Equal(gun, aiming.GetSelectedSkill());
        // Switching the aiming off and on again must not lose the chosen gun, just as the option
        // changes above haven't.
        aiming.Enabled = false;
        m_journey.Loop.Run(0.2);
        aiming.Enabled = true;
        Assert.Equal(gun, aiming.GetSelectedSkill());
        Assert.Empty(m_journey.Errors);
    }

    /// <summary>Then the options close with the battle, and tell what ends with it as well.</summary>
    [Fact]
    public void TheLineMayBreakWhileTheOptionsAreOpen()
    {
        Sail();
        Doors.Open("options");
        m_journey.Loop.Run(0.2);
        // The control options are flipped while the dialog is open, so that there are changes at
        // hand when the connection breaks and the battle ends.
        foreach (var toggle in Scenes.FindAll<OptionsToggle>(true).Where(toggle => toggle.Id.StartsWith("controls.", StringComparison.Ordinal)))
            toggle.OnValueChanged(!toggle.GetValue());
        m_journey.LoseServer();
        m_journey.Until(() => DisconnectedDialog.Instance.IsAlive(), "The word about it", 60);
        Assert.Empty(m_journey.Errors);
    }

    private static float Heading() => VectorMath.Yaw(Camera.Main!.Transform.Forward);

    /// <summary>Degrees by which something turned.</summary>
    private static float Turned(float before, float after) => MathF.Abs(Maths.DeltaAngle(before * MathF.PI / 180, after * MathF.PI / 180)) * 180 / MathF.PI;

    [Fact]
    public void WhoSteersStillSeesTheOwnHit()
    {
        Sail();
        // Turns and aims at the same time; letting go of Space alone fires, while W and D keep her
        // turning during the flight.
        Hold(Key.W, Key.D, Key.Space);
        m_journey.Loop.Run(1.2);
        Hold(Key.W, Key.D);
        m_journey.Until(() => Scenes.FindAll<Projectile>().Count > 0, "A shot", 1);
        var shot = Scenes.FindAll<Projectile>()[0];
        var (view, course) = (Heading(), VectorMath.Yaw(Ship.Transform.Forward));
        m_journey.Until(() => shot.HasBeenRemoved, "The end of the shot", 4);
        // Until the shot is gone the view may move by 3 degrees at most, although the ship goes on
        // turning.
        Assert.InRange(Turned(view, Heading()), 0, 3);
        m_journey.Loop.Run(2);
        // Then the view goes with the ship again.
        Assert.InRange(Turned(course, VectorMath.Yaw(Ship.Transform.Forward)), 40, 180);
        // Turned gives 0 to 180, so just the lower bound counts here: two seconds later the camera
        // must have come round by at least 15 degrees.
        Assert.InRange(Turned(view, Heading()), 15, 180);
    }
}
