using System.Numerics;
using Zorth.Client.Battle.Combat;
using Zorth.Client.Battle.Sim;
using Zorth.Client.Platform;
using Zorth.Engine;

namespace Zorth.Client.Battle.Hud;

/// <summary>
/// Turns the camera when the player drags the background of the screen. A tap there cancels the shot, and a double tap moves the camera behind the ship. The
/// camera also moves there by itself if the ship sails on without a target in view, so that the player sees where it goes.
/// </summary>
public sealed class CameraTurningButton : Behaviour
{
    private const float DoubleTapSeconds = 0.5f;

    private const float LookAheadAfter = 2.5f, SailingSpeed = 0.5f;

    /// <summary>A target is unlocked if the camera is turned further away from it than this, in degrees.</summary>
    private const float TargetLostAngle = 60;

    public static readonly ZorthEvent OnTurn = new();

    /// <summary>Degrees for a drag as long as the screen is high.</summary>
    [Bound] private float m_dragTurnAngle = 300;
    private SailCameraController? m_camera;
    private Targeting? m_targeting;
    private Backplane? m_backplane;
    private bool m_dragOngoing;
    private float m_sensitivity = 1;
    private int m_dragOngoingPointerId = -1;
    private double m_lastDownTime, m_firstDownTime;
    private float m_idleSeconds;
    private Vector2 m_lastPointerPos, m_firstPointerPos;

    private SailCameraController? ShipCamera => m_camera.IsAlive() ? m_camera : m_camera = Scenes.FindOne<SailCameraController>();

    protected override void OnCreate()
    {
        if (JoystickInput.IsPresent)
            Object.Active = false;
    }

    protected override void OnStart()
    {
        m_backplane = Scenes.FindTagged("Backplane")?.Get<Backplane>();
        if (m_backplane == null)
            return;
        this.Listen(m_backplane.Clicked, OnClick);
        this.Listen(m_backplane.DragBegun, OnBeginDrag);
        this.Listen(m_backplane.Dragged, OnDrag);
        this.Listen(m_backplane.DragEnded, OnEndDrag);
    }

    protected override void OnEnable() => m_dragOngoing = false;

    protected override void OnUpdate()
    {
        if (ShipCamera is not { Enabled: true, FollowBoatOrientation: true, LooksAhead: false } camera || m_dragOngoing || !SailsAlone())
        {
            m_idleSeconds = 0;
            return;
        }
        m_idleSeconds += GameTime.Delta;
        if (m_idleSeconds >= LookAheadAfter)
            camera.ResetDirection();
    }

    private static bool SailsAlone()
    {
        if (Aiming.Instance is not { ManualAimingActive: false } aiming || InstanceController.Instance?.CurrentPlayerBoat is not { } ship || ship.Predicted.Velocity.Length() < SailingSpeed)
            return false;
        var targeting = aiming.GetTargeting();
        var reach = aiming.GetSelectedSkill()?.Dynamic.max_range ?? 0;
        return targeting.CurrentTarget == null && (targeting.OfferedTarget is not { } offered || Vector3.Distance(offered.Transform.Position, ship.Transform.Position) > reach);
    }

    public void CancelFire()
    {
        if (Aiming.Instance is not { ManualAimingActive: true } aiming || FireButton.Instance is not { } button)
            return;
        button.CancelFire();
        aiming.ZoomDisableTimer = 0;
    }

    private void OnClick(PointerEvent e)
    {
        if (!IsOn || Aiming.Instance is not { } aiming)
            return;
        CancelFire();
        m_targeting = aiming.GetTargeting();
        if (aiming.ManualAimingActive || m_dragOngoing || !ZorthOptions.GetBool("controls.double_tap"))
            return;
        if (GameTime.Time - m_lastDownTime <= DoubleTapSeconds)
        {
            m_lastDownTime = 0;
            ShipCamera?.ResetDirection();
            m_targeting.CurrentTarget = null;
        }
        else
        {
            m_lastDownTime = GameTime.Time;
        }
    }

    private void OnBeginDrag(PointerEvent e)
    {
        if (!IsOn || Aiming.Instance is not { } aiming)
            return;
        m_targeting = aiming.GetTargeting();
        if (m_dragOngoing)
            return;
        ShipCamera?.LockWorldOrientation = true;
        // Read each time, since the player can change it during a battle.
        m_sensitivity = ZorthPrefs.GetFloat(CustomizeControls.CameraSensitivity, 1);
        m_firstDownTime = GameTime.Time;
        m_firstPointerPos = m_lastPointerPos = e.Position;
    }

    private void OnDrag(PointerEvent e)
    {
        if (!IsOn)
            return;
        if (!m_dragOngoing)
        {
            m_dragOngoing = true;
            m_lastPointerPos = e.Position;
            m_dragOngoingPointerId = e.Id;
        }
        // Other fingers may hold the stick or the fire button.
        if (e.Id != m_dragOngoingPointerId || ShipCamera is not { } camera)
            return;
        var turn = (e.Position - m_lastPointerPos) / Device.ScreenHeight * m_dragTurnAngle * m_sensitivity / (Aiming.Instance?.ZoomLevel ?? 1);
        camera.RotateYaw(turn.X);
        camera.RotatePitch(-turn.Y);
        m_lastPointerPos = e.Position;
        OnTurn.Invoke();
    }

    private void OnEndDrag(PointerEvent e)
    {
        if (!IsOn)
            return;
        if (ShipCamera is { } camera)
        {
            camera.LockWorldOrientation = false;
            if (m_targeting is { CurrentTarget: { } target } targeting)
            {
                if (targeting.GetAngleToTarget() > TargetLostAngle || IsFlick(e))
                    targeting.CurrentTarget = null;
                else
                    camera.LookAtTargetBoat(target);
            }
        }
        m_dragOngoing = false;
    }

    /// <summary>Whether a drag was so fast and long that the player wants to look away from the target.</summary>
    private bool IsFlick(PointerEvent e)
    {
        var (way, seconds) = (MathF.Abs(e.Position.X - m_firstPointerPos.X) / Device.ScreenWidth, GameTime.Time - m_firstDownTime);
        return seconds > 0 && way / seconds > 0.4 && way > 0.1f;
    }
}
