namespace Zorth.Practice;

/// <summary>One quest that the player has.</summary>
public sealed class PlayerQuest
{
    public uint Id;

    /// <summary>The quest's id in the table of quests.</summary>
    public uint Type;

    /// <summary>The captain's level when the quest was given: its reward depends on it.</summary>
    public uint Level;

    /// <summary>Whether the client was sent the quest in the harbour before, and so shows it no longer as new.</summary>
    public bool IsSeen;
    public uint Step;

    /// <summary>The progress in each objective of the present step.</summary>
    public List<uint> Progress = [];

    /// <summary>The live event that it belongs to; 0 for none.</summary>
    public uint Event;

    /// <summary>Whether the reward was claimed. Only an event's quests are kept after that.</summary>
    [Formerly("IsPaid")]
    public bool IsClaimed;
}
