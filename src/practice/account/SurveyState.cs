namespace Zorth.Practice;

/// <summary>What the player answered when asked; part of the account.</summary>
[Formerly("Opinion")]
public sealed class SurveyState
{
    /// <summary>The player has seen the question, whatever came of it.</summary>
    public bool IsSeen;

    public bool IsAnswered;

    /// <summary>How much better other captains are to sail than usual.</summary>
    public float Strength;
}
