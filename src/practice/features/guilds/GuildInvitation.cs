using Zorth.Data;
using Zorth.Proto;
using Zorth.Rules.Guilds;
using Zorth.Rules.Net;
using Zorth.Rules.Tables;
using Flags = Zorth.Data.Group.GroupFlags;
using Group = Zorth.Data.Group;
using Roles = Zorth.Data.Group.MemberFlags;

namespace Zorth.Practice;

/// <summary>The guild that invites the player in a week; a part of <see cref="GuildRequestsState"/>.</summary>
public sealed record GuildInvitation(int Week, uint Guild);
