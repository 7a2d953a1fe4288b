namespace Zorth.Practice;

/// <summary>When and by which chance the world began; part of the account.</summary>
[Formerly("Beginning")]
public sealed class WorldState
{
    public int? Seed;
    public DateTimeOffset Time;
}
