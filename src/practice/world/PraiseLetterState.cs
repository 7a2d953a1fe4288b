namespace Zorth.Practice;

/// <summary>Stores the captains' letters that the player hasn't received yet; part of the account.</summary>
[Formerly("Letters")]
public sealed class PraiseLetterState
{
    public List<PraiseLetter> Waiting = [];
}
