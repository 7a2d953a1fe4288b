namespace Zorth.Practice;

/// <summary>Stores the levels of the crew members and who is being trained; part of the account.</summary>
[Formerly("Roster")]
public sealed class CrewState
{
    /// <summary>Levels by the crew members' ids.</summary>
    public Dictionary<uint, int> Levels = [];

    /// <summary>The id of the crew member in training, or null.</summary>
    public uint? Training;
    public DateTimeOffset TrainingEnds;
}
