using Zorth.Data;

namespace Zorth.Practice;

/// <summary>The player's work for the guild's boards, and the boosts for it; part of the account.</summary>
[Formerly("GuildWork")]
public sealed class GuildQuestsState
{
    /// <summary>The player's work in the present guild: this week, the last one, and older ones that are still to be paid.</summary>
    public Dictionary<int, GuildQuestsWeek> Weeks = [];

    /// <summary>This week's work in guilds that the player has left, by the guild: whoever comes back goes on there, and is paid nothing twice.</summary>
    [Formerly("Left")]
    public Dictionary<uint, GuildQuestsWeek> LeftGuilds = [];

    /// <summary>The table's numbers of the quests that the player has selected.</summary>
    [Formerly("Chosen")]
    public List<uint> Selected = [];

    /// <summary>For how many battles each boost lasts.</summary>
    public Dictionary<GuildQuestBoostType.Type, uint> Boosts = [];

    /// <summary>Which boosts are switched off: bit 0 the normal ones, bit 1 the big ones.</summary>
    [Formerly("Off")]
    public uint DisabledBoosts;

    /// <summary>When the next free boost can be taken.</summary>
    [Formerly("FreeAt")]
    public DateTimeOffset FreeBoostAt;

    /// <summary>Boosts given by other members that were announced, and whether the player has claimed them.</summary>
    public Dictionary<ulong, bool> Gifts = [];

    /// <summary>For each guild, the gold, silver and bronze trophies won while the player was in it, and the week that was counted last.</summary>
    public Dictionary<uint, uint[]> Cups = [];
}
