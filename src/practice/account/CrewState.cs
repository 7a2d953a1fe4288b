namespace Zorth.Practice;

/// <summary>The captain's officers and the one who is at school; part of the account.</summary>
[Formerly("Roster")]
public sealed class CrewState
{
    /// <summary>Levels by the officers' numbers.</summary>
    public Dictionary<uint, int> Levels = [];
    public uint? Training;
    public DateTimeOffset TrainingEnds;
}
