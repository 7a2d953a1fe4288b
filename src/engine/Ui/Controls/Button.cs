namespace Zorth.Engine;

public class Button : Control, IPointerClick
{
    [Bound] private UiEvent m_clicked = new();

    /// <summary>Pressed in quick succession on purpose, as an arrow that turns pages is: it waits for no answer.</summary>
    [Bound] private bool m_repeats;

    private Func<bool>? m_isAnswered;

    public UiEvent Clicked => m_clicked;

    internal bool IsAnswered => m_isAnswered?.Invoke() != false;

    /// <summary>False if it waits for no answers.</summary>
    internal bool Await(Func<bool> isAnswered)
    {
        if (!m_repeats)
            m_isAnswered = isAnswered;
        return !m_repeats;
    }

    /// <summary>Does as if it had been tapped, if it works and nothing that it asked for is still to be answered.</summary>
    public void Click()
    {
        if (!Works || !IsAnswered)
            return;
        m_isAnswered = null;
        var (outer, wasPassedOn) = (Presses.Current, Presses.IsPassedOn);
        (Presses.Current, Presses.IsPassedOn) = (this, outer != null);
        m_clicked.Invoke();
        (Presses.Current, Presses.IsPassedOn) = (outer, wasPassedOn);
    }

    public virtual void OnPointerClick(PointerEvent e) => Click();
}
