namespace Zorth.Practice;

/// <summary>Battles that captains have shown to the player's guild, by their tags, the newest last; part of the account.</summary>
[Formerly("ShownBattles")]
public sealed class SharedBattleState
{
    public List<string> Tags = [];

    /// <summary>The tag if it is one of these battles, or null.</summary>
    public string? Find(string? tag) => Tags.Find(known => string.Equals(known, tag, StringComparison.OrdinalIgnoreCase));
}
