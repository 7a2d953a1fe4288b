namespace Zorth.Practice;

/// <summary>Whether the player has been through the first battle, which is a tutorial; part of the account.</summary>
[Formerly("SchoolReport")]
public sealed class BattleTutorialState
{
    /// <summary>How often the player has left the first battle.</summary>
    public int Visits;

    /// <summary>Whether the first battle's reward was paid.</summary>
    public bool IsPaid;
}
