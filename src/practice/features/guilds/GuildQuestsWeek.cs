using Zorth.Data;

namespace Zorth.Practice;

/// <summary>What the player did for a guild in one week; a part of <see cref="GuildQuestsState"/>.</summary>
public sealed class GuildQuestsWeek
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
    public List<ActiveGuildBoost> Winds = [];

    /// <summary>Guilds that this one sails against, once they are drawn.</summary>
    public List<uint> Rivals = [];
    public bool IsPrizeTaken;
}
