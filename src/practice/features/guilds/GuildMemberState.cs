using Zorth.Proto;
using Zorth.Rules.Guilds;
using Group = Zorth.Data.Group;
using Roles = Zorth.Data.Group.MemberFlags;

namespace Zorth.Practice;

/// <summary>Whom the player's guild has invited, and who asks to join it; part of the account.</summary>
[Formerly("GuildMembersBook", "GuildOfficeBook")]
public sealed class GuildMemberState
{
    /// <summary>The guild that all this is about.</summary>
    public uint Guild;

    public Dictionary<uint, GuildRequest> Invited = [];
    public Dictionary<uint, DateTimeOffset> Asking = [];

    /// <summary>They come back only if they are invited.</summary>
    public HashSet<uint> SentAway = [];

    /// <summary>When the next captain knocks at the door.</summary>
    public DateTimeOffset NextComer;
}
