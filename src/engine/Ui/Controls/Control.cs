using System.Numerics;

namespace Zorth.Engine;

/// <summary>The base of everything that can be pressed. It shows whether it is hovered, pressed, chosen or disabled.</summary>
public abstract class Control : Behaviour, IPointerPress, IPointerRelease, IPointerEnter, IPointerLeave
{
    [Bound] private bool m_interactable = true;
    [Bound] private ControlStyle? m_style;
    [Bound] private Image? m_face;
    [Bound] private SceneObject? m_shine;
    private int m_over, m_presses;

    /// <summary>How far controls without a style move down when pressed.</summary>
    private const float Sinking = 5;

    private bool m_groupAllows = true;
    private ControlState m_shown = ControlState.Normal;
    private bool m_shownChosen, m_shownOnce;

    protected Control() => UiPart = UiPart.Control;

    /// <summary>Whether the control itself is enabled; groups further up can disable it too, see <see cref="Works"/>.</summary>
    public bool Interactable
    {
        get => m_interactable;
        set
        {
            m_interactable = value;
            ShowState();
        }
    }

    public ControlStyle? Style
    {
        get => m_style;
        set
        {
            m_style = value;
            m_shownOnce = false;
            ShowState();
        }
    }

    /// <summary>The image whose look follows the state; that of this object unless another one is set.</summary>
    public Image? Face
    {
        get => m_face ?? Get<Image>();
        set
        {
            m_face = value;
            m_shownOnce = false;
            ShowState();
        }
    }

    /// <summary>Whether it can be used: it is active and interactable, and so are all groups above.</summary>
    public bool Works => IsOn && m_interactable && ControlGroup.IsInteractable(Object);

    public ControlState State => !m_interactable || !m_groupAllows ? ControlState.Off : m_presses > 0 && m_over > 0 ? ControlState.Pressed : m_over > 0 ? ControlState.Hover : ControlState.Normal;

    /// <summary>Whether it is selected among several, or switched on.</summary>
    protected internal virtual bool IsChosen => false;

    protected internal override void OnEnable()
    {
        m_groupAllows = ControlGroup.IsInteractable(Object);
        ShowState();
    }

    protected internal override void OnDisable()
    {
        m_over = m_presses = 0;
        ShowState();
    }

    /// <summary>Called by the drawing of the canvas with the state of the groups above.</summary>
    internal void TellGroups(bool allow)
    {
        if (m_groupAllows == allow)
            return;
        m_groupAllows = allow;
        ShowState();
    }

    internal Colour? ContentColour
    {
        get
        {
            if (m_style == null)
                return null;
            if (State == ControlState.Off)
                return m_style.OffText ?? m_style.Text;
            return IsChosen ? m_style.ChosenText ?? m_style.Text : m_style.Text;
        }
    }

    /// <summary>Updates the look of the control for its state.</summary>
    protected void ShowState()
    {
        if (!HasObject)
            return;
        var (state, chosen) = (State, IsChosen);
        if (m_shownOnce && state == m_shown && chosen == m_shownChosen)
            return;
        (m_shown, m_shownChosen, m_shownOnce) = (state, chosen, true);
        OnState(state, chosen);
    }

    protected virtual void OnState(ControlState state, bool chosen)
    {
        var face = Face;
        if (m_shine != null)
        {
            m_shine.Active = state is ControlState.Hover or ControlState.Pressed;
            Object.Rect.ContentShift = new Vector2(0, state == ControlState.Pressed ? -Sinking : 0);
        }
        if (m_style == null)
        {
            if (face != null)
                face.Tint = state switch
                {
                    ControlState.Pressed => new Colour(0.8f, 0.8f, 0.8f),
                    ControlState.Off => new Colour(0.6f, 0.65f, 0.7f, 0.6f),
                    _ => Colour.White,
                };
            return;
        }
        if (face != null)
        {
            face.Sprite = state switch
            {
                ControlState.Off => m_style.Off ?? m_style.Normal,
                ControlState.Pressed => m_style.Pressed ?? (chosen ? m_style.Chosen : null) ?? m_style.Normal,
                ControlState.Hover when chosen => m_style.ChosenHover ?? m_style.Chosen ?? m_style.Hover ?? m_style.Normal,
                _ when chosen => m_style.Chosen ?? m_style.Normal,
                ControlState.Hover => m_style.Hover ?? m_style.Normal,
                _ => m_style.Normal,
            };
        }
        if (Transform is RectTransform rect)
            rect.ContentShift = new Vector2(0, state == ControlState.Pressed ? m_style.PressedLift : m_style.Lift);
    }

    public virtual void OnPointerPress(PointerEvent e)
    {
        m_presses++;
        ShowState();
    }

    public virtual void OnPointerRelease(PointerEvent e)
    {
        m_presses = Math.Max(0, m_presses - 1);
        ShowState();
    }

    public virtual void OnPointerEnter(PointerEvent e)
    {
        m_over++;
        ShowState();
    }

    public virtual void OnPointerLeave(PointerEvent e)
    {
        m_over = Math.Max(0, m_over - 1);
        ShowState();
    }
}
