using Zorth.Data;
using Zorth.Rules.Tables;

namespace Zorth.Rules.Prices;

/// <summary>What changing the captain's name costs, and which names count as the same.</summary>
public static class NameChange
{
    /// <summary>The price in hard currency for players without a token for a name change.</summary>
    public static int Price => HardCurrency.ConvertToHC(new Price(ResourceType.Type.SC_NAME_CHANGE, 1));

    /// <summary>A typed name as the player gets it: without spaces at its ends, and with single ones between words.</summary>
    public static string RemoveExtraSpaces(string name) => string.Join(' ', name.Trim().Split(' ', StringSplitOptions.RemoveEmptyEntries));

    /// <summary>The form in which names are compared: names that look alike have the same.</summary>
    public static string ToUniqueName(string name) =>
        string.Concat(RemoveExtraSpaces(name).Where(NameCharactersRow.IsAllowed).Select(NameCharactersRow.ToUnique));

    /// <summary>Whether two names differ only in their spelling: such a change is free, and no other player may take such a name.</summary>
    public static bool IsSame(string oldName, string newName) => ToUniqueName(oldName) == ToUniqueName(newName);
}
