using Zorth.Engine;
using Zorth.Meta;
using Zorth.Net;
using Zorth.Proto;

namespace Zorth.Social;

/// <summary>Who sails with whom: two players make a fleet and queue together. The server decides; nothing is foretold here.</summary>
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

    /// <summary>Raised with the other player's id after every report, also when nothing is different.</summary>
    public static readonly ZorthEvent<uint, FleetStatus, RemoveReason?> OnFleetStatusChanged = new();

    private readonly Dictionary<uint, (FleetStatus Status, RemoveReason? Reason)> m_fleetStatus = [];

    /// <summary>The mate that the player is in a fleet with; null without one.</summary>
    public MemberInfo? FleetPeer { get; private set; }

    protected override void OnEnable()
    {
        this.Listen<FleetState>(OnFleetState);
        this.Listen<FleetStateChange>(OnFleetStateChange);
    }

    public (FleetStatus Status, RemoveReason? Reason) GetFleetStatus(uint userID) => m_fleetStatus.GetValueOrDefault(userID);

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

    private static void Know(MemberInfo? card)
    {
        if (card is { id: not 0 })
            KnownPlayers.KnownMemberInfos.TryAdd(card.id, card);
    }

    private void OnFleetState(FleetState msg)
    {
        Know(msg.fleet_peer_info);
        if (msg.fleet_peerSpecified)
            SetFleetStatus(msg.fleet_peer, FleetStatus.IN_FLEET_TOGETHER);
        foreach (var id in msg.sent_invites)
            SetFleetStatus(id, FleetStatus.INVITE_SENT);
        foreach (var id in msg.received_invites)
            SetFleetStatus(id, FleetStatus.INVITE_RECEIVED);
    }

    private void OnFleetStateChange(FleetStateChange msg)
    {
        Know(msg.peer_info);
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
                // Only what the other side ended is news to the player.
                var byOther = GetFleetStatus(msg.peer).Status == (reason == RemoveReason.WITHDRAW ? FleetStatus.INVITE_RECEIVED : FleetStatus.INVITE_SENT);
                SetFleetStatus(msg.peer, byOther ? FleetStatus.INVITE_REMOVED : FleetStatus.UNSPECIFIED, byOther ? reason : null);
                break;
            case FleetStateChange.Event.RATING_CHECK or FleetStateChange.Event.LEAGUE_CHECK:
                SetFleetStatus(msg.peer, FleetStatus.UNSPECIFIED);
                break;
            default:
                Log.Error($"Unknown FleetStateChange event: {msg.@event}");
                break;
        }
    }
}
