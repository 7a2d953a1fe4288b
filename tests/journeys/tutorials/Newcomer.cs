/*
 * Plays the combat tutorial with keys and mouse, one frame for each call of Step. Step reads the
 * script's state, lets the reading time pass after a change, and then picks what that state asks
 * for: drive, sail to a ring, look around or fight. Sail works the keys and Turn drags the view
 * with the left button, while Fight joins both. The drag lasts over many frames, so its button and
 * mouse place are kept between calls, and GiveName has to end it before it uses the dialog.
 */
using System.Numerics;
using Zorth.Client.Battle.Combat;
using Zorth.Client.Battle.Tutorials;
using Zorth.Client.Battle.Sim;
using Zorth.Client.Social.Profiles;
using Zorth.Client.Ui;
using Zorth.Engine;

namespace Zorth.Journeys;

/// <summary>Somebody who plays for the first time: reads each bubble, needs a while, and then does what it says.</summary>
/// <param name="slowness">Seconds from a new bubble to the first try.</param>
public sealed class Newcomer(Journey journey, float slowness)
{
    /// <summary>
    /// Each drag starts here, between the bounds of 350 and 1250 at which Turn lets go.
    /// </summary>
    private static readonly Vector2 s_sea = new(1000, 620);

    private readonly Hand m_hand = new(journey);
    private string m_state = "";
    /// <summary>
    /// Game times: when the present state was first seen, and from when the next shot may be fired.
    /// </summary>
    private double m_since, m_nextShot;
    /// <summary>
    /// True while the left button has been told as down; whoever releases it must clear this too,
    /// or the next drag starts with the wrong half.
    /// </summary>
    private bool m_drags;
    private Vector2 m_mouse = s_sea;

    /// <summary>Seconds from the curtain to each state.</summary>
    public Dictionary<string, double> Times { get; } = [];

    /// <summary>
    /// Game time of the first state other than "Wait"; below zero until then.
    /// </summary>
    private double m_begun = -1;

    /// <summary>Plays one frame.</summary>
    public void Step()
    {
        if (CombatTutorialFlow.Instance is not { } script || InstanceController.Instance?.CurrentPlayerBoat is not { } ship)
            return;
        var now = GameTime.Time;
        if (script.State != m_state)
        {
            (m_state, m_since) = (script.State, now);
            if (m_begun < 0 && m_state != "Wait")
                m_begun = now;
            // A state that comes back keeps its first time, since TryAdd leaves an entry alone.
            Times.TryAdd(m_state, now - m_begun);
        }
        // With a slowness of 2, a state seen at 10.0 is acted on from 12.0. The four named states
        // don't wait, so a fight that is under way isn't broken off at each change.
        if (now - m_since < slowness && m_state is not ("HoldManualAiming" or "EnterDestroyMore" or "ExitDestroyMore" or "LastRaider"))
        {
            m_hand.Hold();
            return;
        }
        switch (m_state)
        {
            case "Follow":
                m_hand.Hold(Key.W);
                break;
            case "ExitFollow" or "TakeTheLead":
                if (Engine.Scenes.FindOne<TutorialMoveTarget>() is { } ring)
                    Sail(ship, ring.Transform.Position);
                break;
            case "EnterLook":
                m_hand.Hold();
                // 0.4 lies above the 0.12 at which Turn is content, so the view goes on turning,
                // 24 pixels a frame, until the state changes.
                Turn(0.4f);
                break;
            case "HoldManualAiming":
                if (now - m_since > 0.6)
                    m_hand.Hold();
                break;
            case "ExitLook" or "ShootStationary" or "Hit" or "Destroy" or "EnterDestroyMore" or "ExitDestroyMore" or "LastRaider":
                Fight(ship, now);
                break;
            default:
                m_hand.Hold();
                break;
        }
    }

    /// <summary>
    /// Signed angle in radians from the camera's view to the way, seen from above: height is left
    /// out.
    /// </summary>
    private static float Off(Vector3 way)
    {
        var ahead = SimpleCamera.Instance!.Camera!.Transform.Forward;
        return Maths.DeltaAngle(MathF.Atan2(ahead.X, ahead.Z), MathF.Atan2(way.X, way.Z));
    }

