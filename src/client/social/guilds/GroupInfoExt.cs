using Zorth.Data;
using Zorth.Proto;

namespace Zorth.Client.Social.Guilds;

/// <summary>Who is what in a guild.</summary>
public static class GroupInfoExt
{
    private const int Officers = (int)(Group.MemberFlags.MEMBER_LEADER | Group.MemberFlags.MEMBER_OFFICER);

    /// <summary>Two members with one id are an error.</summary>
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

    /// <summary>The members, the most infamous first. The guild's own list stays as it is.</summary>
    public static List<MemberInfo> ByInfamy(this GroupInfo guild) => [.. guild.members.OrderByDescending(member => member.infamy)];

    public static bool SentInviteTo(this GroupInfo? guild, uint id) => guild?.invites.Exists(invited => invited.id == id) == true;

    public static bool ReceivedJoinRequestFrom(this GroupInfo? guild, uint id) => guild?.join_requests.Exists(asking => asking.id == id) == true;
}
