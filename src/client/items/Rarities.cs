namespace Zorth.Client.Items;

/// <summary>The names of the rarities, from 1 to 5.</summary>
public static class Rarities
{
    /// <summary>The id of the text that names a rarity.</summary>
    public static string NameOf(int rarity) => rarity switch
    {
        1 => "RARITY_COMMON",
        2 => "RARITY_UNCOMMON",
        3 => "RARITY_RARE",
        4 => "RARITY_EPIC",
        5 => "RARITY_LEGENDARY",
        _ => "RARITY_UNKNOWN",
    };
}
