using Zorth.Proto;
using Zorth.Rules.Guilds;
using Group = Zorth.Data.Group;
using Roles = Zorth.Data.Group.MemberFlags;

namespace Zorth.Practice;

/// <summary>Manages the members of the player's guild: invitations, join requests, roles and the guild's properties, and who may change them.</summary>
[HubOrder(HubStep.GuildMembers)]
public sealed class GuildMembers : Feature
{
    private const int ClosedFlags = (int)(Group.GroupFlags.GROUP_INVITEONLY | Group.GroupFlags.GROUP_BYREQUEST);
    private const int OfficerRoles = (int)(Roles.MEMBER_LEADER | Roles.MEMBER_OFFICER);

    /// <summary>With so many members, nobody joins or asks to join uninvited, so that places are left for those whom the player invites.</summary>
    private const int MaxMembersForNewcomers = 24;

    private const int MaxJoinRequests = 8;

    private DateTimeOffset m_nextCheckAt;

    /// <summary>Whether the client has the guild already and must hear of each change; else it gets the whole guild later.</summary>
    private bool m_sendsChanges = true;

    /// <summary>Whether somebody has joined or left since the guild was sent: it must be sent again, since its rank changes with its members.</summary>
    private bool m_haveMembersChanged;

    private Guild? PlayersGuild => World.Guilds.PlayersGuild;

    private uint PlayerId => Account.Get<ProfileState>().UserId;

    private bool IsOfficer => PlayersGuild is { } guild && (guild.RoleOf(PlayerId) & OfficerRoles) != 0;

    private bool IsLeader => PlayersGuild is { } guild && (guild.RoleOf(PlayerId) & (int)Roles.MEMBER_LEADER) != 0;

    private GuildMemberState State
    {
        get
        {
            var state = Account.Get<GuildMemberState>();
            if (state.Guild != (PlayersGuild?.Id ?? 0))
                (state.Guild, state.Invited, state.JoinRequests, state.Kicked, state.NextNewcomerAt) = (PlayersGuild?.Id ?? 0, [], [], [], UtcNow.AddSeconds(20));
            return state;
        }
    }

    protected internal override void Start()
    {
        OnGuildRequest<InviteToGroup>(message => message.group_type == Group.Type.Guild && Invite(message.user));
        OnGuildRequest<CancelGuildInvite>(message => IsOfficer && State.Invited.Remove(message.user) && Deny(message.user));
        OnGuildRequest<DenyJoinRequest>(message => IsOfficer && State.JoinRequests.Remove(message.user) && Deny(message.user));
        OnGuildRequest<KickFromGroup>(message => message.group_type == Group.Type.Guild && Kick(message.user));
        OnGuildRequest<SetGroupMemberFlags>(message => message.group_type == Group.Type.Guild && SetRole(message.user, message.flags));
        OnGuildRequest<SetGuildProperties>(message => IsOfficer && ChangeProperties(message.properties));
    }

    /// <summary>Handles a message with a function that returns whether it was carried out; if not, sends an error and the guild as it stands.</summary>
    private void OnGuildRequest<T>(Func<T, bool> handler) where T : class => On<T>(message =>
    {
        if (handler(message))
            return;
        var refused = new GroupError { error = PlayersGuild == null ? GroupError.Code.NO_GROUP : GroupError.Code.VALIDATION_FAILED };
        if (typeof(T) == typeof(InviteToGroup) && PlayersGuild?.MemberCount >= PlayersGuild?.Capacity)
            refused.localization_id = "GROUP_FULL";
        Send(refused);
        Get<Guilds>().SendPlayersGuild();
    });

    private static bool IsMember(Guild guild, uint user) => guild.Members.Any(member => member.Id == user);

    /// <summary>Writes an event into the guild's channel and sends it to the player.</summary>
    /// <param name="at">When it happened; null for now.</param>
    private void Announce(uint sender, Action<GroupMessage> fill, DateTimeOffset? at = null)
    {
        var message = Get<Chats>().AddToLog(PlayersGuild!.Address, sender, sender == PlayerId ? Account.Get<ProfileState>().Name : World.Find(sender)?.Name ?? "", fill, at);
        if (m_sendsChanges)
            Send(message);
    }

