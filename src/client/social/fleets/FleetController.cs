using Zorth.Client.Accounts;
using Zorth.Client.Net;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Proto;

namespace Zorth.Client.Social.Fleets;

/// <summary>Keeps the state of the player's fleet and of invitations. A fleet is two players who go into battle together. Changes are shown only once the server confirms them.</summary>
public sealed class FleetController : SingletonPersistentBehaviour<FleetController>
{
    public enum FleetStatus
    {
        UNSPECIFIED = 0,
        FLEET_CREATED = 1,
        IN_FLEET_TOGETHER = 2,
        IN_FLEET_WITH_SOMEONE_ELSE = 3,
        INVITE_SENT = 4,
        INVITE_RECEIVED = 5,
        INVITE_REMOVED = 6,
        FLEET_REMOVED = 7,
        INVITE_WITHDRAWN = 8,
    }

    public enum RemoveReason
    {
        OFFLINE = 1,
        REJECT = 2,
        WITHDRAW = 3,
        SWITCH_FLEET = 4,
        PROMOTE_TO_FLEET = 5,
        SENDER_JOINS_OTHER = 6,
        DISBAND_BY_US = 7,
        DISBAND_BY_OTHER = 8,
    }

    /// <summary>Raised with the other player's id after every message about a fleet or invitation, even if nothing has changed.</summary>
    public static readonly ZorthEvent<uint, FleetStatus, RemoveReason?> OnFleetStatusChanged = new();

    /// <summary>Raised with the event's id (null for the ranked queue), the queue's state, and whether the fleet is an outlier there.</summary>
    public static readonly ZorthEvent<uint?, QueueState.State, bool> OnQueueStateChanged = new();

    /// <summary>Raised with the id of the other player, and their ship, its level and its fitted items.</summary>
    public static readonly ZorthEvent<uint, uint, uint, List<LoadoutState.Slot>> OnLoadoutStateChanged = new();

    private readonly Dictionary<uint, (FleetStatus Status, RemoveReason? Reason)> m_fleetStatus = [];

    /// <summary>The state of each queue, in the order in which the first messages came.</summary>
    private readonly List<QueueState> m_queueStates = [];

    /// <summary>The other player in the fleet; null without a fleet.</summary>
    public MemberInfo? FleetPeer { get; private set; }

    /// <summary>The ship and fitted items of the other player in the fleet; null until the server has sent them.</summary>
    public LoadoutState? LoadoutState { get; private set; }

    protected override void OnEnable()
    {
        this.Listen<FleetState>(OnFleetState);
        this.Listen<FleetStateChange>(OnFleetStateChange);
        this.Listen<QueueState>(OnQueueState);
        this.Listen<LoadoutState>(OnLoadoutState);
    }

    private static uint? KeyOf(QueueState state) => state.event_idSpecified ? state.event_id : null;

    private QueueState? Find(uint? eventID) => m_queueStates.Find(state => KeyOf(state) == eventID);

    public QueueState.State GetQueueState(uint? eventID) => Find(eventID)?.state ?? QueueState.State.NONE;

    public bool IsOutlierInQueue(uint? eventID) => Find(eventID)?.have_outlier_attribute == true;

    /// <summary>Whether the other player in the fleet waits for the local one in a queue.</summary>
    /// <param name="eventID">The event of that queue; null for the ranked one.</param>
    public bool IsFleetMateWaiting(out uint? eventID)
    {
        var waiting = m_queueStates.Find(state => state.state == QueueState.State.WAITING_FOR_YOU);
        eventID = waiting == null ? null : KeyOf(waiting);
        return waiting != null;
    }

    public int CountWaitingInvitations() => m_fleetStatus.Values.Count(entry => entry.Status == FleetStatus.INVITE_RECEIVED);

    private void OnQueueState(QueueState msg)
    {
        var index = m_queueStates.FindIndex(state => KeyOf(state) == KeyOf(msg));
        if (index < 0)
            m_queueStates.Add(msg);
        else
            m_queueStates[index] = msg;
        OnQueueStateChanged.Invoke(KeyOf(msg), msg.state, msg.have_outlier_attribute);
    }

    private void OnLoadoutState(LoadoutState msg)
    {
        LoadoutState = msg;
        OnLoadoutStateChanged.Invoke(msg.user_id, msg.ship_item, msg.ship_level, msg.fitted_items);
    }

    public (FleetStatus Status, RemoveReason? Reason) GetFleetStatus(uint userID) => m_fleetStatus.GetValueOrDefault(userID);

