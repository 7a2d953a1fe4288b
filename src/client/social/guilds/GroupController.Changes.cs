using Zorth.Client.Accounts;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Net;

namespace Zorth.Client.Social.Guilds;

/// <summary>Changes of the guild as they happen; the record is changed in place.</summary>
public sealed partial class GroupController
{
    private void OnGroupMessage(GroupMessage msg)
    {
        if (msg.historical || GroupAddress.FromRepr(msg.Group).Type != Group.Type.Guild)
            return;
        Succeed(msg);
        if (GuildInfo is not { } guild)
        {
            ChangeRequests(msg);
            return;
        }
        // A guild that was left, or one that was asked before, may still speak.
        if (msg.Group != guild.Group)
            return;
        guild.latest_message_sequence = Math.Max(guild.latest_message_sequence, msg.sequence);
        if (msg.invite is { } invite)
            Invited(guild, invite, msg);
        else if (msg.join is { } join)
            Joined(guild, join, msg.timestamp_utc);
        else if (msg.kick is { } kick)
            Take(guild, guild.members, kick.kicked, OnMemberKicked, true);
        else if (msg.leave != null)
            Left(guild, GroupAddress.FromRepr(msg.sender).GetUserId());
        else if (msg.props is { } props)
            ChangeProperties(guild, props);
        else if (msg.flags is { } flags)
            ChangeRole(guild, flags);
        else if (msg.deny is { } deny)
            Denied(guild, deny.joiner);
    }

    /// <summary>Without a guild, what is said concerns the player's own invitations and requests.</summary>
    private void ChangeRequests(GroupMessage msg)
    {
        if (m_standingGroupRequests is not { } standing)
        {
            Log.Warning("A guild spoke before the player's standing requests came");
            return;
        }
        StandingGroupRequests.Request Make(ulong guild, Group.Properties properties) => new() { Group = guild, properties = properties, timestamp_utc = msg.timestamp_utc, sequence = msg.sequence };
        if (msg.deny is { } deny)
        {
            if (standing.sent_join_requests.Find(request => request.Group == deny.denied_group) is { } refused)
                TellAnswer(refused.properties, "GUILD_REQUEST_REFUSED");
            ForgetRequests(deny.denied_group);
        }
        else if (msg.invite is { } invite)
            standing.received_invites.Add(Make(invite.Group, invite.group_properties));
        else if (msg.join is { is_request: true } join)
            standing.sent_join_requests.Add(Make(join.Group, join.group_properties));
        OnRequestsChanged.Invoke();
    }

    /// <summary>A guild has answered the player's request.</summary>
    private static void TellAnswer(Group.Properties guild, string text) => Doors.Open("reminder", new NotificationCentre.Notice(0, guild.name, text, default, ""));

    /// <summary>Takes somebody out of a list and tells it.</summary>
    private static bool Take(GroupInfo guild, List<MemberInfo> from, uint id, ZorthEvent<GroupInfo, MemberInfo> tell, bool alwaysChanged = false)
    {
        var found = from.Find(member => member.id == id);
        from.RemoveAll(member => member.id == id);
        if (found != null && from == guild.members)
            guild.rating -= Math.Min(guild.rating, found.infamy);
        if (found != null)
            tell.Invoke(guild, found);
        if (found != null || alwaysChanged)
            OnGroupChanged.Invoke(guild);
        return found != null;
    }

    /// <summary>The guild's infamy is that of its members together. Told twice, somebody is a member once.</summary>
    private static void Enrol(GroupInfo guild, MemberInfo card)
    {
        if (guild.members.RemoveAll(member => member.id == card.id) == 0)
            guild.rating += card.infamy;
        guild.members.Add(card);
    }

    private static void Invited(GroupInfo guild, GroupMessage.InviteParams invite, GroupMessage msg)
    {
        var card = invite.member_info;
        if (string.IsNullOrEmpty(card.name))
            card.name = invite.invitee_name;
        if (invite.is_approval)
        {
            guild.join_requests.RemoveAll(asking => asking.id == invite.invitee);
            Enrol(guild, card);
            OnMemberAccepted.Invoke(guild, card);
        }
        else
        {
            if (guild.members.Find(member => member.id == (uint)msg.sender) is { } sender)
                card.invite_sender_name = sender.name;
            else
                Log.Warning($"{card.name} was invited by somebody who is no member");
            card.timestamp = msg.timestamp_utc;
            guild.invites.Add(card);
            OnMemberInvited.Invoke(guild, card);
        }
        OnGroupChanged.Invoke(guild);
    }

    private static void Joined(GroupInfo guild, GroupMessage.JoinParams join, long time)
    {
        var card = join.member_info;
        card.id = join.joiner;
        if (join.is_request)
        {
            card.timestamp = time;
            guild.join_requests.Add(card);
            OnMemberJoinRequested.Invoke(guild, card);
        }
        else
        {
            Enrol(guild, card);
            guild.invites.RemoveAll(invited => invited.id == card.id);
            KnownPlayers.Remember(card);
            OnMemberJoined.Invoke(guild, card);
        }
        OnGroupChanged.Invoke(guild);
    }

    private static void Left(GroupInfo guild, uint leaver)
    {
        Take(guild, guild.members, leaver, OnMemberLeft);
        Take(guild, guild.join_requests, leaver, OnMemberJoinCancelled);
    }

    private static void Denied(GroupInfo guild, uint joiner)
    {
        Take(guild, guild.invites, joiner, OnMemberDenied);
        Take(guild, guild.join_requests, joiner, OnMemberDenied);
    }

    private static void ChangeProperties(GroupInfo guild, Group.Properties change)
    {
        var properties = guild.properties;
        if (change.nameSpecified)
            properties.name = change.name;
        if (change.descriptionSpecified)
            properties.description = change.description;
        if (change.tagSpecified)
            properties.tag = change.tag;
        if (change.flagsSpecified)
            properties.flags = change.flags;
        if (change.minimum_infamySpecified)
            (properties.minimum_infamy, properties.minimum_infamySpecified) = (change.minimum_infamy, change.minimum_infamy != 0);
        OnGroupPropertiesChanged.Invoke(guild);
        OnGroupChanged.Invoke(guild);
    }

    private static void ChangeRole(GroupInfo guild, GroupMessage.MemberFlagsParams change)
    {
        const int leader = (int)Group.MemberFlags.MEMBER_LEADER, officer = (int)Group.MemberFlags.MEMBER_OFFICER;
        if (guild.GetMemberOrDefault(change.user) is not { } member)
            return;
        void SetRole(MemberInfo who, int flags)
        {
            var old = (Group.MemberFlags)who.flags;
            who.flags = flags;
            OnMemberStatusChanged.Invoke(guild, old, who);
        }
        SetRole(member, change.flags);
        // There is one leader.
        if ((change.flags & leader) != 0 && guild.members.Find(other => other.id != change.user && (other.flags & leader) != 0) is { } before)
            SetRole(before, before.flags & ~leader | officer);
        OnGroupChanged.Invoke(guild);
    }
}
