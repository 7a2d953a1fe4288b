namespace Zorth.Practice;

/// <summary>What captains wrote and nobody has delivered yet; part of the account.</summary>
[Formerly("Letters")]
public sealed class PraiseLetterState
{
    public List<PraiseLetter> Waiting = [];
}
