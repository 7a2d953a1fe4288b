using Zorth.Engine;

namespace Zorth.UI;

/// <summary>Tells of two presses within half a second.</summary>
public sealed class DoubleClickButton : Behaviour, IPointerPress
{
    private const float Longest = 0.5f;

    [Bound] private UiEvent m_onDoubleClick = new();
    private float m_lastDownTime;

    public UiEvent OnDoubleClick => m_onDoubleClick;

    public void OnPointerPress(PointerEvent e)
    {
        var now = GameTime.SinceSceneLoad;
        if (now - m_lastDownTime > Longest)
        {
            m_lastDownTime = now;
            return;
        }
        m_lastDownTime = 0;
        DoubleClick();
    }

    public void DoubleClick()
    {
        if (IsOn)
            m_onDoubleClick.Invoke();
    }
}
