using Zorth.Proto;
using Zorth.Rules.Net;

namespace Zorth.Client.Accounts;

/// <summary>Where the local player has met somebody, for a report about them.</summary>
/// <param name="ID">Which chat, leaderboard, guild or battle it was.</param>
public sealed record ReportContext(ReportUser.Context Type, ulong ID)
{
    public static ReportContext? Chat(GroupAddress? group) => group is { } channel ? new(ReportUser.Context.CHAT, channel.Repr) : null;

    public static ReportContext Leaderboard(Leaderboard.Type type) => new(ReportUser.Context.LEADERBOARD, (ulong)type);

    public static ReportContext Member(MemberInfo member) => new(ReportUser.Context.MEMBER_LIST, new GroupAddress(Data.Group.Type.Guild, member.guild_id).Repr);

    public static ReportContext Battle(ulong id) => new(ReportUser.Context.POST_BATTLE, id);
}
