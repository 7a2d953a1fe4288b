using Zorth.Engine;
using Zorth.Proto;
using Zorth.UI;

namespace Zorth.Meta;

/// <summary>The player's page of an event: what is fought for, how long still, and the way to its battles.</summary>
public sealed class EventDialog : TimedEventDialog
{
    [Bound] private CountdownTimer m_eventEndTimer = null!;
    [Bound] private SceneObject m_eventOverText = null!;
    [Bound] private SceneObject m_battleButton = null!;
    [Bound] private SceneObject m_claimRewardButton = null!;

    [Door("event")]
    private static void Open(TimedEvent timedEvent) => Create(timedEvent).Show();

    public static EventDialog Create(TimedEvent timedEvent) => Create<EventDialog>(timedEvent);

    public bool HasClaimableRewards() => EventController.HasClaimableRewards(Event);

    protected override void PrepareState()
    {
        m_eventEndTimer.TargetFrame = Event.StateEndFrame;
        m_eventEndTimer.Object.Active = Event.State == EventState.State.ACTIVE;
        m_eventOverText.Active = Event.State == EventState.State.ENDED;
        m_claimRewardButton.Active = HasClaimableRewards();
        m_battleButton.Active = Event.State == EventState.State.ACTIVE && !m_claimRewardButton.Active;
    }

    public void BattleClicked()
    {
        DialogManager.Instance?.PopAllDialogs();
        Doors.Open("queue", Event);
    }

    public void ClaimRewardClicked()
    {
        if (Event.ClientData.progression_data is { quest_progression: false, key_progression: not null })
            EventController.ClaimEventBigKeyReward(Event);
        PrepareState();
    }

    public void InfoClicked() => EventInfoDialog.Create(Event).Show();
}
