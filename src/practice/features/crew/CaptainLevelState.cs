namespace Zorth.Practice;

/// <summary>The highest captain level whose reward was given; part of the account.</summary>
[Formerly("Ranks")]
public sealed class CaptainLevelState
{
    [Formerly("Level")]
    public uint PaidLevel = 1;
}
