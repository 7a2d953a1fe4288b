namespace Zorth.Practice;

/// <summary>When and by which chance the world began; part of the account.</summary>
public sealed class Beginning
{
    public int? Seed;
    public DateTimeOffset Time;
}
