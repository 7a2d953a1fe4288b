namespace Zorth.Tables;

/// <summary>A character that names may hold, and the one it counts as when names are compared.</summary>
public sealed partial class NameCharactersRow : BaseRow
{
    private static readonly HashSet<char> Allowed = [];
    private static readonly Dictionary<char, char> UniqueMap = [];

    public char Character;
    public char UniqueCharacter;

    public static bool IsAllowed(char c) => Allowed.Contains(c);

    /// <summary>Throws for a character that isn't allowed.</summary>
    public static char ToUnique(char c) => UniqueMap[c];

    public static void PostProcess(DataTable<NameCharactersRow> table)
    {
        Allowed.Clear();
        UniqueMap.Clear();
        foreach (var row in table)
            Allow(row.Character, row.UniqueCharacter);
        // A cell can hold neither of these alone.
        Allow('"', '"');
        Allow(' ', ' ');
    }

    private static void Allow(char c, char unique)
    {
        Allowed.Add(c);
        UniqueMap[c] = unique;
    }
}
