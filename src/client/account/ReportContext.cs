using Zorth.Proto;
using Zorth.Rules.Net;

namespace Zorth.Client.Accounts;

/// <summary>Where a player was met whom one may want to report, and which chat, board or battle it was.</summary>
public sealed record ReportContext(ReportUser.Context Type, ulong ID)
{
    public static ReportContext? Chat(GroupAddress? group) => group is { } channel ? new(ReportUser.Context.CHAT, channel.Repr) : null;

    public static ReportContext Leaderboard(Leaderboard.Type type) => new(ReportUser.Context.LEADERBOARD, (ulong)type);

    public static ReportContext Member(MemberInfo member) => new(ReportUser.Context.MEMBER_LIST, new GroupAddress(Data.Group.Type.Guild, member.guild_id).Repr);

    public static ReportContext Battle(ulong id) => new(ReportUser.Context.POST_BATTLE, id);
}
