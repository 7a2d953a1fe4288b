namespace Zorth.Rules.Tables;

/// <summary>A character that names may hold, and the one it counts as when names are compared.</summary>
public sealed partial class NameCharactersRow : BaseRow
{
    private static Dictionary<char, char> s_uniqueMap = [];

    public char Character;
    public char UniqueCharacter;

    public static bool IsAllowed(char c) => s_uniqueMap.ContainsKey(c);

    /// <summary>The character that this one counts as when names are compared; throws for one that isn't allowed.</summary>
    public static char ToUnique(char c) => s_uniqueMap[c];

    public static void PostProcess(DataTable<NameCharactersRow> table)
    {
        // A cell can't contain either of these two characters alone, so they aren't in the table.
        var characters = new Dictionary<char, char> { ['"'] = '"', [' '] = ' ' };
        foreach (var row in table)
            characters[row.Character] = row.UniqueCharacter;
        s_uniqueMap = characters;
    }
}
