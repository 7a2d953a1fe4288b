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

    /// <summary>The day of the last free swap.</summary>
    [Formerly("Swapped")]
    public DateTimeOffset LastReroll;

    /// <summary>The long quests that have been given: each comes once.</summary>
    [Formerly("Told")]
    public HashSet<uint> GivenQuests = [];
}
