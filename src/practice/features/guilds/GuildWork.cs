using Zorth.Data;

namespace Zorth.Practice;

/// <summary>What the player did for a guild in one week; a part of <see cref="GuildWork"/>.</summary>
public sealed class GuildWorkWeek
{
    public uint Guild;

    /// <summary>The week itself, once the player has left the guild.</summary>
    public int Week;

    /// <summary>How often the papers were drawn anew, which only developers do.</summary>
    public int Draws;

    /// <summary>The player's part, by the quest's row.</summary>
    public Dictionary<uint, float> Done = [];

    /// <summary>Quests and boards that were paid out, or done before the player came.</summary>
    public HashSet<uint> Paid = [];
    public HashSet<int> PaidBoards = [];

    /// <summary>Quests whose end was told in the guild's channel.</summary>
    public HashSet<uint> Told = [];

    /// <summary>Boosts that the player gave to all.</summary>
    public List<Wind> Winds = [];

    /// <summary>Guilds that this one sails against, once they are drawn.</summary>
    public List<uint> Rivals = [];
    public bool IsPrizeTaken;
}

/// <summary>The player's work for the guild's boards, and the boosts for it; part of the account.</summary>
public sealed class GuildWork
{
    /// <summary>The player's work in the present guild: this week, the last one, and older ones that are still to be paid.</summary>
    public Dictionary<int, GuildWorkWeek> Weeks = [];

    /// <summary>This week's work in guilds that the player has left, by their numbers: who comes back goes on there, and is paid nothing twice.</summary>
    public Dictionary<uint, GuildWorkWeek> Left = [];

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
