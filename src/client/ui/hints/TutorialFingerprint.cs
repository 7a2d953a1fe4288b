using Zorth.Engine;

namespace Zorth.Client.Ui;

/// <summary>A place that a tutorial asks the player to press and hold. If several are shown, any of them will do.</summary>
public sealed class TutorialFingerprint : Behaviour, IPointerPress, IPointerRelease
{
    /// <summary>How many have to be held at once; a mouse can hold only one.</summary>
    public const int Needed = 1;

    private static readonly Colour s_pressed = new(0, 202 / 255f, 0, 1);

    private static int s_currentCount;
    private static bool s_doned;

    [Bound] private UiEvent m_onDone = new();
    [Bound] private UiEvent m_onRelease = new();

    protected override void OnEnable() => (s_currentCount, s_doned) = (0, false);

    public void OnPointerPress(PointerEvent e)
    {
        if (++s_currentCount == Needed)
        {
            m_onDone.Invoke();
            s_doned = true;
        }
        Tint(this, true);
    }

    public void OnPointerRelease(PointerEvent e)
    {
        s_currentCount--;
        Tint(this, false);
        if (s_currentCount == 0 && s_doned)
            m_onRelease.Invoke();
    }

    public static void Tint(Component print, bool isPressed) => print.Get<Image>()?.Colour = isPressed ? s_pressed : Colour.White;
}
