using Zorth.Client.Accounts;
using Zorth.Client.Ui;
using Zorth.Engine;

namespace Zorth.Client.Meta.Events;

/// <summary>Base of dialogs about an event. They update when the event changes, and close when it is removed.</summary>
public abstract class TimedEventDialog : Dialog
{
    [Bound] private TextLocalizer m_titleFluff = null!;
    [Bound] private TextLocalizer m_name = null!;
    [Bound] private EventGameModeInfo m_gameModeInfo = null!;

    protected TimedEvent Event { get; private set; } = null!;

    protected static T Create<T>(TimedEvent timedEvent) where T : TimedEventDialog
    {
        var dialog = GetInstance<T>(DialogAssets.Require(typeof(T).Name));
        dialog.Event = timedEvent;
        dialog.m_titleFluff.SetTextAndArguments(timedEvent.ClientData.event_game_mode_info);
        // The description of the game mode is shown below anyway.
        dialog.m_titleFluff.Object.Active = timedEvent.ClientData.event_game_mode_info != timedEvent.ClientData.game_mode_data?.description;
        dialog.m_name.SetTextAndArguments(timedEvent.ClientData.event_name);
        dialog.m_gameModeInfo.Prepare(timedEvent);
        dialog.Prepare();
        return dialog;
    }

    protected virtual void Prepare() => PrepareState();

    /// <summary>Updates all that depends on the event's state.</summary>
    protected abstract void PrepareState();

    protected override void OnEnable()
    {
        this.Listen(EventController.EventUpdated, EventUpdated);
        this.Listen(EventController.EventRemoved, EventRemoved);
        // The event may have been removed while another dialog covered this one.
        if (EventController.Instance is { } events && !events.Events.ContainsKey(Event.EventID))
            Close();
    }

    private void EventUpdated(TimedEvent timedEvent)
    {
        if (timedEvent == Event)
            PrepareState();
    }

    private void EventRemoved(uint id)
    {
        if (id == Event.EventID)
            Close();
    }
}
