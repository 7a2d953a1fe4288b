using Zorth.Data;
using Zorth.Proto;

namespace Zorth.Client.Social.Guilds;

/// <summary>Extension methods that find members of a guild and their roles.</summary>
public static class GroupInfoExt
{
    private const int Officers = (int)(Group.MemberFlags.MEMBER_LEADER | Group.MemberFlags.MEMBER_OFFICER);

    /// <summary>Returns a member by id; null if there is none.</summary>
    public static MemberInfo? GetMemberOrDefault(this GroupInfo guild, uint id) => guild.members.SingleOrDefault(member => member.id == id);

    public static bool IsMember(this GroupInfo guild, uint id)
    {
        foreach (var member in guild.members)
        {
            if (member.id == id)
                return true;
        }
        return false;
    }

    private static int FlagsOf(GroupInfo? guild, uint id) => guild?.members.Find(member => member.id == id)?.flags ?? 0;

    public static bool IsUserOfficerOrHigher(this GroupInfo? guild, uint id) => (FlagsOf(guild, id) & Officers) != 0;

    public static bool IsUserLeader(this GroupInfo? guild, uint id) => (FlagsOf(guild, id) & (int)Group.MemberFlags.MEMBER_LEADER) != 0;

    /// <summary>Returns the members by their infamy, the highest first. The guild's own list isn't changed.</summary>
    public static List<MemberInfo> ByInfamy(this GroupInfo guild) => [.. guild.members.OrderByDescending(member => member.infamy)];

    public static bool SentInviteTo(this GroupInfo? guild, uint id) => guild?.invites.Exists(invited => invited.id == id) == true;

    public static bool ReceivedJoinRequestFrom(this GroupInfo? guild, uint id) => guild?.join_requests.Exists(request => request.id == id) == true;
}
