namespace Zorth.Practice;

/// <summary>Whom the player's guild has invited, and who asks to join it; part of the account.</summary>
[Formerly("GuildMembersBook", "GuildOfficeBook")]
public sealed class GuildMemberState
{
    /// <summary>The number of the guild that the rest belongs to.</summary>
    public uint Guild;

    public Dictionary<uint, GuildRequest> Invited = [];
    /// <summary>When each captain asked to join.</summary>
    [Formerly("Asking")]
    public Dictionary<uint, DateTimeOffset> JoinRequests = [];

    /// <summary>Captains who were removed or refused; they come back only if they are invited.</summary>
    [Formerly("SentAway")]
    public HashSet<uint> Kicked = [];

    /// <summary>When the next captain joins or asks to.</summary>
    [Formerly("NextComer")]
    public DateTimeOffset NextNewcomerAt;
}
