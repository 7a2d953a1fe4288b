using System.Numerics;
using Zorth.Client.Battle.Combat;
using Zorth.Client.Battle.Sim;
using Zorth.Client.Platform;
using Zorth.Engine;
using Zorth.Rules.Tables;

namespace Zorth.Client.Battle.Hud;

/// <summary>
/// The stick on the screen that steers the ship. Its axes are throttle and rudder, or it points to where the ship should go, relative to the camera.
/// While the co-pilot steers, the stick shows its commands.
/// </summary>
public sealed partial class Joystick : Behaviour, ISteeringStick, IPointerPress, IPointerRelease, IDrag
{
    public enum JoystickMode
    {
        /// <summary>The stick stays at its position in the layout. In all other modes it moves to the finger.</summary>
        DEFAULT,
        CONTEXTUAL,

        /// <summary>The stick moves so that a throttle that was set before is kept.</summary>
        CONTEXTUAL_STICKY,

        /// <summary>The stick moves so that its knob, not its middle, is at the finger.</summary>
        CONTEXTUAL_RELATIVE,
    }

    public enum Direction
    {
        NONE,
        FORWARD,
        BACKWARD,
    }

    private const float GlideSpeed = 10, JumpDistance = 25;

    /// <summary>Raised when the player takes the stick.</summary>
    public static readonly ZorthEvent OnMove = new();

    [Bound] private Image m_joystickManual = null!;
    [Bound] private Image m_joystickAuto = null!;
    [Bound] private Image m_background = null!;
    [Bound] private Image m_reversingSector = null!;
    [Bound] private SceneObject m_arrows = null!;

    /// <summary>The area round the stick that reacts to fingers. It is larger in the modes in which the stick moves to them.</summary>
    [Bound] private SceneObject? m_inputReceiver;

    /// <summary>The dead zones of rudder (X) and throttle (Y), as shares of the full way.</summary>
    [Bound] private Vector2 m_deadZone = new(0.1f, 0.5f);

    /// <summary>The dead zone in the mode in which the stick points to a direction. Only X is used.</summary>
    [Bound] private Vector2 m_deadZoneSR = new(0.95f, 0.95f);

    /// <summary>Raised with the player's rudder, from -1 to 1; positive is to port.</summary>
    [Bound] private UiEvent<float> m_steered = new();
    private Vector2 m_position;
    private ControlGroup? m_canvasGroup;
    private CustomizedControl? m_customizedControl;
    private List<KeyFinger> m_keys = [];
    private JoystickMode m_joystickMode;
    private bool m_sticky, m_cameraRelativeSteering;
    private float m_maxDistance = 1;

    /// <summary>The throttle's position when the player took the stick.</summary>
    private float m_throttleBefore;

    /// <summary>Whether a finger or a key holds the stick.</summary>
    public bool IsHeld { get; private set; }

    private RectTransform Ring => m_background.Object.Rect;

    private static PlayerBoat? Ship => InstanceController.Instance?.CurrentPlayerBoat is { } ship && ship.IsAlive() ? ship : null;

    protected override void OnCreate()
    {
        if (JoystickInput.IsPresent)
            Object.Active = false;
        InstanceController.ActiveJoystick = this;
        m_canvasGroup = Get<ControlGroup>();
    }

    protected override void OnDestroy()
    {
        if (InstanceController.ActiveJoystick == this)
            InstanceController.ActiveJoystick = null;
    }

    protected override void OnStart()
    {
        m_maxDistance = Ring.Width / 2;
        m_customizedControl = Get<CustomizedControl>();
        m_keys = Object.GetAll<KeyFinger>();
        ReadOptions();
        this.Listen(ZorthOptions.Changed, ReadOptions);
    }

