/*
 * Polls the gamepad once a frame and passes its state to the player's boat, its camera, the aim,
 * the target lock and the skills. Boat and camera are cached and looked up again when they are no
 * longer alive; until both are found, no input is handled. The right stick turns the camera, or
 * moves the aim while the right trigger or the stick's own button is held. Letting go fires, and
 * the time of that shot then keeps a held stick from turning the camera for a moment.
 */
using System.Numerics;
using Zorth.Client.Battle.Combat;
using Zorth.Client.Battle.Sim;
using Zorth.Engine;

namespace Zorth.Client.Battle.Hud;

/// <summary>Steers, looks, aims and fires with a gamepad. It switches itself off unless <see cref="JoystickInput.IsPresent"/>, which is never true: the controls on the screen stay.</summary>
[UpdateOrder(UpdateOrders.Sticks)]
public sealed class JoystickControls : Behaviour
{
    /// <summary>For so many seconds after a shot a stick that is still held doesn't turn the camera.</summary>
    private const float AimsAfterShotSeconds = 1;

    /// <summary>Degrees a second.</summary>
    [Bound] private float m_cameraTurnSensitivity = 120;
    private bool m_targetWasToggled, m_pressedPrevious;
    /// <summary>
    /// Holds the GameTime.Time of the last shot, not the seconds since then; -1 means that there is
    /// no shot to wait for.
    /// </summary>
    private double m_timeSinceLastShot = -1;
    private PlayerBoat? m_pb;
    private SailCameraController? m_camera;

    protected override void OnCreate()
    {
        if (!JoystickInput.IsPresent)
            Enabled = false;
    }

    protected override void OnUpdate()
    {
        // The camera is a child of the boat, so it is dropped together with it and searched for in
        // the new one.
        if (!m_pb.IsAlive())
            (m_pb, m_camera) = (InstanceController.Instance?.CurrentPlayerBoat, null);
        if (!m_pb.IsAlive())
            return;
        if (!m_camera.IsAlive())
            m_camera = m_pb.GetInChildren<SailCameraController>();
        if (!m_camera.IsAlive())
            return;
        JoystickInput.Update();
        m_pb.SetTurning(JoystickInput.GetAxis(JoystickInput.Axis.StickLeftX), disturbAutoPilot: true);
        m_pb.SetThrottle(JoystickInput.GetAxis(JoystickInput.Axis.StickLeftY), disturbAutoPilot: true);
        var stick = new Vector2(JoystickInput.GetAxis(JoystickInput.Axis.StickRightX), JoystickInput.GetAxis(JoystickInput.Axis.StickRightY));
        var isAiming = JoystickInput.GetAxis(JoystickInput.Axis.TriggerRight) > 0 || JoystickInput.GetButton(JoystickInput.Button.StickRight);
        TurnCamera(m_camera, stick, isAiming);
        if (Aiming.Instance is { } aiming)
            Aim(aiming, stick, isAiming);
        LockTarget();
        ChooseSkills();
    }

    private void TurnCamera(SailCameraController camera, Vector2 stick, bool isAiming)
    {
        // A stick back in its middle ends the pause early, so the next push turns the camera at
        // once.
        if (stick == Vector2.Zero)
            m_timeSinceLastShot = -1;
        // After a shot at 20.0, a stick still held at 20.6 is ignored (20.0 >= 19.6), but at 21.1
        // it turns the camera again (20.0 < 20.1).
        if (isAiming || stick == Vector2.Zero || m_timeSinceLastShot >= GameTime.Time - AimsAfterShotSeconds)
        {
            camera.LockWorldOrientation = false;
            return;
        }
        if (!camera.LockWorldOrientation)
            camera.LockWorldOrientation = true;
        // Scaled by the frame's time, so that the speed doesn't depend on the frame rate: a full
        // stick over 0.02 seconds turns by 2.4 degrees.
        camera.RotateYaw(stick.X * GameTime.Delta * m_cameraTurnSensitivity);
        camera.RotatePitch(stick.Y * GameTime.Delta * -m_cameraTurnSensitivity);
    }

    private void Aim(Aiming aiming, Vector2 stick, bool isAiming)
    {
        // Comparing with the last frame finds the moments of pressing and letting go. After a
        // cancel, ManualAimingActive stays off while the trigger is held, so aiming again takes a
        // new press.
        if (isAiming && !m_pressedPrevious)
        {
            aiming.ManualAimingActive = true;
            aiming.AimVizObj?.Active = true;
        }
        else if (!isAiming && m_pressedPrevious)
        {
            Fire(aiming);
        }
        else if (isAiming && aiming.ManualAimingActive)
        {
            // Otherwise the stick sets the offset directly: at 0.5 and a ZoomLevel of 2, X becomes
            // 0.25 * 2 = 0.5. Z is kept.
            if (JoystickInput.GetButtonDown(JoystickInput.Button.StickLeft))
                Cancel(aiming);
            else
                aiming.Offset = new Vector3(SignedSquare(stick.X), SignedSquare(stick.Y), 0) * aiming.ZoomLevel + Vector3.UnitZ * aiming.Offset.Z;
        }
        m_pressedPrevious = isAiming;
    }

    /// <summary>The square with the sign of the value, which makes the stick less sensitive near its middle.</summary>
    private static float SignedSquare(float value) => value * MathF.Abs(value);

    private void Fire(Aiming aiming)
    {
        if (!aiming.ManualAimingActive)
            return;
        // Only a shot that was really fired starts the camera's pause, but the aim ends either
        // way.
        if (aiming.Fire())
            m_timeSinceLastShot = GameTime.Time;
        Cancel(aiming);
    }

    private static void Cancel(Aiming aiming)
    {
        aiming.ManualAimingActive = false;
        aiming.CancelFire();
        aiming.AimVizObj?.Active = false;
    }

    /// <summary>Locks the target while the bumper is held.</summary>
    private void LockTarget()
    {
        // Waits for the opposite edge each time: pressing toggles once, letting go toggles back.
        var toggles = m_targetWasToggled ? JoystickInput.GetButtonUp(JoystickInput.Button.BumperLeft) : JoystickInput.GetButtonDown(JoystickInput.Button.BumperLeft);
        if (!toggles)
            return;
        LockTargetButton.Instance?.ToggleTarget();
        m_targetWasToggled = !m_targetWasToggled;
    }

    private static void ChooseSkills()
    {
        if (CombatSkills.Instance is not { } skills)
            return;
        if (JoystickInput.GetButtonDown(JoystickInput.Button.BumperRight))
            skills.SelectNextActivatable(1);
        // Relies on the four buttons from KeyA on having consecutive values, in the order of the
        // skills.
        for (var i = 0; i < 4; i++)
        {
            if (JoystickInput.GetButtonDown(JoystickInput.Button.KeyA + i))
                skills.SelectInstant(i);
        }
    }
}
