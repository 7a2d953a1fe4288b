using Zorth.Client.Net;
using Zorth.Data;
using Zorth.Proto;

namespace Zorth.Client.Social.Guilds;

// The requests that the guild's screens send. The server checks whether the player has the right to it.
public sealed partial class GroupController
{
    public static void Search(string name) => RealtimeConnection.Send(new GuildSearch { partial_name = name });

    public static void RequestInfo(ulong guild) => RealtimeConnection.Send(new GetGuildInfo { Group = guild });

    public static void CheckName(CheckGuildNameAvailability check) => RealtimeConnection.Send(check);

    public static void CreateGuild(Group.Properties properties) => RealtimeConnection.Send(new GuildCreate { properties = properties });

    /// <summary>Joins a guild, or asks to join if that has to be approved.</summary>
    public static void Join(ulong guild) => RealtimeConnection.Send(new JoinGroup { Group = guild });

    /// <summary>Declines a guild's invitation, or withdraws the player's request to join.</summary>
    public static void Decline(ulong guild) => RealtimeConnection.Send(new RefuseInviteOrRetractJoinRequest { Group = guild });

    /// <summary>Invites a player. If the player has asked to join, this accepts the request.</summary>
    public static void Invite(uint user) => RealtimeConnection.Send(new InviteToGroup { group_type = Group.Type.Guild, user = user });

    public static void CancelInvitation(uint user) => RealtimeConnection.Send(new CancelGuildInvite { user = user });

    public static void DenyRequest(uint user) => RealtimeConnection.Send(new DenyJoinRequest { user = user });

    public static void Leave() => RealtimeConnection.Send(new LeaveGroup { group_type = Group.Type.Guild });

    public static void Kick(uint user) => RealtimeConnection.Send(new KickFromGroup { group_type = Group.Type.Guild, user = user });

    public static void SetRole(uint user, Group.MemberFlags role) => RealtimeConnection.Send(new SetGroupMemberFlags { group_type = Group.Type.Guild, user = user, flags = (int)role });

    public static void SetProperties(Group.Properties properties) => RealtimeConnection.Send(new SetGuildProperties { properties = properties });

    /// <summary>Tells the guild that the player looks for somebody to form a fleet with.</summary>
    public static void LookForFleet() => RealtimeConnection.Send(new SendFleetProposal());

    public static void StopLookingForFleet() => RealtimeConnection.Send(new CancelFleetProposal());
}
