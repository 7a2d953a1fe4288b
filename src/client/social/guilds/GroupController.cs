using Zorth.Client.Accounts;
using Zorth.Client.Battle.Sim;
using Zorth.Client.Net;
using Zorth.Client.Ui;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Net;

namespace Zorth.Client.Social.Guilds;

/// <summary>The player's guild as the server tells it, and the player's standing invitations and requests while there is none.</summary>
public sealed partial class GroupController : SingletonPersistentBehaviour<GroupController>
{
    private sealed record PendingAction(System.Type Answer, Action OnError, Func<object, bool> IsSuccess, Action? OnSuccess);

    public static readonly ZorthEvent<GroupInfo, MemberInfo> OnMemberJoined = new();
    public static readonly ZorthEvent<GroupInfo, MemberInfo> OnMemberLeft = new();
    public static readonly ZorthEvent<GroupInfo, MemberInfo> OnMemberKicked = new();
    public static readonly ZorthEvent<GroupInfo, MemberInfo> OnMemberJoinRequested = new();
    public static readonly ZorthEvent<GroupInfo, MemberInfo> OnMemberJoinCancelled = new();
    public static readonly ZorthEvent<GroupInfo, MemberInfo> OnMemberInvited = new();
    public static readonly ZorthEvent<GroupInfo, MemberInfo> OnMemberAccepted = new();
    public static readonly ZorthEvent<GroupInfo, MemberInfo> OnMemberDenied = new();

    /// <summary>Raised with the old role; the card has the new one.</summary>
    public static readonly ZorthEvent<GroupInfo, Group.MemberFlags, MemberInfo> OnMemberStatusChanged = new();
    public static readonly ZorthEvent<GroupInfo> OnGroupPropertiesChanged = new();

    /// <summary>After any change of members, invitations, requests, roles or properties.</summary>
    public static readonly ZorthEvent<GroupInfo> OnGroupChanged = new();

    /// <summary>What was asked for is about a guild that is no more.</summary>
    public static readonly ZorthEvent OnGroupMissing = new();

    /// <summary>Raised with the guild whenever its whole state came.</summary>
    public static readonly ZorthEvent<GroupInfo> OnGroupJoined = new();

    /// <summary>Raised with the guild that was left.</summary>
    public static readonly ZorthEvent<GroupInfo> OnGroupLeft = new();

    /// <summary>The player's own requests or invitations have changed.</summary>
    public static readonly ZorthEvent OnRequestsChanged = new();

    public static readonly ZorthEvent<FleetProposal> OnFleetProposalAdded = new();
    public static readonly ZorthEvent<FleetProposal> OnFleetProposalRemoved = new();

    private readonly List<uint> m_sentAcceptFleetProposals = [];
    private StandingGroupRequests? m_standingGroupRequests;
    private PendingAction? m_pendingAction;

    /// <summary>Null without a guild, and before the server has told.</summary>
    public GroupInfo? GuildInfo { get; private set; }

    /// <summary>The server has told of the guild, or that there is none.</summary>
    public bool GuildStateInitialized { get; private set; }

    protected override void OnCreate()
    {
        if (!AwakeBase())
            return;
        this.Listen<GroupMembership>(OnGroupMembership);
        this.Listen<NoGroup>(OnNoGroup);
        this.Listen<LeftGroup>(OnLeftGroup);
        this.Listen<GroupError>(OnGroupError);
        this.Listen<GroupMessage>(OnGroupMessage);
        this.Listen<GuildJoinThrottled>(msg =>
        {
            GuildJoinThrottledDialog.Create(msg).Show();
            Fail();
        });
        this.Listen<FleetProposal>(FleetProposalAdded);
        this.Listen<FleetProposalRemoved>(FleetProposalRemoved);
        this.Listen<AcceptFleetProposalResult>(AcceptFleetProposalResult);
        this.Listen<StandingGroupRequests>(msg =>
        {
            m_standingGroupRequests = msg;
            OnRequestsChanged.Invoke();
        });
    }

    /// <summary>
    /// Marks a request about the guild as under way; false if another one is. It ends with the first answer of the given kind that the test
    /// takes for success, or with an error.
    /// </summary>
    public bool StartGroupAction<TAnswer>(Action onError, Func<TAnswer, bool> isSuccess, Action? onSuccess = null) where TAnswer : class
    {
        if (m_pendingAction != null)
            return false;
        m_pendingAction = new PendingAction(typeof(TAnswer), onError, answer => isSuccess((TAnswer)answer), onSuccess);
        return true;
    }

    private void Succeed(object answer)
    {
        if (m_pendingAction is not { } action || action.Answer != answer.GetType() || !action.IsSuccess(answer))
            return;
        m_pendingAction = null;
        action.OnSuccess?.Invoke();
    }

    public bool IsGuildMember(uint playerID) => GuildInfo?.IsMember(playerID) == true;

    /// <summary>Officers may always invite, others where anybody may join.</summary>
    public bool CanInviteToGuild(uint id)
    {
        const int closed = (int)(Group.GroupFlags.GROUP_INVITEONLY | Group.GroupFlags.GROUP_BYREQUEST);
        return GuildInfo is { } guild && ((guild.properties.flags & closed) == 0 || guild.IsUserOfficerOrHigher(PlayedMap.PlayerID))
            && !guild.IsMember(id) && !guild.SentInviteTo(id) && !guild.ReceivedJoinRequestFrom(id);
    }

