using Zorth.Engine;

namespace Zorth.Client.Ui;

/// <summary>A place to press and hold. Of several on the screen any will do.</summary>
public sealed class TutorialFingerprint : Behaviour, IPointerPress, IPointerRelease
{
    /// <summary>Whoever has no touch screen has one pointer.</summary>
    public const int Needed = 1;

    private static readonly Colour s_pressed = new(0, 202 / 255f, 0, 1);

    private static int m_currentCount;
    private static bool m_doned;

    [Bound] private UiEvent m_onDone = new();
    [Bound] private UiEvent m_onRelease = new();

    protected override void OnEnable() => (m_currentCount, m_doned) = (0, false);

    public void OnPointerPress(PointerEvent e)
    {
        if (++m_currentCount == Needed)
        {
            m_onDone.Invoke();
            m_doned = true;
        }
        Tint(this, true);
    }

    public void OnPointerRelease(PointerEvent e)
    {
        m_currentCount--;
        Tint(this, false);
        if (m_currentCount == 0 && m_doned)
            m_onRelease.Invoke();
    }

    public static void Tint(Component print, bool isPressed) => print.Get<Image>()?.Colour = isPressed ? s_pressed : Colour.White;
}
