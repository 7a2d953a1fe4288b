using Zorth.Data;
using Zorth.Proto;
using Zorth.Rules.Guilds;
using Zorth.Rules.Net;
using Zorth.Rules.Tables;
using Flags = Zorth.Data.Group.GroupFlags;
using Group = Zorth.Data.Group;
using Roles = Zorth.Data.Group.MemberFlags;

namespace Zorth.Practice;

/// <summary>Who asks whom into which guild; part of the account.</summary>
[Formerly("GuildLetters")]
public sealed class GuildRequestsState
{
    /// <summary>The player's own requests, by the guild.</summary>
    public Dictionary<uint, GuildRequest> Requests = [];

    /// <summary>Who has asked once stays the one who asked, however strong the player and the guilds are by then.</summary>
    public GuildInvitation? Suit;

    /// <summary>In which week the player last said no to a guild that asked.</summary>
    public int? Refused;

    /// <summary>When the player joined a guild lately.</summary>
    public List<DateTimeOffset> Joins = [];
}