    private void ReadOptions()
    {
        m_sticky = ZorthOptions.GetBool("controls.sticky_throttle");
        var pointed = m_cameraRelativeSteering;
        m_cameraRelativeSteering = ZorthOptions.GetBool("controls.camera_relative_steering");
        // The stick's position has another meaning in the new mode.
        if (pointed != m_cameraRelativeSteering && m_position != Vector2.Zero)
            Stop();
        SetJoystickMode(ZorthOptions.GetBool("controls.joystick_mode") ? JoystickMode.CONTEXTUAL_RELATIVE : JoystickMode.DEFAULT);
        m_reversingEnabled = m_cameraRelativeSteering && ZorthOptions.GetBool("controls.reversing_enabled");
        m_reversingAngle = m_reversingEnabled ? StaticData.GetConfigFloatOrDefault("CONTROLS_REVERSING_ANGLE", 140) : 0;
        m_reversingSector.Object.Active = m_reversingEnabled;
        m_reversingSector.Fill = m_reversingAngle / 360;
        Turn(m_arrows, m_reversingEnabled ? 90 - m_reversingAngle / 2 : 0);
    }

    protected override void OnEnable() => SetPosition(Vector2.Zero, false);

    protected override void OnDisable()
    {
        Ship?.SetThrottle(0, disturbAutoPilot: true);
        Ship?.SetTurning(0, disturbAutoPilot: true);
    }

    private static void Turn(SceneObject o, float degrees) => o.Transform.LocalAngles = new Vector3(0, 0, degrees);

    /// <summary>The position of the knob relative to the ring's middle. It may still be moving there.</summary>
    public Vector2 GetPosition() => m_position;

    public void SetPosition(Vector2 position, bool smooth)
    {
        m_position = position;
        if (!smooth)
            Shown = position;
    }

    /// <summary>The position at which the knob is drawn, which is never outside the ring.</summary>
    private Vector2 Shown
    {
        get => m_joystickManual.Object.Rect.AnchoredPosition;
        set => m_joystickManual.Object.Rect.AnchoredPosition = m_joystickAuto.Object.Rect.AnchoredPosition = Limit(value, m_maxDistance);
    }

    public bool IsManual
    {
        get => m_joystickManual.Object.Active;
        set
        {
            if (value == IsManual)
                return;
            m_joystickManual.Object.Active = value;
            m_joystickAuto.Object.Active = !value;
        }
    }

    public void ResetPosition() => SetPosition(Vector2.Zero, false);

    public void SetJoystickMode(JoystickMode mode)
    {
        m_joystickMode = mode;
        m_inputReceiver?.Transform.LocalScale = new Vector3(mode == JoystickMode.DEFAULT ? 1 : 2);
    }

    public void SetTargetDirection(float turning, float throttle, Vector3 worldDirection)
    {
        if (!m_cameraRelativeSteering)
        {
            m_position = m_maxDistance * new Vector2(turning, throttle);
            return;
        }
        if (worldDirection.LengthSquared() < 1e-10f)
        {
            SetPosition(Vector2.Zero, false);
            return;
        }
        var (sin, cos) = MathF.SinCos((VectorMath.Yaw(worldDirection) - VectorMath.Yaw(CameraForward)) * MathF.PI / 180);
        m_position = m_maxDistance * new Vector2(sin, cos);
    }

    public void Stop()
    {
        Ship?.SetThrottle(0, disturbAutoPilot: true);
        Ship?.SetTurning(0, disturbAutoPilot: true);
        SetPosition(Vector2.Zero, false);
    }

    public static float DeadZone(float value, float threshold) => value > -threshold && value < threshold ? 0 : value;

    public static float ClampToFull(float value, float threshold) => value >= threshold ? 1 : value <= -threshold ? -1 : 0;

    private static Vector2 Limit(Vector2 v, float length) => v.Length() > length ? Vector2.Normalize(v) * length : v;

    private Vector2 ToRing(PointerEvent e) =>
        CanvasCameras.ToLocal(Ring, e.Position, GetInParents<Canvas>()?.Camera, out var point) ? point : m_position;

