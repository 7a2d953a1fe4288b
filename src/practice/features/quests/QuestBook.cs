namespace Zorth.Practice;

/// <summary>One quest that the player has.</summary>
public sealed class HeldQuest
{
    public uint Id;
    public uint Type;

    /// <summary>The captain's level when it came; its pay grows with it.</summary>
    public uint Level;
    public bool IsSeen;
    public uint Step;

    /// <summary>Of the present step.</summary>
    public List<uint> Progress = [];

    /// <summary>The live event that it belongs to; 0 for none.</summary>
    public uint Event;

    /// <summary>Only an event's quests stay after they were paid.</summary>
    public bool IsPaid;
}

/// <summary>The player's quests and when the next ones come; part of the account.</summary>
public sealed class QuestBook
{
    public List<HeldQuest> Quests = [];
    public uint LastId;

    /// <summary>Null while there is no room for another daily quest. The first ones are long due and come together.</summary>
    public DateTimeOffset? NextDaily = default(DateTimeOffset);
    public DateTimeOffset NextWeekly;

    /// <summary>The day of the last free swap.</summary>
    public DateTimeOffset Swapped;

    /// <summary>The long quests that have been given: each comes once.</summary>
    public HashSet<uint> Told = [];
}
