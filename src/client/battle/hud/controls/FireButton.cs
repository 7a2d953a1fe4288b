using System.Numerics;
using Zorth.Client.Battle.Combat;
using Zorth.Client.Ui;
using Zorth.Engine;

namespace Zorth.Client.Battle.Hud;

/// <summary>The fire button. The player holds it to aim, drags it to move the aim and releases it to fire, except in the areas that cancel the shot.</summary>
public sealed class FireButton : SingletonBehaviour<FireButton>, IPointerPress, IPointerRelease, IDrag
{
    /// <summary>The share of the screen along each edge in which a release cancels the shot.</summary>
    public const float CancelMargin = 0.02f;

    /// <summary>An option for developers, which is stored but has no effect.</summary>
    private const string AutoFire = "controls.autofire";

    public static readonly ZorthEvent OnAim = new();
    public static readonly ZorthEvent OnFire = new();
    public static readonly ZorthEvent OnRelease = new();
    public static readonly ZorthEvent OnCancel = new();

    /// <summary>The movable part, which follows the finger.</summary>
    [Bound] private Image m_fireButton = null!;
    [Bound] private Image m_redBackground = null!;
    [Bound] private Image m_greenBackground = null!;
    [Bound] private SceneObject? m_cancelButton;
    [Bound] private RectTransform? m_shotCancelArea;
    [Bound] private SceneObject m_zoomButton = null!;
    private float m_maxDistance, m_distOnScreen;
    private bool m_cancelButtonDisabled;

    /// <summary>Whether releasing the button now would cancel the shot.</summary>
    public bool ShouldCancel { get; private set; }

    /// <summary>Whether the button was pressed with the mouse, not with a key or a finger.</summary>
    public bool IsUnderMouse { get; private set; }

    /// <summary>How far the movable part can be dragged, in pixels.</summary>
    public float DistanceOnScreen => m_greenBackground.Object.Rect.Width / 2 * Object.Transform.WorldScale.X;

    public RectTransform Thumb => m_fireButton.Object.Rect;

    protected override void OnCreate()
    {
        base.OnCreate();
        if (JoystickInput.IsPresent)
            Object.Active = false;
    }

    protected override void OnEnable()
    {
        m_cancelButton?.Active = false;
        DebugMenu.AddToggle(this, "AutoFire", ZorthPrefs.GetBool(AutoFire), on => ZorthPrefs.SetBool(AutoFire, on));
        DebugMenu.AddToggle(this, "Zoom button", m_zoomButton.Active, on => m_zoomButton.Active = on);
    }

    protected override void OnDisable()
    {
        DebugMenu.Remove(this);
        if (Aiming.Instance is not { } aiming)
            return;
        CancelFire();
        aiming.ZoomDisableTimer = 0;
    }

    protected override void OnUpdate()
    {
        if (Aiming.Instance is not { } aiming || aiming.GetSelectedSkill() is not { } skill)
            return;
        var cooling = skill.TotalCooldown() != 0;
        var ready = !cooling && !ShouldCancel;
        m_greenBackground.Object.Active = ready;
        m_redBackground.Object.Active = !ready;
        m_fireButton.Colour = cooling ? ZorthColors.disabled : Colour.White;
        if (aiming.ManualAimingActive && skill.Static.IsRapidFire && aiming.Fire())
            OnFire.Invoke();
    }

    public void OnPointerPress(PointerEvent e)
    {
        m_maxDistance = m_greenBackground.Object.Rect.Width / 2;
        m_distOnScreen = DistanceOnScreen;
        m_cancelButtonDisabled = ZorthPrefs.GetBool(ControlLayout.CancelFire + ".disabled");
        ShouldCancel = false;
        IsUnderMouse = e.Id == PointerEvent.Mouse;
        if (Aiming.Instance is { } aiming)
        {
            aiming.IsByMouse = IsUnderMouse || e.Id == WASDControls.TriggerFinger;
            aiming.ManualAimingActive = true;
            aiming.AimVizObj?.Active = true;
            m_cancelButton?.Active = !m_cancelButtonDisabled;
        }
        OnAim.Invoke();
    }

    public void OnDrag(PointerEvent e)
    {
        if (Aiming.Instance is not { ManualAimingActive: true, IsByMouse: false } aiming)
            return;
        var way = e.Position - e.PressPosition;
        var pull = way * (m_maxDistance / m_distOnScreen);
        Thumb.AnchoredPosition = pull.Length() > 1e-5f ? Vector2.Normalize(pull) * MathF.Min(pull.Length(), m_maxDistance) : Vector2.Zero;
        aiming.Offset = new Vector3(way / (aiming.ZoomLevel * m_distOnScreen), aiming.Offset.Z);
        ShouldCancel = ShouldCancelFire(e);
    }

    public void OnPointerRelease(PointerEvent e)
    {
        if (Aiming.Instance is not { } aiming)
            return;
        if (ShouldCancelFire(e))
        {
            CancelFire();
            aiming.ZoomDisableTimer = 0;
        }
        if (aiming.ManualAimingActive)
        {
            if (aiming.Fire())
                OnFire.Invoke();
            CancelFire();
        }
        if (aiming.Release())
            OnRelease.Invoke();
    }

    public bool ShouldCancelFire(PointerEvent e)
    {
        // A player who switches to another window doesn't want to fire.
        if (!Device.IsFocused)
            return true;
        // The areas don't exist for mouse and keys, which have other ways to cancel: the mouse's pointer doesn't move while it aims.
        if (m_cancelButtonDisabled || Aiming.Instance is { IsByMouse: true })
            return false;
        return !FiringArea.Contains(e.Position) || m_shotCancelArea is { } area && area.Object.ActiveInScene && CanvasCameras.Contains(area, e.Position, null);
    }

    /// <summary>The part of the screen in which releasing the button fires.</summary>
    private static Rect FiringArea
    {
        get
        {
            var screen = new Vector2(Device.ScreenWidth, Device.ScreenHeight);
            // The second margin is a share of what the first one left.
            return new Rect(screen * CancelMargin, screen * ((1 - CancelMargin) * (1 - CancelMargin)));
        }
    }

    /// <summary>Stops aiming without a shot.</summary>
    public void CancelFire()
    {
        if (Aiming.Instance is { } aiming)
        {
            aiming.ManualAimingActive = false;
            aiming.CancelFire();
            aiming.AimVizObj?.Active = false;
        }
        Thumb.AnchoredPosition = Vector2.Zero;
        m_cancelButton?.Active = false;
        ShouldCancel = false;
        OnCancel.Invoke();
    }
}
