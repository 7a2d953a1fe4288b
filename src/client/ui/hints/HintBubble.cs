using Zorth.Engine;

namespace Zorth.Client.Ui;

/// <summary>A hint that is shown only once, and closes at a tap. Unless it is set otherwise, it doesn't appear while another hint is shown.</summary>
public sealed class HintBubble : Behaviour, IPointerPress, IPointerRelease, IPointerClick
{
    public delegate void Dismissed();

    private static HintBubble? s_currentlyShowing;

    [Bound] private bool m_nonMutuallyExclusive;
    private bool m_hasBeenShown;

    public event Dismissed? OnDismissed;

    /// <summary>Shows or hides the hint. Returns whether it has appeared.</summary>
    public bool Show(bool show)
    {
        if (!show)
        {
            if (s_currentlyShowing != this && !m_nonMutuallyExclusive)
                return false;
            Object.Active = false;
            if (s_currentlyShowing == this)
                s_currentlyShowing = null;
            OnDismissed?.Invoke();
            return false;
        }
        if (m_hasBeenShown || s_currentlyShowing.IsAlive() && !m_nonMutuallyExclusive)
            return false;
        m_hasBeenShown = true;
        Object.Active = true;
        if (!m_nonMutuallyExclusive)
            s_currentlyShowing = this;
        return true;
    }

    public void OnPointerClick(PointerEvent e) => Show(false);

    // Taken, so that nothing below the bubble is pressed.
    public void OnPointerPress(PointerEvent e) { }

    public void OnPointerRelease(PointerEvent e) { }

    protected override void OnDestroy()
    {
        if (s_currentlyShowing == this)
            s_currentlyShowing = null;
    }
}
