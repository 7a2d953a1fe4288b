namespace Zorth.Practice;

/// <summary>The best rating ever reached; part of the account.</summary>
public sealed class Records
{
    public uint BestInfamy;
}
