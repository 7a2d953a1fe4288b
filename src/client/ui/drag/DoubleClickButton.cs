using Zorth.Engine;

namespace Zorth.Client.Ui;

/// <summary>Raises an event for two presses within half a second.</summary>
public sealed class DoubleClickButton : Behaviour, IPointerPress
{
    private const float LongestSeconds = 0.5f;

    [Bound] private UiEvent m_onDoubleClick = new();
    private float? m_lastDownTime;

    public UiEvent OnDoubleClick => m_onDoubleClick;

    public void OnPointerPress(PointerEvent e)
    {
        var now = GameTime.SinceSceneLoad;
        if (now - m_lastDownTime <= LongestSeconds)
        {
            // A third press begins a new pair.
            m_lastDownTime = null;
            DoubleClick();
            return;
        }
        m_lastDownTime = now;
    }

    public void DoubleClick()
    {
        if (IsOn)
            m_onDoubleClick.Invoke();
    }
}
