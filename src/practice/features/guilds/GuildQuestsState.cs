using Zorth.Data;

namespace Zorth.Practice;

/// <summary>The player's work for the guild's boards, and the boosts for it; part of the account.</summary>
[Formerly("GuildWork")]
public sealed class GuildQuestsState
{
    /// <summary>The player's work in the present guild: this week, the last one, and older ones that are still to be paid.</summary>
    public Dictionary<int, GuildQuestsWeek> Weeks = [];

    /// <summary>This week's work in guilds that the player has left, by their numbers: who comes back goes on there, and is paid nothing twice.</summary>
    public Dictionary<uint, GuildQuestsWeek> Left = [];

    /// <summary>The rows of the quests that the player works on.</summary>
    public List<uint> Chosen = [];

    /// <summary>Battles for which the boosts last.</summary>
    public Dictionary<GuildQuestBoostType.Type, uint> Boosts = [];

    /// <summary>Bit 0: fair winds are off; bit 1: storms.</summary>
    public uint Off;
    public DateTimeOffset FreeAt;

    /// <summary>Boosts given by mates that the player knows of, and whether they were taken.</summary>
    public Dictionary<ulong, bool> Gifts = [];

    /// <summary>Gold, silver and bronze cups that guilds won while the player was there.</summary>
    public Dictionary<uint, uint[]> Cups = [];
}
