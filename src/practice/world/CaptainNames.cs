/*
 * Builds names by joining random words from four fixed lists. Generate draws one of seven patterns
 * for each name and draws again when the result is too long or already taken, while
 * GenerateFullName returns its single draw unchecked. The caller's Random is the only source of
 * chance, so the same seed gives the same names in the same order until a list or a pattern
 * changes.
 */
namespace Zorth.Practice;

/// <summary>Generates the names of simulated captains, as players would choose them: first names or nouns of the sea, some with a title or a number.</summary>
internal static class CaptainNames
{
    private static readonly string[] s_firstNames =
    [
        "Ada", "Aino", "Alba", "Anouk", "Arvid", "Astrid", "Bea", "Bengt", "Birgit", "Bram", "Carlos", "Cleo", "Dagny", "Diego", "Ebba", "Eeva", "Elif", "Emil",
        "Enzo", "Eva", "Finn", "Freya", "Gala", "Greta", "Gunnar", "Hanna", "Hugo", "Ilmari", "Inka", "Ines", "Ivo", "Jana", "Jonas", "Jonna", "Jorge", "Kaisla",
        "Katya", "Kenji", "Lars", "Leila", "Levi", "Lotta", "Luca", "Maeve", "Marek", "Mateo", "Merle", "Mika", "Nadia", "Nils", "Noa", "Noor", "Odin", "Olga",
        "Otso", "Pablo", "Pelle", "Petra", "Pia", "Ragna", "Remy", "Rigmor", "Rosa", "Sanna", "Selma", "Signe", "Sofia", "Tarmo", "Teo", "Tilda", "Tove", "Ulf",
        "Uma", "Vera", "Vesna", "Viggo", "Willem", "Yara", "Yrsa", "Zander", "Zoe",
    ];

    /// <summary>
    /// No first or last name here has more than six letters, so a full name has at most 13
    /// characters. GenerateFullName doesn't check the length, so longer entries would pass through
    /// it uncut.
    /// </summary>
    private static readonly string[] s_lastNames =
    [
        "Reef", "Holm", "Sund", "Wake", "Brook", "Moss", "Gale", "Strand", "Pike", "Quay", "Marsh", "Ness", "Fjord", "Shore", "Vane", "Hook", "Oar", "Bell", "Flint", "Skerry",
    ];

    private static readonly string[] s_nouns =
    [
        "Brine", "Driftwood", "Eelgrass", "Fathom", "Foghorn", "Gannet", "Gunnel", "Halyard", "Jetsam", "Keelson", "Kelp", "Lanyard", "Limpet", "Mackerel", "Marlin",
        "Mistral", "Nettle", "Oakum", "Petrel", "Plover", "Quill", "Saltmarsh", "Scupper", "Sleet", "Spindrift", "Teal", "Thimble", "Topsail", "Wherry", "Windlass",
        "Anchovy", "Ballast", "Barnacle", "Bilgewater", "Bowline", "Bosun", "Breaker", "Buoy", "Capstan", "Cockle", "Cormorant", "Cuttle", "Dinghy", "Dogwatch",
        "Eddy", "Flotsam", "Galley", "Grapnel", "Haddock", "Hardtack", "Herring", "Jellyfish", "Kipper", "Leeward", "Lobster", "Monsoon", "Mussel", "Narwhal",
        "Nimbus", "Osprey", "Otter", "Oyster", "Pelican", "Pilchard", "Porpoise", "Puffin", "Ripple", "Rudder", "Sandpiper", "Sardine", "Seahorse", "Sextant",
        "Shrimp", "Squall", "Starfish", "Stingray", "Sturgeon", "Tempest", "Tern", "Tiller", "Trawler", "Turtle", "Typhoon", "Urchin", "Walrus", "Whelk",
    ];

    private static readonly string[] s_titles = ["Captain", "Old", "Rope", "Salty", "Lucky", "Mad", "Tiny", "Sleepy", "Big", "Lady", "Just", "Grumpy", "Red", "Uncle"];

    /// <summary>Generates a first and a last name.</summary>
    public static string GenerateFullName(Random random) => $"{s_firstNames[random.Next(s_firstNames.Length)]} {s_lastNames[random.Next(s_lastNames.Length)]}";

    /// <summary>Generates this many different names of up to 16 letters.</summary>
    public static IReadOnlyList<string> Generate(Random random, int count)
    {
        var names = new List<string>(count);
        var taken = new HashSet<string>(StringComparer.OrdinalIgnoreCase);
        // Ends only when enough different names are found, so the count must stay well below the
        // number of possible combinations. A count of 0 gives an empty list.
        while (names.Count < count)
        {
            // The number of values in each arm is its weight: full names come up in 3 of 12 draws,
            // a noun with a number in 1 of 12. The upper bounds of Next are exclusive, so the
            // numbers run from 2 to 99 and from 70 to 99.
            var name = random.Next(12) switch
            {
                0 or 1 => PickRandom(s_firstNames),
                2 or 3 => PickRandom(s_nouns),
                4 or 5 or 6 => GenerateFullName(random),
                7 or 8 => $"{PickRandom(s_titles)} {PickRandom(random.Next(2) == 0 ? s_firstNames : s_nouns)}",
                9 => PickRandom(s_nouns).ToLowerInvariant() + random.Next(2, 100),
                10 => PickRandom(s_firstNames) + random.Next(70, 100),
                _ => $"{PickRandom(s_nouns)} {PickRandom(s_firstNames)}",
            };
            // Spaces and digits count towards the 16: "Captain Driftwood" has 17 characters and is
            // drawn again. Names that differ only in case count as the same.
            if (name.Length <= 16 && taken.Add(name))
                names.Add(name);
        }
        return names;

        string PickRandom(string[] words) => words[random.Next(words.Length)];
    }
}
