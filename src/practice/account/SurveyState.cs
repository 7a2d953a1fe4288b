namespace Zorth.Practice;

/// <summary>Stores whether the player answered the survey on how hard battles are, and the result; part of the account.</summary>
[Formerly("Opinion")]
public sealed class SurveyState
{
    /// <summary>Whether the player has seen the survey, answered or not.</summary>
    public bool IsSeen;

    public bool IsAnswered;

    /// <summary>What the answer adds to the skill level of the player's opponents; below 0 it makes them weaker.</summary>
    [Formerly("Strength")]
    public float OpponentStrength;
}
