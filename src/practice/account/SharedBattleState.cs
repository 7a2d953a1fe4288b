namespace Zorth.Practice;

/// <summary>Stores the tags of the replays that captains shared in the player's guild, the newest last; part of the account.</summary>
[Formerly("ShownBattles")]
public sealed class SharedBattleState
{
    public List<string> Tags = [];

    /// <summary>Finds a tag regardless of case; null if it wasn't shared.</summary>
    public string? Find(string? tag) => Tags.Find(known => string.Equals(known, tag, StringComparison.OrdinalIgnoreCase));
}
