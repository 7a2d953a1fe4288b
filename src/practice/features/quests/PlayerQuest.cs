namespace Zorth.Practice;

/// <summary>One quest that the player has.</summary>
public sealed class PlayerQuest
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
    [Formerly("IsPaid")]
    public bool IsClaimed;
}
