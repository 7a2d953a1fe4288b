/*
 * Presents an event's explanations and leads on to the event itself. Prepare fills the entries and
 * the button's text, PrepareState sets the countdown and the button, and StartClicked records that
 * the information was seen before it opens the battle queue or the main dialog.
 */
using Zorth.Client.Accounts;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Proto;

namespace Zorth.Client.Meta.Events;

/// <summary>Explains an event before the player takes part for the first time.</summary>
public sealed class EventInfoDialog : TimedEventDialog
{
    [Bound] private List<EventInfoEntry> m_infos = [];
    [Bound] private SceneObject m_startButton = null!;
    [Bound] private TextLocalizer m_startText = null!;
    [Bound] private CountdownTimer m_eventStartTimer = null!;

    public static EventInfoDialog Create(TimedEvent timedEvent) => Create<EventInfoDialog>(timedEvent);

    protected override void Prepare()
    {
        var infos = Event.ClientData.event_info;
        foreach (var (i, entry) in m_infos.Index())
        {
            entry.Object.Active = i < infos.Count;
            if (entry.Object.Active)
                entry.Prepare(infos[i]);
        }
        m_startText.TextID = Event.IsBattleOnly ? "MB_BATTLE" : "MB_CONTINUE";
        base.Prepare();
    }

    protected override void PrepareState()
    {
        var data = Event.ClientData;
        m_eventStartTimer.TargetFrame = Event.StateEndFrame;
        m_eventStartTimer.Object.Active = Event.State == EventState.State.ANNOUNCED;
        // The button is there only on the first visit to an active event that has a main dialog.
        // Otherwise the dialog is for reading only.
        m_startButton.Active = Event.State == EventState.State.ACTIVE && !EventController.InfoSeen(Event) && (!data.event_dialog_availableSpecified || data.event_dialog_available);
    }

    public void StartClicked()
    {
        Close();
        // From now on EventDialog.Open goes straight to the main dialog while the event is active.
        EventController.SetInfoSeen(Event);
        if (Event.IsBattleOnly)
            EventDialog.GoToBattle(Event);
        else
            EventDialog.Create(Event).Show();
    }
}
