namespace Zorth.Practice;

/// <summary>What the account knows of the player's first battle, the tutorial at sea.</summary>
[Formerly("SchoolReport")]
public sealed class BattleTutorialState
{
    /// <summary>How often the first battle was left.</summary>
    public int Visits;

    /// <summary>The first battle's reward was paid.</summary>
    public bool IsPaid;
}
