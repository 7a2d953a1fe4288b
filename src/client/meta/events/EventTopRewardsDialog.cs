/*
 * Shows an event's TopRewards as rows copied from m_row, each filled by EventReward. Create passes
 * the event to Prepare before the dialog is returned, and OnEnable relies on that event. The
 * dialog closes when its event is removed.
 */
using Zorth.Client.Accounts;
using Zorth.Client.Ui;
using Zorth.Engine;

namespace Zorth.Client.Meta.Events;

/// <summary>Lists the best rewards of an event.</summary>
public sealed class EventTopRewardsDialog : Dialog
{
    [Bound] private SceneObject m_content = null!;
    [Bound] private EventReward m_row = null!;
    private readonly List<EventReward> m_eventRewards = [];
    private TimedEvent m_event = null!;

    public static EventTopRewardsDialog Create(TimedEvent timedEvent)
    {
        var dialog = GetInstance<EventTopRewardsDialog>(DialogAssets.Require(nameof(EventTopRewardsDialog)));
        dialog.Prepare(timedEvent);
        return dialog;
    }

    private void Prepare(TimedEvent timedEvent)
    {
        m_event = timedEvent;
        // While the list is empty, the children of m_content aren't rows made here, so they are
        // cleared; later they are the rows to reuse.
        if (m_eventRewards.Count == 0)
            m_content.DestroyChildren();
        while (m_eventRewards.Count < timedEvent.TopRewards.Count)
            m_eventRewards.Add(m_row.Object.Copy(m_content).Require<EventReward>());
        foreach (var (i, row) in m_eventRewards.Index())
        {
            // Surplus rows are hidden, not destroyed: with five rows and three rewards, rows 3 and
            // 4 are switched off.
            row.Object.Active = i < timedEvent.TopRewards.Count;
            if (row.Object.Active)
                row.Prepare(timedEvent.TopRewards[i]);
        }
    }

    protected override void OnEnable()
    {
        this.Listen(EventController.EventRemoved, EventRemoved);
        // Catches an event that was removed before the listener above was registered.
        if (EventController.Instance is { } events && !events.Events.ContainsKey(m_event.EventID))
            Close();
    }

    private void EventRemoved(uint id)
    {
        if (id == m_event.EventID)
            Close();
    }
}
