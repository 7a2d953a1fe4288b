using Zorth.Data;
using Zorth.Proto;
using Zorth.Rules.Guilds;
using Zorth.Rules.Net;
using Zorth.Rules.Tables;
using Flags = Zorth.Data.Group.GroupFlags;
using Group = Zorth.Data.Group;
using Roles = Zorth.Data.Group.MemberFlags;

namespace Zorth.Practice;

/// <summary>When an invitation or a join request was sent, and when it will be answered; a part of <see cref="GuildRequestsState"/> and <see cref="GuildMemberState"/>.</summary>
public sealed record GuildRequest(DateTimeOffset Sent, DateTimeOffset Answered);
