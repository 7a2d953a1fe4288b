/*
 * Shows one timed event and offers either its battles or its reward. Create fills in the fixed
 * texts, and PrepareState sets the parts that depend on the event's state. PrepareState runs again
 * when the event is updated or a reward is claimed. While enabled, the dialog listens to
 * EventController and closes itself when its event is removed.
 */
using Zorth.Engine;
using Zorth.Proto;
using Zorth.UI;

namespace Zorth.Meta;

/// <summary>The player's page of an event: what is fought for, how long still, and the way to its battles.</summary>
public sealed class EventDialog : Dialog
{
    [Bound] private TextLocalizer m_titleFluff = null!;
    [Bound] private TextLocalizer m_name = null!;
    [Bound] private EventGameModeInfo m_gameModeInfo = null!;
    [Bound] private CountdownTimer m_eventEndTimer = null!;
    [Bound] private SceneObject m_eventOverText = null!;
    [Bound] private SceneObject m_battleButton = null!;
    [Bound] private SceneObject m_claimRewardButton = null!;
    /// <summary>
    /// Set by Prepare, and used by nearly all other methods, so the dialog must be made through
    /// Create.
    /// </summary>
    private TimedEvent m_event = null!;

    public static EventDialog Create(TimedEvent timedEvent)
    {
        var dialog = GetInstance<EventDialog>(DialogAssets.Require(nameof(EventDialog)));
        dialog.Prepare(timedEvent);
        return dialog;
    }

    private void Prepare(TimedEvent timedEvent)
    {
        m_event = timedEvent;
        m_titleFluff.SetTextAndArguments(timedEvent.ClientData.event_game_mode_info);
        m_name.SetTextAndArguments(timedEvent.ClientData.event_name);
        m_gameModeInfo.Prepare(timedEvent);
        PrepareState();
    }

    public bool HasClaimableRewards() => EventController.HasClaimableRewards(m_event);

    /// <summary>
    /// Can be called any number of times, as it only derives what is shown from the event's present
    /// state.
    /// </summary>
    private void PrepareState()
    {
        m_eventEndTimer.TargetFrame = m_event.StateEndFrame;
        m_eventEndTimer.Object.Active = m_event.State == EventState.State.ACTIVE;
        m_eventOverText.Active = m_event.State == EventState.State.ENDED;
        m_claimRewardButton.Active = HasClaimableRewards();
        // Reads the claim button set just above, so the order matters. An active event with a
        // reward to claim shows no battle button until the reward is taken.
        m_battleButton.Active = m_event.State == EventState.State.ACTIVE && !m_claimRewardButton.Active;
    }

    protected override void OnEnable()
    {
        EventController.EventUpdated.AddListener(EventUpdated);
        EventController.EventRemoved.AddListener(EventRemoved);
        // It may have gone while another dialog lay above this one.
        if (EventController.Instance is { } events && !events.Events.ContainsKey(m_event.EventID))
            Close();
    }

    protected override void OnDisable()
    {
        EventController.EventUpdated.RemoveListener(EventUpdated);
        EventController.EventRemoved.RemoveListener(EventRemoved);
    }

    private void EventUpdated(TimedEvent timedEvent)
    {
        // The event is raised for other timed events too; those are ignored.
        if (timedEvent == m_event)
            PrepareState();
    }

    private void EventRemoved(uint id)
    {
        if (id == m_event.EventID)
            Close();
    }

    public void BattleClicked()
    {
        // Closes all dialogs, this one included, before the matchmaking view is sent to the event.
        DialogManager.Instance?.PopAllDialogs();
        MatchMakingView.Find()?.GoToMatchmaking(m_event);
    }

    public void ClaimRewardClicked()
    {
        // A reward is claimed here only for an event that has key progression and no quest
        // progression. Without progression data nothing is claimed.
        if (m_event.ClientData.progression_data is { quest_progression: false, key_progression: not null })
            EventController.ClaimEventBigKeyReward(m_event);
        // Refreshes the buttons at once, so the battle button can return if no reward is left.
        PrepareState();
    }

    public void InfoClicked() => EventInfoDialog.Create(m_event).Show();
}
