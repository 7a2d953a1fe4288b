using Zorth.Engine;

namespace Zorth.Client.Ui;

/// <summary>A hint that is given once, and goes at a tap. Exclusive ones don't come while another is there.</summary>
public sealed class HintBubble : Behaviour, IPointerPress, IPointerRelease, IPointerClick
{
    public delegate void Dismissed();

    private static HintBubble? sm_currentlyShowing;

    [Bound] private bool m_nonMutuallyExclusive;
    private bool m_hasBeenShown;

    public event Dismissed? OnDismissed;

    /// <summary>Shows or hides it; answers whether it has come up.</summary>
    public bool Show(bool show)
    {
        if (!show)
        {
            if (sm_currentlyShowing != this && !m_nonMutuallyExclusive)
                return false;
            Object.Active = false;
            if (sm_currentlyShowing == this)
                sm_currentlyShowing = null;
            OnDismissed?.Invoke();
            return false;
        }
        if (m_hasBeenShown || sm_currentlyShowing.IsAlive() && !m_nonMutuallyExclusive)
            return false;
        m_hasBeenShown = true;
        Object.Active = true;
        if (!m_nonMutuallyExclusive)
            sm_currentlyShowing = this;
        return true;
    }

    public void OnPointerClick(PointerEvent e) => Show(false);

    // Taken, so that nothing below the bubble is pressed.
    public void OnPointerPress(PointerEvent e) { }

    public void OnPointerRelease(PointerEvent e) { }

    protected override void OnDestroy()
    {
        if (sm_currentlyShowing == this)
            sm_currentlyShowing = null;
    }
}
