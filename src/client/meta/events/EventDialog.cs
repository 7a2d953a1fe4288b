/*
 * Combines the sections of an event's dialog and decides which of them are visible. Open picks
 * this dialog or the information dialog by the event's state. Prepare fills what depends only on
 * the event's data, while PrepareState sets what changes with progress and is run again on quest
 * changes, on activation and after a claim. Its flag decides whether the key bar may animate.
 * Claiming goes through the quest and key sections, and battles are reached through the static
 * GoToBattle, which the information dialog uses too.
 */
using Zorth.Client.Accounts;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Proto;

namespace Zorth.Client.Meta.Events;

/// <summary>The main dialog of an event: its rewards, the time left, quests and keys, and a button to its battles.</summary>
public sealed class EventDialog : TimedEventDialog
{
    [Bound] private CountdownTimer m_eventEndTimer = null!;
    [Bound] private SceneObject m_eventOverText = null!;
    [Bound] private SceneObject m_battleButton = null!;
    [Bound] private SceneObject m_claimRewardButton = null!;
    [Bound] private EventKeyProgression m_keyProgression = null!;
    [Bound] private SceneObject m_keyRewards = null!;
    [Bound] private EventQuestProgression m_questProgression = null!;
    [Bound] private EventTicketSpending m_ticketSpending = null!;
    [Bound] private EventKeySpending m_keySpending = null!;
    [Bound] private SceneObject m_battleButtonTicket = null!;
    [Bound] private SceneObject m_mode = null!;

    /// <summary>Shown for events without quests and keys.</summary>
    [Bound] private SceneObject m_plain = null!;
    [Bound] private Image m_plainPicture = null!;
    [Bound] private Image m_plainIcon = null!;
    [Bound] private List<EventInfoEntry> m_infos = [];

    public override bool GivesChests => true;

    /// <summary>Opens the event's dialog, or the one with information if the player hasn't seen that.</summary>
    [Door("event")]
    internal static void Open(TimedEvent timedEvent)
    {
        var data = timedEvent.ClientData;
        // The flag is optional in the event's data: left out, it counts as true, and only an
        // explicit false means that the event has no main dialog.
        var hasPage = !data.event_dialog_availableSpecified || data.event_dialog_available;
        // The order of the cases matters. The first ACTIVE case needs both a page and seen
        // information; the second catches the remaining active events and shows the information
        // instead. An ended event without a page, or an announced one without
        // info_available_announcement, opens nothing.
        switch (timedEvent.State)
        {
            case EventState.State.ENDED when hasPage:
            case EventState.State.ACTIVE when hasPage && EventController.InfoSeen(timedEvent):
                Create(timedEvent).Show();
                break;
            case EventState.State.ACTIVE:
            case EventState.State.ANNOUNCED when data.info_available_announcement:
                EventInfoDialog.Create(timedEvent).Show();
                break;
        }
    }

    public static EventDialog Create(TimedEvent timedEvent) => Create<EventDialog>(timedEvent);

    public bool HasClaimableRewards() => EventController.HasClaimableRewards(Event);

    protected override void Prepare()
    {
        var data = Event.ClientData;
        m_ticketSpending.Object.Active = m_battleButtonTicket.Active = data.spending_data?.ticket_spending != null;
        if (m_ticketSpending.Object.Active)
            m_ticketSpending.Prepare(Event);
        m_keySpending.Object.Active = data.spending_data?.key_spending != null;
        if (m_keySpending.Object.Active)
            m_keySpending.Prepare(Event);
        UIUtils.SetSprite(m_plainPicture, data.top_background);
        UIUtils.SetSprite(m_plainIcon, data.event_icon);
        foreach (var (i, entry) in m_infos.Index())
        {
            // The dialog has a fixed set of entries: with three entries and two infos the third is
            // hidden, and infos beyond the last entry aren't shown.
            entry.Object.Active = i < data.event_info.Count;
            if (entry.Object.Active)
                entry.Prepare(data.event_info[i]);
        }
        // Jumps to the current progress. A later call with animation then fills the bar only by
        // what was gained since, because the key section remembers the value it showed last.
        PrepareState(false);
    }

    protected override void OnEnable()
    {
        base.OnEnable();
        this.Listen(QuestsController.OnQuestChanged, QuestChanged);
        this.Listen(QuestsController.OnChanged, () => PrepareState(false));
        // With the animation for keys that were spent while another dialog covered this one.
        PrepareState(true);
    }

    private void QuestChanged(Quest quest)
    {
        // Quests of other categories have no part in this dialog.
        if (quest.category == Data.QuestCategory.Category.EVENT_QUEST)
            PrepareState(false);
    }

    protected override void PrepareState() => PrepareState(true);

    private void PrepareState(bool animate)
    {
        var (data, isActive) = (Event.ClientData, Event.State == EventState.State.ACTIVE);
        m_eventEndTimer.TargetFrame = Event.StateEndFrame;
        m_eventEndTimer.Object.Active = isActive;
        m_eventOverText.Active = Event.State == EventState.State.ENDED;
        // Compared with true because progression_data may be null, which then counts as no quests.
        var hasQuests = data.progression_data?.quest_progression == true;
        var hasKeys = data.progression_data?.key_progression != null;
        m_questProgression.Object.Active = hasQuests;
        if (hasQuests)
            m_questProgression.Prepare(Event);
        m_keyProgression.Object.Active = m_keyRewards.Active = hasKeys;
        m_plain.Active = !hasKeys;
        m_mode.Active = !hasQuests;
        // The entries' common container is reached through the first one, so m_infos must not be
        // empty. With quests but no keys, m_plain is shown while m_mode and these entries are
        // hidden.
        m_infos[0].Object.Parent!.Active = !hasQuests && !hasKeys;
        if (hasKeys)
            m_keyProgression.Prepare(Event, animate);
        m_claimRewardButton.Active = HasClaimableRewards();
        // Claiming comes before playing: as long as a reward can be claimed, its button replaces
        // the one for battles. After the event's end only claiming remains.
        m_battleButton.Active = isActive && !m_claimRewardButton.Active;
    }

    public void BattleClicked()
    {
        // Tickets matter only for events that use them, which Prepare recorded in the section's
        // active state. If the check fails, the dialog stays open and explains the tickets.
        if (m_ticketSpending.Object.Active && !m_ticketSpending.CanGoToBattle())
        {
            m_ticketSpending.OpenInfo();
            return;
        }
        GoToBattle(Event);
    }

    internal static void GoToBattle(TimedEvent timedEvent)
    {
        DialogManager.Instance?.PopAllDialogs();
        Doors.Open("queue", timedEvent);
    }

    /// <summary>Claims the reward of one complete quest. If there is none, the big reward.</summary>
    public void ClaimRewardClicked()
    {
        // The big reward is tried only if no quest reward was claimed, so one click never claims
        // both. With one complete quest and a ready big reward, the second click takes the latter.
        if (!m_questProgression.ClaimReward() && EventController.IsBigRewardReady(Event))
            m_keyProgression.ClaimReward();
        PrepareState(false);
    }

    public void InfoClicked() => EventInfoDialog.Create(Event).Show();
}
