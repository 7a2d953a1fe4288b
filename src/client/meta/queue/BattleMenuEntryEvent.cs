/*
 * Shows one timed event as a menu entry and decides where a click on it leads. Prepare stores the
 * event and Refresh redraws the whole entry from it; the same Refresh runs when the event, the
 * fleet, the queue state or the captain's level changes. A click on a locked event explains the
 * lock. An active event that leads directly to the queue goes there, with a warning first for a
 * healing ship in a free-for-all, and all others open the event's own screen.
 */
using System.Globalization;
using Zorth.Client.Accounts;
using Zorth.Client.Items;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Match;

namespace Zorth.Client.Meta.Queues;

/// <summary>An event's entry in the battle menu. Casual battles and free-for-alls are events, too.</summary>
public sealed class BattleMenuEntryEvent : BattleMenuEntry
{
    [Bound] private SceneObject m_title = null!;
    [Bound] private Image m_icon = null!;
    [Bound] private Image m_topBackground = null!;
    [Bound] private Image m_bottomBackground = null!;
    [Bound] private Image m_gradient = null!;
    [Bound] private TextLocalizer m_gameModeInfo = null!;
    [Bound] private TextLocalizer m_name = null!;
    [Bound] private CountdownTimer m_startTimer = null!;
    [Bound] private CountdownTimer m_endTimer = null!;
    [Bound] private SceneObject m_enterNowText = null!;
    [Bound] private SceneObject m_comingSoonText = null!;
    [Bound] private SceneObject m_claimRewardsText = null!;
    [Bound] private SceneObject m_eventOverText = null!;
    [Bound] private SceneObject m_lockIcon = null!;
    [Bound] private Label m_lockLevel = null!;
    [Bound] private TextLocalizer m_lockInfo = null!;
    [Bound] private TextLocalizer m_casualMatchUpdatedRewards = null!;

    public TimedEvent? Event { get; private set; }

    public bool IsCasual => Event is { IsCasual: true };

    /// <summary>How many such battles the player has had today; counted only for casual battles and free-for-alls.</summary>
    public int PlayedToday { get; private set; }

    protected override uint? QueueID => Event?.EventID;

    protected override void OnEnable()
    {
        this.Listen(EventController.EventUpdated, EventUpdated);
        base.OnEnable();
    }

    private void EventUpdated(TimedEvent e)
    {
        // Each entry hears of updates to all events and must pick out its own.
        if (e == Event)
            Refresh();
    }

    public void Prepare(TimedEvent timedEvent)
    {
        // Set before the refresh, which does nothing without an event. QueueID reads it as well.
        Event = timedEvent;
        Refresh();
    }

    protected override void Refresh()
    {
        // The entry can be enabled before Prepare has given it an event. Nothing is drawn then,
        // and the call from Prepare makes up for it.
        if (Event is not { ClientData: var data } e)
            return;
        // Has to come first: it sets the fleet info that IsMateWaiting reads for the title below.
        base.Refresh();
        var (isUnlocked, isSpecial) = (e.IsUnlocked, !e.IsRegular);
        m_title.Active = isSpecial && !IsMateWaiting;
        m_lockLevel.Text = e.UnlockLevel?.ToString(CultureInfo.InvariantCulture) ?? "";
        m_lockInfo.SetArguments(e.UnlockLevel);
        m_gameModeInfo.TextID = data.event_game_mode_info;
        m_name.TextID = data.event_name;
        UIUtils.SetSprite(m_icon, data.event_icon);
        UIUtils.SetSprite(m_topBackground, data.top_background);
        UIUtils.SetSprite(m_bottomBackground, data.bottom_background);
        UIUtils.SetSprite(m_gradient, data.gradient);
        // Both timers count to the end of the current state, which is the start of the event while
        // it is announced and its end while it is active. At most one of them is shown.
        m_startTimer.TargetFrame = m_endTimer.TargetFrame = e.StateEndFrame;
        m_icon.Object.Active = isUnlocked;
        m_lockIcon.Active = m_lockInfo.Object.Active = !isUnlocked;
        // Regular events and locked ones show no state at all, so the texts and timers below all
        // depend on this.
        var showsState = isUnlocked && isSpecial;
        m_eventOverText.Active = showsState && e.State == EventState.State.ENDED;
        m_endTimer.Object.Active = showsState && e.State == EventState.State.ACTIVE;
        m_startTimer.Object.Active = m_comingSoonText.Active = showsState && e.State == EventState.State.ANNOUNCED;
        m_enterNowText.Active = showsState && e.State == EventState.State.ACTIVE && !EventController.InfoSeen(e);
        // Doesn't exclude the texts above: an ended event with rewards left shows both that it is
        // over and that there is something to claim.
        m_claimRewardsText.Active = showsState && e.State != EventState.State.ANNOUNCED && EventController.HasClaimableRewards(e);
        m_casualMatchUpdatedRewards.Object.Active = IsCasual && Captain.IsRankedGameModeUnlocked;
        // Stored before the reward text is set, because that text reads it inside a function. The
        // percentage there is divided by 100 since the format multiplies it again: 50 becomes 0.5
        // and is shown as 50%.
        PlayedToday = IsCasual ? DailyMatches.Casual : e.IsFFA ? DailyMatches.FreeForAll : 0;
        if (IsCasual)
            m_casualMatchUpdatedRewards.SetTextAndArguments("TXT_UPDATED_REWARDS",
                new LocalizedText(() => (CasualRewards.Percent(Captain.Level, PlayedToday) / 100f).ToString("0%", StringUtils.Culture)));
    }

    public void OnClick()
    {
        var e = Event!;
        if (!e.IsUnlocked)
        {
            FeatureLockedDialog.Create().PrepareEvents(e.UnlockLevel).Show();
            return;
        }
        // Both conditions must hold to skip the event's screen. An event that is only announced or
        // already over opens that screen even if it is marked as direct.
        if (e is not { State: EventState.State.ACTIVE, ClientData.direct_to_queue: true })
            Doors.Open("event", e);
        else if (e.IsFFA && ActiveShipHeals())
            WarnHealer();
        else
            Queue();
    }

    /// <summary>Whether the player's active ship is made to heal others, which is useless in a free-for-all.</summary>
    private static bool ActiveShipHeals() =>
        InventoryController.Instance is { } inventory && inventory.GetShip(inventory.ActiveShip)?.ShipData.Group.Contains("HEALING_SHIP") == true;

    private void WarnHealer()
    {
        var dialog = ConfirmationDialog.Create();
        dialog.SetTitle("MT_FFA_HEALER_WARNING");
        dialog.SetText("MI_FFA_HEALER_WARNING");
        dialog.SetButtonText("ANDROID_PERMISSION_CONTINUE");
        // The queue is joined only from this button; leaving the dialog in another way changes
        // nothing.
        dialog.SetOk(Queue);
        dialog.Show();
    }

    private void Queue()
    {
        // The battle menu is a dialog itself, so it is closed along with the warning before the
        // queue's screen appears. The event is passed on because the queue is chosen by its id.
        DialogManager.Instance?.PopAllDialogs();
        Doors.Open("queue", Event);
    }
}
