using Zorth.Client.Accounts;
using Zorth.Client.Battle.Sim;
using Zorth.Client.Net;
using Zorth.Client.Ui;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Net;

namespace Zorth.Client.Social.Guilds;

/// <summary>Keeps the player's guild as the server sends it, or the player's invitations and requests to join while there is none.</summary>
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

    /// <summary>Raised with the member's old role. Their <see cref="MemberInfo"/> has the new one.</summary>
    public static readonly ZorthEvent<GroupInfo, Group.MemberFlags, MemberInfo> OnMemberStatusChanged = new();
    public static readonly ZorthEvent<GroupInfo> OnGroupPropertiesChanged = new();

    /// <summary>Raised after any change of members, invitations, requests, roles or properties.</summary>
    public static readonly ZorthEvent<GroupInfo> OnGroupChanged = new();

    /// <summary>Raised when the server answers that a guild no longer exists.</summary>
    public static readonly ZorthEvent OnGroupMissing = new();

    /// <summary>Raised whenever the server has sent the whole guild: after joining one, and after each login.</summary>
    public static readonly ZorthEvent<GroupInfo> OnGroupJoined = new();

    /// <summary>Raised with the guild that was left.</summary>
    public static readonly ZorthEvent<GroupInfo> OnGroupLeft = new();

    /// <summary>Raised when the player's own invitations or requests to join have changed.</summary>
    public static readonly ZorthEvent OnRequestsChanged = new();

    public static readonly ZorthEvent<FleetProposal> OnFleetProposalAdded = new();
    public static readonly ZorthEvent<FleetProposal> OnFleetProposalRemoved = new();

    /// <summary>Whose proposals the player has accepted, until the server replies.</summary>
    private readonly List<uint> m_sentAcceptFleetProposals = [];
    private StandingGroupRequests? m_standingGroupRequests;
    private PendingAction? m_pendingAction;

    /// <summary>Null without a guild, and until the server has sent it.</summary>
    public GroupInfo? GuildInfo { get; private set; }

    /// <summary>Whether it is known if the player has a guild.</summary>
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
    /// Begins to wait for the reply to a request about the guild. Returns false if another one is waiting already. It ends with the first message of the
    /// given type for which <paramref name="isSuccess"/> returns true, or with an error.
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

    /// <summary>Whether the player may invite somebody to the guild: officers always, others only if everybody may join it.</summary>
    public bool CanInviteToGuild(uint id)
    {
        const int closed = (int)(Group.GroupFlags.GROUP_INVITEONLY | Group.GroupFlags.GROUP_BYREQUEST);
        return GuildInfo is { } guild && ((guild.properties.flags & closed) == 0 || guild.IsUserOfficerOrHigher(PlayedMap.PlayerID))
            && !guild.IsMember(id) && !guild.SentInviteTo(id) && !guild.ReceivedJoinRequestFrom(id);
    }

    /// <summary>Whether the player may leave the guild. The leader can do so only as the last member.</summary>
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
            ShowReply(msg.info.properties, "GUILD_REQUEST_ACCEPTED");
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
        // Even if no dialog can be shown. Otherwise the next request would wait for ever.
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

    /// <summary>Accepts a member's proposal to form a fleet. Does nothing if the server hasn't replied to an earlier call.</summary>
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
