namespace Zorth.Engine;

public class Button : Control, IPointerClick
{
    [Bound] private UiEvent m_clicked = new();

    public UiEvent Clicked => m_clicked;

    /// <summary>Does as if it had been tapped, if it works.</summary>
    public void Click()
    {
        if (Works)
            m_clicked.Invoke();
    }

    public virtual void OnPointerClick(PointerEvent e)
    {
        if (e.Button == MouseButton.Left)
            Click();
    }
}