    /// <summary>Invites a captain, or accepts one who has asked to join. Returns false if that isn't possible or allowed.</summary>
    private bool Invite(uint user)
    {
        if (PlayersGuild is not { } guild || World.Find(user) is not { } captain || IsMember(guild, user) || State.Invited.ContainsKey(user) || guild.MemberCount >= guild.Capacity)
            return false;
        if (State.JoinRequests.ContainsKey(user))
        {
            if (!IsOfficer)
                return false;
            State.JoinRequests.Remove(user);
            MoveMember(user, guild.Id);
            Announce(PlayerId, message => message.invite = MakeInvite(guild, captain, true));
            return true;
        }
        if (!IsOfficer && (guild.Properties.flags & ClosedFlags) != 0)
            return false;
        State.Kicked.Remove(user);
        State.Invited[user] = new GuildRequest(UtcNow, UtcNow.AddSeconds(Session.Random.Next(8, 30)));
        Announce(PlayerId, message => message.invite = MakeInvite(guild, captain, false));
        return true;
    }

    private static GroupMessage.InviteParams MakeInvite(Guild guild, WorldCaptain captain, bool isApproval) =>
        new() { invitee = captain.Id, invitee_name = captain.Name, Group = guild.Address, group_properties = guild.Properties, is_approval = isApproval, member_info = captain.ToMember() };

    /// <summary>Puts a captain into a guild, or into none with 0.</summary>
    private void MoveMember(uint user, uint guild, DateTimeOffset? at = null)
    {
        World.Guilds.MoveCaptain(user, guild, at);
        m_haveMembersChanged = m_sendsChanges;
    }

    /// <summary>
    /// Announces that a captain's invitation was cancelled or join request denied, and remembers it, or the captain would soon ask again. Always returns true: the
    /// message was carried out.
    /// </summary>
    private bool Deny(uint user)
    {
        State.Kicked.Add(user);
        Announce(PlayerId, message => message.deny = new GroupMessage.DenyParams { joiner = user, denied_group = PlayersGuild!.Address, denied_name = World.Find(user)?.Name });
        return true;
    }

    /// <summary>Removes a member from the guild. Returns false if the player may not do that.</summary>
    private bool Kick(uint user)
    {
        if (PlayersGuild is not { } guild || !IsOfficer || !IsMember(guild, user) || !IsLeader && (guild.RoleOf(user) & OfficerRoles) != 0)
            return false;
        MoveMember(user, 0);
        State.Kicked.Add(user);
        Announce(PlayerId, message => message.kick = new GroupMessage.KickParams { kicked = user, Group = guild.Address, kicked_name = World.Find(user)!.Name });
        return true;
    }

    /// <summary>Makes a member the leader, an officer, or neither with 0. Returns false if the player may not do that.</summary>
    private bool SetRole(uint user, int role)
    {
        if (PlayersGuild is not { } guild || !IsLeader || !IsMember(guild, user) || role is not (0 or (int)Roles.MEMBER_LEADER or (int)Roles.MEMBER_OFFICER))
            return false;
        World.Guilds.SetRole(user, (Roles)role);
        // There is only one leader: the player steps back.
        if (role == (int)Roles.MEMBER_LEADER)
            World.Guilds.SetRole(PlayerId, Roles.MEMBER_OFFICER);
        Announce(PlayerId, message => message.flags = new GroupMessage.MemberFlagsParams { user = user, flags = role, user_name = World.Find(user)!.Name });
        return true;
    }

    /// <summary>Changes the given ones of the guild's properties. Returns false if they aren't valid.</summary>
    private bool ChangeProperties(Group.Properties? change)
    {
        if (change == null || !GuildRules.AreValid(change))
            return false;
        var properties = PlayersGuild!.Properties;
        var changed = new Group.Properties();
        if (change.descriptionSpecified)
            properties.description = changed.description = change.description;
        if (change.flagsSpecified)
            properties.flags = changed.flags = change.flags;
        if (change.minimum_infamySpecified)
            properties.minimum_infamy = changed.minimum_infamy = change.minimum_infamy;
        World.Guilds.SetProperties(PlayersGuild!.Id, properties);
        Announce(PlayerId, message => message.props = changed);
        return true;
    }

    /// <summary>Adds the open invitations and join requests to the message about the guild.</summary>
    public void AddInvitesAndRequests(GroupInfo info)
    {
        foreach (var (id, request) in State.Invited)
        {
            var member = World.Find(id)!.ToMember();
            (member.timestamp, member.invite_sender, member.invite_sender_name) = (request.Sent.ToUnixTimeSeconds(), PlayerId, Account.Get<ProfileState>().Name);
            info.invites.Add(member);
        }
        foreach (var (id, at) in State.JoinRequests)
        {
            var member = World.Find(id)!.ToMember();
            member.timestamp = at.ToUnixTimeSeconds();
            info.join_requests.Add(member);
        }
        (info.total_invites, info.total_join_requests) = ((uint)info.invites.Count, (uint)info.join_requests.Count);
    }

