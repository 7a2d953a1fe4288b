namespace Zorth.Practice;

/// <summary>Stores the seed of the simulated world and when it started; part of the account.</summary>
[Formerly("Beginning")]
public sealed class WorldState
{
    public int? Seed;
    [Formerly("Time")]
    public DateTimeOffset StartTime;
}
