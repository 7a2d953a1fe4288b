namespace Zorth.Engine;

public class Button : Control, IPointerClick
{
    [Bound] private UiEvent m_clicked = new();

    /// <summary>Whether players press it several times in a row on purpose, like an arrow that turns pages. Then it doesn't wait for answers.</summary>
    [Bound] private bool m_repeats;

    private Func<bool>? m_isAnswered;

    public UiEvent Clicked => m_clicked;

    internal bool IsAnswered => m_isAnswered?.Invoke() != false;

    /// <summary>Blocks further presses until the question that a press has asked is answered. Returns false if this button doesn't wait.</summary>
    internal bool Await(Func<bool> isAnswered)
    {
        if (!m_repeats)
            m_isAnswered = isAnswered;
        return !m_repeats;
    }

    /// <summary>Clicks the button from code, if it works and doesn't wait for an answer.</summary>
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
