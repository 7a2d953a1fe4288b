/*
 * Introduces a timed event with its texts and a list of facts, and leads on to EventDialog. Create
 * fills in what stays the same, while PrepareState sets the countdown and the start button, at
 * first and whenever the event is updated. Starting marks the information as seen, which keeps the
 * start button hidden if this dialog is opened again, for example from EventDialog.
 */
using Zorth.Engine;
using Zorth.Proto;
using Zorth.UI;

namespace Zorth.Meta;

/// <summary>What an event is about, before the player enters it for the first time.</summary>
public sealed class EventInfoDialog : Dialog
{
    [Bound] private TextLocalizer m_titleFluff = null!;
    [Bound] private TextLocalizer m_name = null!;
    [Bound] private EventGameModeInfo m_gameModeInfo = null!;
    [Bound] private List<EventInfoEntry> m_infos = [];
    [Bound] private SceneObject m_startButton = null!;
    [Bound] private CountdownTimer m_eventStartTimer = null!;
    private TimedEvent m_event = null!;

    public static EventInfoDialog Create(TimedEvent timedEvent)
    {
        var dialog = GetInstance<EventInfoDialog>(DialogAssets.Require(nameof(EventInfoDialog)));
        dialog.Prepare(timedEvent);
        return dialog;
    }

    private void Prepare(TimedEvent timedEvent)
    {
        m_event = timedEvent;
        var data = timedEvent.ClientData;
        m_titleFluff.SetTextAndArguments(data.event_game_mode_info);
        m_name.SetTextAndArguments(data.event_name);
        m_gameModeInfo.Prepare(timedEvent);
        // The entries are a fixed set. With 4 entries and 2 facts, the first two are filled and
        // the others hidden; facts beyond the number of entries aren't shown.
        foreach (var (i, entry) in m_infos.Index())
        {
            entry.Object.Active = i < data.event_info.Count;
            if (entry.Object.Active)
                entry.Prepare(data.event_info[i]);
        }
        PrepareState();
    }

    private void PrepareState()
    {
        var data = m_event.ClientData;
        m_eventStartTimer.TargetFrame = m_event.StateEndFrame;
        // The countdown is shown only while the event is announced, so the end of the state it
        // counts to is the end of the announcement.
        m_eventStartTimer.Object.Active = m_event.State == EventState.State.ANNOUNCED;
        // The event must be active and its information not yet seen. If the server didn't specify
        // event_dialog_available, it counts as available.
        m_startButton.Active = m_event.State == EventState.State.ACTIVE && !EventController.InfoSeen(m_event) && (!data.event_dialog_availableSpecified || data.event_dialog_available);
    }

    protected override void OnEnable()
    {
        EventController.EventUpdated.AddListener(EventUpdated);
        EventController.EventRemoved.AddListener(EventRemoved);
    }

    protected override void OnDisable()
    {
        EventController.EventUpdated.RemoveListener(EventUpdated);
        EventController.EventRemoved.RemoveListener(EventRemoved);
    }

    private void EventUpdated(TimedEvent timedEvent)
    {
        if (timedEvent == m_event)
            PrepareState();
    }

    private void EventRemoved(uint id)
    {
        // Only the id is passed for a removed event, so it is compared with the id of the event
        // shown.
        if (id == m_event.EventID)
            Close();
    }

    public void StartClicked()
    {
        // This dialog closes before EventDialog is shown, so the new one doesn't open on top of
        // it.
        Close();
        EventController.SetInfoSeen(m_event);
        EventDialog.Create(m_event).Show();
    }
}
