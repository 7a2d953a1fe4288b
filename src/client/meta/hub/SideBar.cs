/*
 * Slides the panel by moving m_time between 0 (closed) and m_animationLength (open), in the
 * direction that ToggleVisiblity sets. Separately, each change of a badge inside asks for a
 * recount, which sums them for the button's bubble. m_inputArea's active state tells whether the
 * bar is open, and changes when a slide starts, not when it ends.
 */
using System.Collections;
using Zorth.Client.Accounts;
using Zorth.Client.Social.Chats;
using Zorth.Client.Ui;
using Zorth.Engine;

namespace Zorth.Client.Meta.Hub;

/// <summary>A panel with more buttons that slides in from the left of the harbour. The button that opens it shows the sum of the badges inside.</summary>
public sealed class SideBar : Behaviour
{
    [Bound] private RectTransform m_root = null!;
    [Bound] private float m_animationLength = 0.25f;
    [Bound] private CountBubble m_totalCountBubble = null!;
    [Bound] private SceneObject m_inputArea = null!;
    private float m_direction = 1;
    private float m_time;
    private Routine? m_slide;
    /// <summary>
    /// True while a Recount waits, so that many changes lead to one sum.
    /// </summary>
    private bool m_isCounting;

    /// <summary>
    /// Includes inactive badges, because the panel is switched off while closed but still counts.
    /// </summary>
    private List<CountBubble> Badges => m_root.Object.GetAllInChildren<CountBubble>(inactive: true);

    protected override void OnEnable()
    {
        // Closes when a dialog, the chat or another screen opens.
        this.Listen(HubView.OnHubVisibilityChanged, visible =>
        {
            if (!visible)
                Close();
        });
        this.Listen(DialogManager.OnDialogPushed, Close);
        this.Listen(ChatUI.OnOpenChat, Close);
        foreach (var badge in Badges)
        {
            badge.RegisterListeners();
            badge.OnCountChanged += CountChanged;
            AtEnd(() =>
            {
                badge.OnCountChanged -= CountChanged;
                // A badge that is still active in the scene keeps its listeners.
                if (!badge.Object.ActiveInScene)
                    badge.UnregisterListeners();
            });
        }
        // A Recount cut off while waiting would leave this set and block later ones.
        m_isCounting = false;
        CountChanged(0, 0);
    }

    private void CountChanged(int from, int to)
    {
        if (!IsOn || m_isCounting)
            return;
        m_isCounting = true;
        StartRoutine(Recount());
    }

    private IEnumerator Recount()
    {
        yield return Wait.Until(() => !Account.Current.BlockNotifications);
        m_isCounting = false;
        m_totalCountBubble.Count = Badges.Sum(badge => badge.Count);
    }

    private void Close()
    {
        if (m_inputArea.Active)
            ToggleVisiblity(false);
    }

    public void ToggleVisiblity(bool visible)
    {
        // Can't be opened during a tutorial.
        if (visible && Account.Current.IsInTutorial)
            return;
        m_inputArea.Active = visible;
        if (visible)
            m_root.Object.Active = true;
        m_direction = visible ? 1 : -1;
        // The last frame of a slide can overshoot either end, which would delay the next one.
        m_time = Math.Clamp(m_time, 0, m_animationLength);
        m_slide?.Stop();
        m_slide = StartRoutine(Slide());
    }

    private IEnumerator Slide()
    {
        do
        {
            m_time += GameTime.Delta * m_direction;
            var t = Math.Clamp(m_time / m_animationLength, 0, 1);
            // The root of a smoothstep: fast at first, slow at the end. Halfway, at t = 0.5, the
            // panel is already 71% out.
            var share = Math.Min(MathF.Sqrt(3 * t * t - 2 * t * t * t), 1);
            m_root.AnchoredPosition = m_root.AnchoredPosition with { X = m_root.Rect.Width * share };
            yield return null;
        }
        while (m_direction < 0 ? m_time > 0 : m_time < m_animationLength);
        if (m_time <= 0)
            m_root.Object.Active = false;
    }
}
