namespace Zorth.Practice;

/// <summary>What the player did for a guild in one week; a part of <see cref="GuildQuestsState"/>.</summary>
public sealed class GuildQuestsWeek
{
    public uint Guild;

    /// <summary>The number of the week; it is only set once the player has left the guild.</summary>
    public int Week;

    /// <summary>How often a developer had the week's quests drawn anew.</summary>
    [Formerly("Draws")]
    public int Redraws;

    /// <summary>The player's own progress, by the quest's number in the table.</summary>
    [Formerly("Done")]
    public Dictionary<uint, float> Progress = [];

    /// <summary>Quests whose reward the player has got, and those that were done before the player joined.</summary>
    public HashSet<uint> Paid = [];

    /// <summary>The same for whole boards, by their levels from 1.</summary>
    public HashSet<int> PaidBoards = [];

    /// <summary>Finished quests that were announced in the guild's channel.</summary>
    [Formerly("Told")]
    public HashSet<uint> Announced = [];

    /// <summary>Boosts that the player bought for the whole guild.</summary>
    [Formerly("Winds")]
    public List<ActiveGuildBoost> SharedBoosts = [];

    /// <summary>The other guilds of the week's rivalry, once they are drawn.</summary>
    public List<uint> Rivals = [];

    /// <summary>Whether the player has got the prize of the week's rivalry.</summary>
    public bool IsPrizeTaken;
}
