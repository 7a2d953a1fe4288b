using Zorth.Proto;

namespace Zorth.Practice;

/// <summary>What bots are called.</summary>
public static class BotNames
{
    private static readonly string[] s_names =
    [
        "Ada Reef", "Old Barnaby", "Brine", "Captain Moss", "Cleo", "Coral Kate", "Dagny", "Driftwood", "Ebba", "Eelgrass", "Emil", "Fathom", "Finn Holm",
        "Foghorn", "Gannet", "Greta Wake", "Gunnel", "Halyard", "Hanna", "Ilmari", "Inka", "Jetsam", "Jonna", "Kaisla", "Keelson", "Kelp", "Lanyard",
        "Lars Sund", "Limpet", "Lotta", "Mackerel", "Marlin", "Merle", "Mistral", "Nadia", "Nettle", "Noa", "Oakum", "Otso", "Pelle", "Petrel", "Pike",
        "Plover", "Quill", "Ragna", "Rigmor", "Rope Annie", "Saltmarsh", "Sanna", "Scupper", "Selma", "Skerry", "Sleet", "Spindrift", "Tarmo", "Teal",
        "Thimble", "Tilda", "Topsail", "Ulf", "Uma", "Vesna", "Viggo", "Wherry", "Windlass", "Yrsa", "Ysolde", "Zander",
    ];

    private static readonly string[] s_homes = ["SE", "FI", "NO", "DK", "IS", "DE", "FR", "ES", "IT", "IE", "NL", "PL", "EE", "LV", "LT"];

    /// <summary>A country as messages number it: two letters, the first in the lowest byte.</summary>
    public static uint CountryCode(string letters) => (uint)(letters[0] | letters[1] << 8);

    /// <summary>Where a bot comes from.</summary>
    public static uint Home(Random dice) => CountryCode(s_homes[dice.Next(s_homes.Length)]);

    /// <summary>The number of the first captain who lives in the harbour; the others follow by name.</summary>
    public const uint FirstCaptain = 2000;

    /// <summary>Who has this number: always the same name, home and level. Null if nobody has.</summary>
    public static MemberInfo? Captain(uint id)
    {
        if (id < FirstCaptain || id - FirstCaptain >= s_names.Length)
            return null;
        var dice = new Random((int)id);
        return new MemberInfo { id = id, name = s_names[id - FirstCaptain], country = Home(dice), captain_level = (uint)dice.Next(3, 25), badge = 1, infamy = (uint)dice.Next(100, 1500) };
    }

    /// <summary>Draws so many different ones.</summary>
    public static string[] Draw(Random dice, int count) => [.. s_names.OrderBy(_ => dice.Next()).Take(count)];
}