    /// <summary>The id of the text that tells why an invitation was rejected or withdrawn; null if none was.</summary>
    public string? RefusalTextId(uint userID) =>
        GetFleetStatus(userID) is { Status: FleetStatus.INVITE_REMOVED, Reason: { } why and <= RemoveReason.WITHDRAW } ? $"MI_FLEET_INVITE_REJECTED_REASON_{why}" : null;

    /// <summary>Invites a player, or accepts that player's invitation.</summary>
    public static void AddFleet(uint userID) => RealtimeConnection.Send(new AddFleet { user_id = userID });

    /// <summary>Withdraws or rejects an invitation, or leaves the fleet.</summary>
    public static void RemoveFleet(uint userID) => RealtimeConnection.Send(new RemoveFleet { user_id = userID });

    private void SetFleetStatus(uint userID, FleetStatus status, RemoveReason? reason = null)
    {
        m_fleetStatus[userID] = (status, reason);
        if (status is FleetStatus.FLEET_CREATED or FleetStatus.IN_FLEET_TOGETHER)
            FleetPeer = KnownPlayers.KnownMemberInfos.GetValueOrDefault(userID) ?? new MemberInfo { id = userID };
        else if (status == FleetStatus.FLEET_REMOVED && FleetPeer?.id == userID)
            FleetPeer = null;
        OnFleetStatusChanged.Invoke(userID, status, reason);
    }

    private static void ShowLeaguesDiffer()
    {
        var dialog = ConfirmationDialog.Create();
        dialog.SetTitle("MT_CANNOT_FLEET_UP");
        dialog.SetText("MI_ERROR_CANNOT_FLEET_UP_RANKED");
        dialog.SetTitleIcon(Sprite.Load("ui/icon_fleet_up_red"));
        dialog.SetIcon(Sprite.Load("ui/icon_fleet_up_green"), Sprite.Load("ui/boat_icon_kill"));
        dialog.ShowButton(false);
        dialog.Show();
    }

    private static void RememberPlayer(MemberInfo? card)
    {
        if (card is { id: not 0 } && !KnownPlayers.KnownMemberInfos.ContainsKey(card.id))
            KnownPlayers.Remember(card);
    }

    private void OnFleetState(FleetState msg)
    {
        RememberPlayer(msg.fleet_peer_info);
        if (msg.fleet_peerSpecified)
            SetFleetStatus(msg.fleet_peer, FleetStatus.IN_FLEET_TOGETHER);
        foreach (var id in msg.sent_invites)
            SetFleetStatus(id, FleetStatus.INVITE_SENT);
        foreach (var id in msg.received_invites)
            SetFleetStatus(id, FleetStatus.INVITE_RECEIVED);
    }

    private void OnFleetStateChange(FleetStateChange msg)
    {
        RememberPlayer(msg.peer_info);
        var reason = (RemoveReason)msg.remove_reason;
        switch (msg.@event)
        {
            case FleetStateChange.Event.FLEET_CREATED:
                SetFleetStatus(msg.peer, FleetStatus.FLEET_CREATED);
                SetFleetStatus(msg.peer, FleetStatus.IN_FLEET_TOGETHER);
                break;
            case FleetStateChange.Event.FLEET_REMOVED:
                SetFleetStatus(msg.peer, FleetStatus.FLEET_REMOVED, reason);
                break;
            case FleetStateChange.Event.INVITE_RECEIVED:
                SetFleetStatus(msg.peer, FleetStatus.INVITE_RECEIVED);
                break;
            case FleetStateChange.Event.INVITE_SENT:
                SetFleetStatus(msg.peer, FleetStatus.INVITE_SENT);
                break;
            case FleetStateChange.Event.INVITE_REMOVED:
                // The player is told only if the other one has ended the invitation.
                var byOther = GetFleetStatus(msg.peer).Status == (reason == RemoveReason.WITHDRAW ? FleetStatus.INVITE_RECEIVED : FleetStatus.INVITE_SENT);
                SetFleetStatus(msg.peer, byOther ? FleetStatus.INVITE_REMOVED : FleetStatus.UNSPECIFIED, byOther ? reason : null);
                break;
            case FleetStateChange.Event.RATING_CHECK:
                CannotFleetUpDialog.Create(msg.peer, msg.cur_rating, msg.max_rating_difference, msg.rating_clamp).Show();
                SetFleetStatus(msg.peer, FleetStatus.UNSPECIFIED);
                break;
            case FleetStateChange.Event.LEAGUE_CHECK:
                ShowLeaguesDiffer();
                SetFleetStatus(msg.peer, FleetStatus.UNSPECIFIED);
                break;
            default:
                Log.Error($"Unknown FleetStateChange event: {msg.@event}");
                break;
        }
    }
}
