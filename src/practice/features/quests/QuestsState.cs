namespace Zorth.Practice;

/// <summary>The player's quests and when the next ones come; part of the account.</summary>
[Formerly("QuestBook")]
public sealed class QuestsState
{
    public List<PlayerQuest> Quests = [];

    /// <summary>The id of the quest that was given last.</summary>
    public uint LastId;

    /// <summary>When the next daily quest comes; null while the player has as many as possible. For a new player it lies in the past, so that the first ones come together.</summary>
    public DateTimeOffset? NextDaily = default(DateTimeOffset);

    /// <summary>When the next weekly quests come. Kept for older versions of the game, which go by it; this one goes by <see cref="WeeklyQuestsState"/>.</summary>
    public DateTimeOffset NextWeekly;

    /// <summary>When a daily quest was last exchanged for another; it is free once a day.</summary>
    [Formerly("Swapped")]
    public DateTimeOffset LastReroll;

    /// <summary>The types of the long quests that were given: each is given once.</summary>
    [Formerly("Told")]
    public HashSet<uint> GivenQuests = [];
}
