namespace Zorth.Practice;

/// <summary>Stores how guilds and memberships differ from the generated world; part of the account.</summary>
[Formerly("Membership")]
public sealed class GuildRegisterState
{
    /// <summary>Guilds that the player founded, and simulated ones whose description was changed, by id.</summary>
    [Formerly("Charters")]
    public Dictionary<uint, GuildDescription> Descriptions = [];

    /// <summary>The id of the guild that the player founded last.</summary>
    public uint LastFounded;

    /// <summary>The id of the player's guild; 0 or null for none.</summary>
    public uint? Guild;

    /// <summary>The guild ids of captains who left their first guild, by captain; 0 for none.</summary>
    [Formerly("Moves")]
    public Dictionary<uint, uint> CurrentGuilds = [];

    /// <summary>When captains and the player joined their present guild; missing for those who were always there.</summary>
    [Formerly("Since")]
    public Dictionary<uint, DateTimeOffset> MemberSince = [];

    /// <summary>Memberships that ended lately; what those captains did for the guild still counts.</summary>
    [Formerly("Gone")]
    public List<PastMembership> PastMemberships = [];

    /// <summary>Changed roles by user id, including the player's; bits as in messages.</summary>
    public Dictionary<uint, int> Roles = [];
}
