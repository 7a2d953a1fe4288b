namespace Zorth.Engine;

public class Button : Control, IPointerClick
{
    [Bound] private UiEvent m_clicked = new();

    /// <summary>Pressed in quick succession on purpose, as an arrow that turns pages is: it waits for no answer.</summary>
    [Bound] private bool m_repeats;

    private Func<bool>? m_isAnswered;

    public UiEvent Clicked => m_clicked;

    internal void Await(Func<bool> isAnswered)
    {
        if (!m_repeats)
            m_isAnswered = isAnswered;
    }

    /// <summary>Does as if it had been tapped, if it works and nothing that it asked for is still to be answered.</summary>
    public void Click()
    {
        if (!Works || m_isAnswered?.Invoke() == false)
            return;
        m_isAnswered = null;
        var outer = Presses.Current;
        Presses.Current = this;
        m_clicked.Invoke();
        Presses.Current = outer;
    }

    public virtual void OnPointerClick(PointerEvent e)
    {
        // An answer within a double click is one that nobody has seen.
        if (e.ClickCount < 2 || m_isAnswered == null)
            Click();
    }
}
