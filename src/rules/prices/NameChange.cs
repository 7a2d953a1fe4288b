using Zorth.Data;
using Zorth.Rules.Tables;

namespace Zorth.Rules.Prices;

/// <summary>What another name costs: a token, or its worth in hard currency.</summary>
public static class NameChange
{
    public static int Price => HardCurrency.ConvertToHC(new Price(ResourceType.Type.SC_NAME_CHANGE, 1));

    /// <summary>Names that look alike are one name.</summary>
    public static string ToUniqueName(string name) =>
        string.Concat(string.Join(' ', name.Trim().Split(' ', StringSplitOptions.RemoveEmptyEntries)).Where(NameCharactersRow.IsAllowed).Select(NameCharactersRow.ToUnique));

    /// <summary>Another way to write the same name costs nothing, and nobody else may have it.</summary>
    public static bool IsSame(string oldName, string newName) => ToUniqueName(oldName) == ToUniqueName(newName);
}
