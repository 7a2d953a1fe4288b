/*
 * Keeps the local copy of the player's guild in step with the server and tells the screens about
 * it. OnGroupMessage filters the messages and passes each to one handler, chosen by the first
 * parameter block that is set. Without a guild, ChangeRequests updates the player's own
 * invitations and requests instead. The handlers change GuildInfo in place, then raise the
 * specific event and last OnGroupChanged, so listeners find the new data. RemoveFrom and AddMember
 * also adjust the guild's rating.
 */
using Zorth.Client.Accounts;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Net;

namespace Zorth.Client.Social.Guilds;

/// <summary>The part that applies the server's messages about changes to <see cref="GuildInfo"/>.</summary>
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
        // Messages may still come from a guild that the player has left or asked to join.
        if (msg.Group != guild.Group)
            return;
        // The maximum keeps the number from going back if an older message comes late: 12 stays 12
        // when 9 arrives.
        guild.latest_message_sequence = Math.Max(guild.latest_message_sequence, msg.sequence);
        if (msg.invite is { } invite)
            Invited(guild, invite, msg);
        else if (msg.join is { } join)
            Joined(guild, join, msg.timestamp_utc);
        else if (msg.kick is { } kick)
            RemoveFrom(guild, guild.members, kick.kicked, OnMemberKicked, true);
        else if (msg.leave != null)
            Left(guild, GroupAddress.FromRepr(msg.sender).GetUserId());
        else if (msg.props is { } props)
            ChangeProperties(guild, props);
        else if (msg.flags is { } flags)
            ChangeRole(guild, flags);
        else if (msg.deny is { } deny)
            Denied(guild, deny.joiner);
    }

    /// <summary>Updates the player's own invitations and requests to join: without a guild all messages are about those.</summary>
    private void ChangeRequests(GroupMessage msg)
    {
        if (m_standingGroupRequests is not { } standing)
        {
            Log.Warning("A guild spoke before the player's standing requests came");
            return;
        }
        // Builds an entry for either list. Time and sequence come from the message itself, the
        // rest from its parameters.
        StandingGroupRequests.Request Make(ulong guild, Group.Properties properties) => new() { Group = guild, properties = properties, timestamp_utc = msg.timestamp_utc, sequence = msg.sequence };
        if (msg.deny is { } deny)
        {
            // The request is looked up before it is forgotten, because its properties supply the
            // guild's name for the notice. A refusal that matches no sent request shows nothing.
            if (standing.sent_join_requests.Find(request => request.Group == deny.denied_group) is { } refused)
                ShowReply(refused.properties, "GUILD_REQUEST_REFUSED");
            ForgetRequests(deny.denied_group);
        }
        else if (msg.invite is { } invite)
            standing.received_invites.Add(Make(invite.Group, invite.group_properties));
        else if (msg.join is { is_request: true } join)
            standing.sent_join_requests.Add(Make(join.Group, join.group_properties));
        // Also raised if the message was of another kind and changed neither list.
        OnRequestsChanged.Invoke();
    }

    /// <summary>Shows the player that a guild has accepted or refused the request to join.</summary>
    private static void ShowReply(Group.Properties guild, string text) => Doors.Open("reminder", new NotificationCentre.Notice(0, guild.name, text, default, ""));

    /// <summary>Removes somebody from one of the guild's lists and raises an event. False if they weren't in it.</summary>
    private static bool RemoveFrom(GroupInfo guild, List<MemberInfo> list, uint id, ZorthEvent<GroupInfo, MemberInfo> removed, bool alwaysChanged = false)
    {
        // Kept for the event and the rating, since the next line takes the entry out of the list.
        var found = list.Find(member => member.id == id);
        list.RemoveAll(member => member.id == id);
        // Only members count towards the rating, so removing an invitation or a request leaves it
        // alone. The minimum stops it at zero: with a rating of 500 and a member's 700, only 500
        // is subtracted.
        if (found != null && list == guild.members)
            guild.rating -= Math.Min(guild.rating, found.infamy);
        if (found != null)
            removed.Invoke(guild, found);
        // With alwaysChanged, as for a kick, the screens are refreshed even if the player wasn't
        // in the list.
        if (found != null || alwaysChanged)
            OnGroupChanged.Invoke(guild);
        return found != null;
    }

    /// <summary>Adds a member, or replaces their data. The guild's rating is the sum of its members' ratings.</summary>
    private static void AddMember(GroupInfo guild, MemberInfo newMember)
    {
        // RemoveAll returns the number of removed entries. Zero means that the player is new, so a
        // repeated message doesn't count the same member twice.
        if (guild.members.RemoveAll(member => member.id == newMember.id) == 0)
            guild.rating += newMember.infamy;
        guild.members.Add(newMember);
    }

    private static void Invited(GroupInfo guild, GroupMessage.InviteParams invite, GroupMessage msg)
    {
        var newMember = invite.member_info;
        if (string.IsNullOrEmpty(newMember.name))
            newMember.name = invite.invitee_name;
        // An approval answers a request to join, so the player moves from the requests straight to
        // the members. Otherwise the player is only invited and waits in the invites.
        if (invite.is_approval)
        {
            guild.join_requests.RemoveAll(asking => asking.id == invite.invitee);
            AddMember(guild, newMember);
            OnMemberAccepted.Invoke(guild, newMember);
        }
        else
        {
            if (guild.members.Find(member => member.id == (uint)msg.sender) is { } sender)
                newMember.invite_sender_name = sender.name;
            else
                Log.Warning($"{newMember.name} was invited by somebody who is no member");
            newMember.timestamp = msg.timestamp_utc;
            guild.invites.Add(newMember);
            OnMemberInvited.Invoke(guild, newMember);
        }
        OnGroupChanged.Invoke(guild);
    }

    private static void Joined(GroupInfo guild, GroupMessage.JoinParams join, long time)
    {
        var newMember = join.member_info;
        // Set before anything else, because the lists are searched by this id.
        newMember.id = join.joiner;
        if (join.is_request)
        {
            newMember.timestamp = time;
            guild.join_requests.Add(newMember);
            OnMemberJoinRequested.Invoke(guild, newMember);
        }
        else
        {
            AddMember(guild, newMember);
            // An invitation is used up once the player has joined. It goes before the events, so
            // that listeners don't see the player in both lists.
            guild.invites.RemoveAll(invited => invited.id == newMember.id);
            KnownPlayers.Remember(newMember);
            OnMemberJoined.Invoke(guild, newMember);
        }
        OnGroupChanged.Invoke(guild);
    }

    /// <summary>
    /// Somebody who only asked to join withdraws the request with the same message, so both lists
    /// are tried. A list without the player is left alone and raises nothing.
    /// </summary>
    private static void Left(GroupInfo guild, uint leaver)
    {
        RemoveFrom(guild, guild.members, leaver, OnMemberLeft);
        RemoveFrom(guild, guild.join_requests, leaver, OnMemberJoinCancelled);
    }

    /// <summary>
    /// Covers an invitation as well as a request to join; both end in the same event.
    /// </summary>
    private static void Denied(GroupInfo guild, uint joiner)
    {
        RemoveFrom(guild, guild.invites, joiner, OnMemberDenied);
        RemoveFrom(guild, guild.join_requests, joiner, OnMemberDenied);
    }

    /// <summary>
    /// Takes over only the properties that the message specifies; the others keep their values.
    /// </summary>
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
        // A minimum of zero means none: 300 is stored as specified, 0 as not specified.
        if (change.minimum_infamySpecified)
            (properties.minimum_infamy, properties.minimum_infamySpecified) = (change.minimum_infamy, change.minimum_infamy != 0);
        OnGroupPropertiesChanged.Invoke(guild);
        OnGroupChanged.Invoke(guild);
    }

    /// <summary>
    /// The new flags replace the old ones completely. A player who is not a member is ignored,
    /// without an event.
    /// </summary>
    private static void ChangeRole(GroupInfo guild, GroupMessage.MemberFlagsParams change)
    {
        const int leader = (int)Group.MemberFlags.MEMBER_LEADER, officer = (int)Group.MemberFlags.MEMBER_OFFICER;
        if (guild.GetMemberOrDefault(change.user) is not { } member)
            return;
        void SetRole(MemberInfo who, int flags)
        {
            // Read before it is overwritten, since the event carries the old role along with the
            // changed member.
            var old = (Group.MemberFlags)who.flags;
            who.flags = flags;
            OnMemberStatusChanged.Invoke(guild, old, who);
        }
        // From here until the next call two members can have the leader flag, which is why the
        // search for the former leader skips this player's id. The former leader loses that flag
        // and gains the officer's, and keeps any others.
        SetRole(member, change.flags);
        // There is only one leader: the one before becomes an officer.
        if ((change.flags & leader) != 0 && guild.members.Find(other => other.id != change.user && (other.flags & leader) != 0) is { } before)
            SetRole(before, before.flags & ~leader | officer);
        OnGroupChanged.Invoke(guild);
    }
}
