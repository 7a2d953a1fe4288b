/*
 * Gives bots random names and home countries, drawing from the caller's Random.
 */
namespace Zorth.Practice;

/// <summary>What bots are called.</summary>
public static class BotNames
{
    /// <summary>
    /// Draw sorts these by random keys and takes the first ones, so names differ only while each
    /// stands here once. A count above the list's length returns just the whole list.
    /// </summary>
    private static readonly string[] s_names =
    [
        "Ada Reef", "Old Barnaby", "Brine", "Captain Moss", "Cleo", "Coral Kate", "Dagny", "Driftwood", "Ebba", "Eelgrass", "Emil", "Fathom", "Finn Holm",
        "Foghorn", "Gannet", "Greta Wake", "Gunnel", "Halyard", "Hanna", "Ilmari", "Inka", "Jetsam", "Jonna", "Kaisla", "Keelson", "Kelp", "Lanyard",
        "Lars Sund", "Limpet", "Lotta", "Mackerel", "Marlin", "Merle", "Mistral", "Nadia", "Nettle", "Noa", "Oakum", "Otso", "Pelle", "Petrel", "Pike",
        "Plover", "Quill", "Ragna", "Rigmor", "Rope Annie", "Saltmarsh", "Sanna", "Scupper", "Selma", "Skerry", "Sleet", "Spindrift", "Tarmo", "Teal",
        "Thimble", "Tilda", "Topsail", "Ulf", "Uma", "Vesna", "Viggo", "Wherry", "Windlass", "Yrsa", "Ysolde", "Zander",
    ];

    /// <summary>
    /// Home picks each with equal chance, and several bots may share one. Countries.CodeOf has to
    /// know every entry.
    /// </summary>
    private static readonly string[] s_homes = ["SE", "FI", "NO", "DK", "IS", "DE", "FR", "ES", "IT", "IE", "NL", "PL", "EE", "LV", "LT"];

    /// <summary>Where a bot comes from.</summary>
    public static uint Home(Random dice) => Countries.CodeOf(s_homes[dice.Next(s_homes.Length)]);

    /// <summary>Draws so many different ones.</summary>
    public static string[] Draw(Random dice, int count) => [.. s_names.OrderBy(_ => dice.Next()).Take(count)];
}
