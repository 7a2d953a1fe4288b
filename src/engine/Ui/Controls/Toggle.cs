namespace Zorth.Engine;

/// <summary>A control that is on or off. Setting the value from code raises no event, except by <see cref="Set"/>.</summary>
public class Toggle : Control, IPointerClick
{
    [Bound] private bool m_value;
    [Bound] private ToggleGroup? m_group;
    [Bound] private SceneObject? m_shownWhenOn;
    [Bound] private SceneObject? m_shownWhenOff;
    [Bound] private UiEvent<bool> m_changed = new();

    /// <summary>Raised after a tap, and by <see cref="Set"/> if asked.</summary>
    public UiEvent<bool> Changed => m_changed;

    public bool Value
    {
        get => m_value;
        set => Set(value, false);
    }

    public ToggleGroup? Group
    {
        get => m_group;
        set
        {
            if (m_group == value)
                return;
            m_group?.Remove(this);
            m_group = value;
            if (OnEnableCalled)
                m_group?.Add(this);
        }
    }

    protected internal override bool IsChosen => m_value;

    /// <summary>Sets the value. In a group the toggle that was on is switched off first.</summary>
    /// <param name="tell">Whether to raise <see cref="Changed"/>.</param>
    public void Set(bool value, bool tell)
    {
        if (m_value == value)
            return;
        if (m_group != null && m_group.IsAlive())
        {
            if (value)
                m_group.SwitchOff(this, tell);
            else if (IsOn && !m_group.MayBeEmpty && !m_group.IsSwitching)
                return;
        }
        m_value = value;
        Show();
        if (tell)
            m_changed.Invoke(value);
    }

    private void Show()
    {
        if (m_shownWhenOn.IsAlive())
            m_shownWhenOn.Active = m_value;
        if (m_shownWhenOff.IsAlive())
            m_shownWhenOff.Active = !m_value;
        ShowState();
    }

    protected internal override void OnEnable()
    {
        base.OnEnable();
        m_group?.Add(this);
        Show();
    }

    protected internal override void OnDisable()
    {
        m_group?.Remove(this);
        base.OnDisable();
    }

    public virtual void OnPointerClick(PointerEvent e) => Click();

    public void Click()
    {
        if (Works)
            Set(!m_value, true);
    }
}