    /// <summary>Answers the invitations that are due, and lets captains join or ask to join, as many as would have come since the last call.</summary>
    /// <param name="isLive">Whether the client has the guild and must hear of each change; if not, it gets the whole guild later.</param>
    public void CatchUp(bool isLive)
    {
        if (PlayersGuild == null)
            return;
        m_sendsChanges = isLive;
        foreach (var (id, request) in State.Invited.Where(entry => entry.Value.Answered <= UtcNow).ToArray())
            AnswerInvite(PlayersGuild, World.Find(id)!, request);
        while (State.NextNewcomerAt <= UtcNow && PlayersGuild is { } guild)
        {
            var (at, wait) = (State.NextNewcomerAt, TimeToNextNewcomer(guild.MemberCount));
            // Where nobody came, nobody would have come later either. Trying again for each minute of a long absence took so long that the harbour never opened.
            State.NextNewcomerAt = (AddNewcomer(guild, at) ? at : UtcNow) + wait;
        }
        m_sendsChanges = true;
    }

    /// <summary>How long a guild waits for its next newcomer: under a minute with few members, up to a day with many.</summary>
    private static TimeSpan TimeToNextNewcomer(int members) => TimeSpan.FromSeconds(Math.Min(25 * Math.Pow(2.2, members - 1), 86400));

    /// <summary>Lets a captain accept or decline an invitation: most of those without a guild accept, and few of the others.</summary>
    private void AnswerInvite(Guild guild, WorldCaptain captain, GuildRequest request)
    {
        // Captains who are offline answer when they are back, or after half a day.
        if (!captain.IsOnline && request.Answered.AddHours(12) > UtcNow)
            return;
        State.Invited.Remove(captain.Id);
        if (guild.MemberCount < guild.Capacity && captain.RandomValue("invitation", request.Sent.ToUnixTimeSeconds()) < (captain.Guild == null ? 0.85f : 0.15f))
            AddMember(guild, captain, UtcNow);
        else
            Announce(captain.Id, message => message.deny = new GroupMessage.DenyParams { joiner = captain.Id, denied_group = guild.Address, denied_name = captain.Name });
    }

    private void AddMember(Guild guild, WorldCaptain captain, DateTimeOffset at)
    {
        MoveMember(captain.Id, guild.Id, at);
        Announce(captain.Id, message => message.join = MakeJoin(guild, captain, false), at);
    }

    private static GroupMessage.JoinParams MakeJoin(Guild guild, WorldCaptain captain, bool isRequest) =>
        new() { joiner = captain.Id, Group = guild.Address, group_properties = guild.Properties, is_request = isRequest, member_info = captain.ToMember() };

    /// <summary>Lets a captain without a guild, with about the members' average infamy, join or ask to join, as the guild's properties say. Returns false if nobody does.</summary>
    private bool AddNewcomer(Guild guild, DateTimeOffset at)
    {
        var isByRequest = (guild.Properties.flags & (int)Group.GroupFlags.GROUP_BYREQUEST) != 0;
        if (guild.MemberCount >= MaxMembersForNewcomers || (guild.Properties.flags & (int)Group.GroupFlags.GROUP_INVITEONLY) != 0
            || isByRequest && (State.JoinRequests.Count >= MaxJoinRequests || !IsOfficer))
            return false;
        var totalInfamy = guild.Rating;
        var candidates = World.Captains
            .Where(captain => captain.Guild == null && captain.Infamy >= guild.Properties.minimum_infamy && !State.JoinRequests.ContainsKey(captain.Id) && !State.Invited.ContainsKey(captain.Id)
                && !State.Kicked.Contains(captain.Id))
            .OrderBy(captain => captain.IsOnline ? 0 : 1).ThenBy(captain => Math.Abs((long)captain.Infamy - totalInfamy / guild.MemberCount)).Take(12).ToList();
        if (candidates.Count == 0)
            return false;
        var captain = candidates[World.RandomFor("knock", at.ToUnixTimeSeconds()).Next(candidates.Count)];
        if (isByRequest)
        {
            State.JoinRequests[captain.Id] = at;
            Announce(captain.Id, message => message.join = MakeJoin(guild, captain, true), at);
        }
        else
        {
            AddMember(guild, captain, at);
        }
        return true;
    }

    protected internal override void Step()
    {
        if (!Session.IsInHarbour || !IsDue(ref m_nextCheckAt, TimeSpan.FromSeconds(1)))
            return;
        CatchUp(true);
        if (m_haveMembersChanged)
            Get<Guilds>().SendPlayersGuild();
        m_haveMembersChanged = false;
    }
}
