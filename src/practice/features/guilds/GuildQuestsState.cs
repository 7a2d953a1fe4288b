using Zorth.Data;

namespace Zorth.Practice;

/// <summary>What the player has done for the quests of guilds, and the boosts for it; part of the account.</summary>
[Formerly("GuildWork")]
public sealed class GuildQuestsState
{
    /// <summary>What the player did for the present guild, by the week's number: this week, the last one, and older ones that are still to be paid.</summary>
    public Dictionary<int, GuildQuestsWeek> Weeks = [];

    /// <summary>The latest weeks that were paid and went out of sight. They come back if the machine's clock was wrong and shows them again, so that nothing is paid twice.</summary>
    public Dictionary<int, GuildQuestsWeek> ClosedWeeks = [];

    /// <summary>What the player did this week for guilds that they have left, by the guild: a player who comes back goes on there, and is paid nothing twice.</summary>
    [Formerly("Left")]
    public Dictionary<uint, GuildQuestsWeek> LeftGuilds = [];

    /// <summary>The table's numbers of the quests that the player has selected.</summary>
    [Formerly("Chosen")]
    public List<uint> Selected = [];

    /// <summary>How many more battles each boost lasts for.</summary>
    public Dictionary<GuildQuestBoostType.Type, uint> Boosts = [];

    /// <summary>Which boosts are switched off: bit 0 the normal ones, bit 1 the big ones.</summary>
    [Formerly("Off")]
    public uint DisabledBoosts;

    /// <summary>When the next free boost can be taken.</summary>
    [Formerly("FreeAt")]
    public DateTimeOffset FreeBoostAt;

    /// <summary>Boosts that other members gave and that were announced, by the keys that <see cref="GuildBoosts"/> gives them; true once the player has claimed them.</summary>
    public Dictionary<ulong, bool> Gifts = [];

    /// <summary>The guilds' trophies from rivalries while the player was in them: four numbers for each guild, its gold, silver and bronze trophies and the last week that was counted.</summary>
    public Dictionary<uint, uint[]> Cups = [];
}