    public void OnPointerPress(PointerEvent e)
    {
        IsHeld = true;
        ReadOptions();
        m_throttleBefore = m_position.Y;
        if (m_joystickMode != JoystickMode.DEFAULT && !e.IsKey)
            MoveToFinger(e);
        OnMove.Invoke();
        OnDrag(e);
        Ship?.SetAutoPilotSuppressed(true);
    }

    private void MoveToFinger(PointerEvent e)
    {
        m_customizedControl?.StopRecentering();
        var centre = e.Position;
        var scale = Ring.WorldScale.X;
        if (m_joystickMode == JoystickMode.CONTEXTUAL_STICKY && m_sticky)
        {
            centre.Y += Object.Transform.Position.Y - m_joystickManual.Object.Transform.Position.Y;
        }
        else if (m_joystickMode == JoystickMode.CONTEXTUAL_RELATIVE)
        {
            var knob = Limit(ToRing(e), m_maxDistance);
            SetPosition(knob, false);
            centre -= knob * scale;
        }
        // The ring stays on the screen.
        var least = Ring.Size * Ring.Pivot * scale;
        Object.Transform.Position = new Vector3(Vector2.Max(centre, least), Object.Transform.Position.Z);
    }

    public void OnDrag(PointerEvent e)
    {
        if (m_canvasGroup is { Interactable: false })
        {
            e.CancelDrag();
            return;
        }
        var point = ToRing(e);
        if (m_cameraRelativeSteering)
        {
            Point(point);
            return;
        }
        // Keys that only turn the ship don't change its speed. Those for ahead and astern together stop it.
        if (m_sticky && e.IsKey && MathF.Abs(point.Y) < m_deadZone.Y * m_maxDistance && !m_keys.Exists(static keys => keys.HoldsUpAndDown))
            point.Y = m_position.Y;
        // The range is a square, not a circle, so that full throttle and full rudder are possible together.
        SetPosition(Vector2.Clamp(point, new Vector2(-m_maxDistance), new Vector2(m_maxDistance)), false);
        var throttle = ClampToFull(m_position.Y / m_maxDistance, m_deadZone.Y);
        var turning = DeadZone(m_position.X / m_maxDistance, m_deadZone.X);
        Steer(throttle, throttle < 0 ? -turning : turning, true);
    }

    public void OnPointerRelease(PointerEvent e)
    {
        IsHeld = false;
        var point = ToRing(e);
        if (m_cameraRelativeSteering)
        {
            ReleasePointing(point);
        }
        else
        {
            var height = e.IsKey ? m_position.Y : point.Y;
            // A key for the opposite direction only stops the ship. The next press makes it move the other way.
            if (!m_sticky || MathF.Abs(height) < m_deadZone.Y * m_maxDistance || e.IsKey && height * m_throttleBefore < 0)
                height = 0;
            SetPosition(Limit(new Vector2(0, height), m_maxDistance), false);
            Steer(ClampToFull(m_position.Y / m_maxDistance, m_deadZone.Y), 0, true);
        }
        if (m_joystickMode != JoystickMode.DEFAULT)
            m_customizedControl?.StartRecentering();
        Ship?.SetAutoPilotSuppressed(false);
    }

    private void Steer(float throttle, float turning, bool disturbs)
    {
        m_steered.Invoke(-turning);
        Ship?.SetThrottle(throttle, disturbs);
        Ship?.SetTurning(turning, disturbs);
    }

    protected override void OnUpdate()
    {
        Glide();
        if (m_cameraRelativeSteering && Ship is { } ship)
            SteerToPointedDirection(ship);
    }

    private void Glide()
    {
        var way = Limit(m_position, m_maxDistance) - Shown;
        if (way.LengthSquared() < 1e-10f)
            return;
        Shown += way.Length() < JumpDistance ? way : way * Math.Clamp(GlideSpeed * GameTime.Delta, 0, 1);
    }
}
