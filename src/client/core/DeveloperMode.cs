namespace Zorth;

/// <summary>
/// Whether the game was started with <c>--developer</c>. Without it nothing of the developers' tools can be reached: neither a key nor a table
/// opens them, and no message of theirs is sent or heard.
/// </summary>
public static class DeveloperMode
{
    public static bool IsOn { get; set; }

    /// <summary>Whether the developers' list of all ships is shown: there every ship can be had, at any level and for nothing.</summary>
    public static bool ShiptreeUIOpen { get; set; }
}