    /// <summary>W drives, A and D turn the bow.</summary>
    private void Sail(PlayerBoat ship, Vector3 to, bool fires = false)
    {
        var way = to - ship.Canonical.Position;
        var off = Maths.DeltaAngle(ship.Canonical.Orientation, MathF.Atan2(way.X, way.Z));
        List<Key> keys = [Key.W];
        // Within 0.15 radians, about 9 degrees, the boat runs straight; without this margin it
        // would swing between A and D.
        if (MathF.Abs(off) > 0.15f)
            keys.Add(off > 0 ? Key.D : Key.A);
        if (fires)
            keys.Add(Key.Space);
        m_hand.Hold([.. keys]);
    }

    /// <summary>Drags the sea until something is in the middle; true once it is.</summary>
    private bool Turn(float off)
    {
        if (MathF.Abs(off) < 0.12f)
        {
            if (m_drags)
                Input.TellButton(MouseButton.Left, false);
            m_drags = false;
            return true;
        }
        // A drag starts at s_sea, and one that has left the bounds is let go and brought back
        // there. The release comes before the jump and the press after it, so the jump itself
        // doesn't turn the view. The next frame presses again.
        if (!m_drags || m_mouse.X is < 350 or > 1250)
        {
            if (m_drags)
                Input.TellButton(MouseButton.Left, false);
            m_mouse = s_sea;
            Input.TellMouse(m_mouse);
            if (!m_drags)
                Input.TellButton(MouseButton.Left, true);
            m_drags = !m_drags;
            return false;
        }
        // An angle of 0.2 moves the mouse by 12 pixels; from about 0.42 on the limit of 25 a frame
        // holds.
        m_mouse.X += Math.Clamp(off * 60, -25, 25);
        Input.TellMouse(m_mouse);
        return false;
    }

    private void Fight(PlayerBoat ship, double now)
    {
        // MinBy gives null when no living, visible boat of another team is left, and the next test
        // needs that.
        var enemy = InstanceController.Instance!.Boats.Values.Where(boat => boat is { Dead: false, Visible: true } && boat.Player.Team != ship.Player.Team)
            .MinBy(boat => Vector3.DistanceSquared(boat.Canonical.Position, ship.Canonical.Position));
        if (enemy == null)
        {
            // Where the raiders come from.
            Sail(ship, new Vector3(4, 0, 4));
            return;
        }
        var way = enemy.Predicted.Position - ship.Canonical.Position;
        var sees = Turn(Off(way));
        // The view has been turned already, but a weak boat neither sails nor shoots. The key is
        // down for one half second and up for the next: at 10.0 the count is 20 and it is pressed,
        // at 10.5 it is 21 and let go.
        if (ship.HP < 1200)
        {
            // Again and again: the kit may not have been ready the first time.
            m_hand.Hold((int)(now * 2) % 2 == 0 ? [Key.Digit2] : []);
            return;
        }
        // In "ExitLook" the pupil only aims. Without a selected skill the cooldown is null, which
        // isn't 0, so nothing is fired.
        var fires = sees && m_state != "ExitLook" && now > m_nextShot && Aiming.Instance?.GetSelectedSkill()?.TotalCooldown() == 0;
        // Pressed for some frames, as people do.
        if (fires && now > m_nextShot + 0.15)
            m_nextShot = now + 0.4;
        // Farther away than 6 it closes in and shoots on the way; nearer it stays and only shoots.
        if (way.Length() > 6)
            Sail(ship, enemy.Predicted.Position, fires);
        else if (fires)
            m_hand.Hold(Key.Space);
        else
            m_hand.Hold();
    }

    /// <summary>Gives the name that is asked for.</summary>
    public void GiveName(string name)
    {
        m_hand.Hold();
        // A button still down from the fight would spoil the click on the dialog.
        if (m_drags)
            Input.TellButton(MouseButton.Left, false);
        m_drags = false;
        journey.Until(() => DialogManager.Instance?.TopMostDialog is InputNameDialog, "The question for a name");
        journey.Loop.Run(0.5);
        m_hand.Write(name);
        var ok = DialogManager.Instance!.TopMostDialog!.Object.Find("Ok")!;
        journey.Until(() => ok.Get<ControlGroup>()!.Interactable, "The word that the name is free");
        m_hand.Click(ok);
    }
}
