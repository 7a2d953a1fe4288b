namespace Zorth.Practice;

/// <summary>The player's quests and when the next ones come; part of the account.</summary>
[Formerly("QuestBook")]
public sealed class QuestsState
{
    public List<PlayerQuest> Quests = [];
    public uint LastId;

    /// <summary>Null while there is no room for another daily quest. The first ones are long due and come together.</summary>
    public DateTimeOffset? NextDaily = default(DateTimeOffset);
    public DateTimeOffset NextWeekly;

    /// <summary>When a daily quest was last exchanged for another; it is free once a day.</summary>
    [Formerly("Swapped")]
    public DateTimeOffset LastReroll;

    /// <summary>The types of the long quests that were given: each is given once.</summary>
    [Formerly("Told")]
    public HashSet<uint> GivenQuests = [];
}
