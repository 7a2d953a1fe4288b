using Zorth.Client.Net;
using Zorth.Data;
using Zorth.Proto;

namespace Zorth.Client.Social.Guilds;

// What the guild's screens ask for. The server answers to all who listen, and checks each right.
public sealed partial class GroupController
{
    public static void Search(string name) => RealtimeConnection.Send(new GuildSearch { partial_name = name });

    public static void AskFor(ulong guild) => RealtimeConnection.Send(new GetGuildInfo { Group = guild });

    public static void CheckName(CheckGuildNameAvailability check) => RealtimeConnection.Send(check);

    public static void Found(Group.Properties properties) => RealtimeConnection.Send(new GuildCreate { properties = properties });

    /// <summary>Goes in, or asks to be let in.</summary>
    public static void Join(ulong guild) => RealtimeConnection.Send(new JoinGroup { Group = guild });

    /// <summary>Refuses an invitation, or takes back the request to be let in.</summary>
    public static void Refuse(ulong guild) => RealtimeConnection.Send(new RefuseInviteOrRetractJoinRequest { Group = guild });

    /// <summary>Asks a captain to come; who has asked to be let in is in by that.</summary>
    public static void Invite(uint user) => RealtimeConnection.Send(new InviteToGroup { group_type = Group.Type.Guild, user = user });

    public static void TakeInvitationBack(uint user) => RealtimeConnection.Send(new CancelGuildInvite { user = user });

    public static void Deny(uint user) => RealtimeConnection.Send(new DenyJoinRequest { user = user });

    public static void Leave() => RealtimeConnection.Send(new LeaveGroup { group_type = Group.Type.Guild });

    public static void Kick(uint user) => RealtimeConnection.Send(new KickFromGroup { group_type = Group.Type.Guild, user = user });

    public static void SetRole(uint user, Group.MemberFlags role) => RealtimeConnection.Send(new SetGroupMemberFlags { group_type = Group.Type.Guild, user = user, flags = (int)role });

    public static void Change(Group.Properties properties) => RealtimeConnection.Send(new SetGuildProperties { properties = properties });

    /// <summary>Calls for somebody of the guild to sail with.</summary>
    public static void LookForFleet() => RealtimeConnection.Send(new SendFleetProposal());

    public static void StopLookingForFleet() => RealtimeConnection.Send(new CancelFleetProposal());
}
