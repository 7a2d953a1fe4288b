namespace Zorth.Practice;

/// <summary>Stores which harbour tutorials the player has completed, and the current one; part of the account.</summary>
[Formerly("Lectures")]
public sealed class TutorialState
{
    [Formerly("Past")]
    public List<uint> Completed = [];

    /// <summary>The quest id of the tutorial that the player is in; 0 for none.</summary>
    public uint Current;

    /// <summary>Whether the player has scrapped an item already, and so needs no tutorial for it.</summary>
    public bool HasScrapped;
}