    /// <summary>A leader leaves last.</summary>
    public bool CanLeaveGuild() => GuildInfo?.GetMemberOrDefault(PlayedMap.PlayerID) is { } own && ((own.flags & (int)Group.MemberFlags.MEMBER_LEADER) == 0 || GuildInfo.members.Count == 1);

    public bool HasPendingInvite(ulong groupID) => m_standingGroupRequests?.received_invites.Exists(request => request.Group == groupID) == true;

    public bool HasSentInvite(ulong groupID) => m_standingGroupRequests?.sent_join_requests.Exists(request => request.Group == groupID) == true;

    private static bool IsGuild(ulong address, string where)
    {
        var group = GroupAddress.FromRepr(address);
        if (group.Type == Group.Type.Guild)
            return true;
        Log.Error($"Unsupported group {group} for {where}");
        return false;
    }

    private void OnGroupMembership(GroupMembership msg)
    {
        if (!IsGuild(msg.info.Group, nameof(OnGroupMembership)))
            return;
        GuildStateInitialized = true;
        if (GuildInfo == null && HasSentInvite(msg.info.Group))
            TellAnswer(msg.info.properties, "GUILD_REQUEST_ACCEPTED");
        GuildInfo = msg.info;
        Account.Current.IsInGuild = true;
        ForgetRequests(msg.info.Group);
        foreach (var member in msg.info.members)
            KnownPlayers.Remember(member);
        Succeed(msg);
        OnGroupJoined.Invoke(msg.info);
    }

    private void ForgetRequests(ulong guild)
    {
        m_standingGroupRequests?.sent_join_requests.RemoveAll(request => request.Group == guild);
        m_standingGroupRequests?.received_invites.RemoveAll(request => request.Group == guild);
    }

    private void OnNoGroup(NoGroup msg)
    {
        if (msg.type == Group.Type.Guild)
            GuildStateInitialized = true;
        else
            Log.Error($"Unsupported group {msg.type} for {nameof(OnNoGroup)}");
    }

    private void OnLeftGroup(LeftGroup msg)
    {
        if (!IsGuild(msg.Group, nameof(OnLeftGroup)) || GuildInfo is not { } guild || guild.Group != msg.Group)
            return;
        GuildInfo = null;
        Account.Current.IsInGuild = false;
        Succeed(msg);
        m_sentAcceptFleetProposals.Clear();
        OnGroupLeft.Invoke(guild);
    }

    private void OnGroupError(GroupError msg)
    {
        if (msg.error == GroupError.Code.NO_GROUP)
            OnGroupMissing.Invoke();
        if (ConfirmationDialog.Available)
        {
            var dialog = ConfirmationDialog.Create();
            dialog.SetTitle("MT_ERROR");
            dialog.SetText(msg.localization_idSpecified ? msg.localization_id : msg.error switch
            {
                GroupError.Code.NAME_TAKEN => "GROUP_NAME_TAKEN",
                GroupError.Code.SERVICE_UNAVAILABLE => "GROUP_SERVICE_UNAVAILABLE",
                GroupError.Code.ALREADY_IN_GROUP => "GROUP_ALREADY_IN_GROUP",
                GroupError.Code.INSUFFICIENT_CURRENCY => "GROUP_INSUFFICIENT_CURRENCY",
                GroupError.Code.NO_GROUP => "GROUP_NO_GROUP",
                _ => "GROUP_UNKNOWN_ERROR",
            });
            dialog.ShowButton(false);
            dialog.Show();
        }
        // Also where nothing can be shown, or no other request could ever be made.
        Fail();
    }

    private void Fail()
    {
        var action = m_pendingAction;
        m_pendingAction = null;
        action?.OnError();
    }

    private void FleetProposalAdded(FleetProposal proposal)
    {
        if (GuildInfo is not { } guild || proposal.Group != guild.Group)
            return;
        guild.fleet_proposals.Add(proposal);
        OnFleetProposalAdded.Invoke(proposal);
    }

    private void FleetProposalRemoved(FleetProposalRemoved msg)
    {
        if (GuildInfo is not { } guild || msg.removed.Group != guild.Group)
            return;
        guild.fleet_proposals.RemoveAll(proposal => proposal.sender == msg.removed.sender);
        OnFleetProposalRemoved.Invoke(msg.removed);
    }

    /// <summary>Takes up a mate's call; once, until the server has answered.</summary>
    public void AcceptFleetProposal(uint senderID)
    {
        if (m_sentAcceptFleetProposals.Contains(senderID))
            return;
        m_sentAcceptFleetProposals.Add(senderID);
        RealtimeConnection.Send(new AcceptFleetProposal { sender = senderID });
    }

    private void AcceptFleetProposalResult(AcceptFleetProposalResult msg)
    {
        if (!m_sentAcceptFleetProposals.Remove(msg.proposal.sender) || msg.ok)
            return;
        var dialog = ConfirmationDialog.Create();
        dialog.SetTitle("MT_CANNOT_FLEET_UP");
        dialog.SetText("MI_FLEET_REQUEST_EXPIRED");
        dialog.SetButtonText("MB_OK");
        dialog.SetOkToClose();
        dialog.Show();
    }
}
