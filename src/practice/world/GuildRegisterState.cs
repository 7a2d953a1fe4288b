namespace Zorth.Practice;

/// <summary>What the player has changed among the world's guilds; part of the account.</summary>
[Formerly("Membership")]
public sealed class GuildRegisterState
{
    /// <summary>Guilds that the player founded, and those of the world whose charter was changed, by their numbers.</summary>
    public Dictionary<uint, GuildDescription> Charters = [];

    /// <summary>The number of the guild that the player founded last.</summary>
    public uint LastFounded;

    /// <summary>The guild that the player is in; none is 0 or null.</summary>
    public uint? Guild;

    /// <summary>Captains who have come to another guild than their first; 0 for none.</summary>
    public Dictionary<uint, uint> Moves = [];

    /// <summary>Since when somebody is where they are, the player too, unless it was always so.</summary>
    public Dictionary<uint, DateTimeOffset> Since = [];

    /// <summary>Those who left lately: what they did for a guild still counts.</summary>
    public List<PastMembership> Gone = [];

    /// <summary>Roles that have changed, the player's too; bits as in messages.</summary>
    public Dictionary<uint, int> Roles = [];
}
