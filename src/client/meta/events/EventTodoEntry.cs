using System.Collections;
using Zorth.Client.Accounts;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Proto;

namespace Zorth.Client.Meta.Events;

/// <summary>An event's banner in the harbour's list. A click opens the event.</summary>
public sealed class EventTodoEntry : TodoEntry, IPointerClick
{
    [Bound] private Image m_icon = null!;
    [Bound] private Image m_bannerGraphic = null!;
    [Bound] private TextLocalizer m_text = null!;
    [Bound] private CountdownTimer m_timer = null!;
    [Bound] private SceneObject m_over = null!;
    [Bound] private SceneObject m_notificationIcon = null!;
    private TimedEvent m_event = null!;

    public static EventTodoEntry Create(TimedEvent e)
    {
        var entry = Content.Load<SceneObject>(nameof(EventTodoEntry))!.CopyDetached().Require<EventTodoEntry>();
        entry.Prepare(e);
        return entry;
    }

    public void Prepare(TimedEvent e) => (m_event, Priority) = (e, 1);

    /// <summary>Updates the banner after a change of the event.</summary>
    public void Refresh(TimedEvent e)
    {
        // The event has to be stored first, because the two calls after it read m_event.
        Prepare(e);
        Prepare();
        ShowNews();
    }

    private void ShowNews() => m_notificationIcon.Active = EventController.HasClaimableRewards(m_event);

    public override void Prepare()
    {
        var data = m_event.ClientData;
        UIUtils.SetSprite(m_icon, data.event_icon);
        UIUtils.SetSprite(m_bannerGraphic, data.banner_background_image);
        m_text.TextID = data.banner_text;
        m_timer.TargetFrame = m_event.StateEndFrame;
        // After the event's end, rewards can still be claimed for some time.
        m_over.Active = m_event.State == EventState.State.ENDED;
        // Either the countdown or the sign for an ended event is visible, never both.
        m_timer.Object.Active = !m_over.Active;
    }

    public override IEnumerator AnimateProgress()
    {
        // There is no progress to animate, so the routine ends at once after updating the
        // notification icon.
        ShowNews();
        yield break;
    }

    public void OnPointerClick(PointerEvent e) => EventDialog.Open(m_event);
}
