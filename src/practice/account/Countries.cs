namespace Zorth.Practice;

/// <summary>Chooses countries for the simulated captains, and gives their time zones and codes.</summary>
public static class Countries
{
    /// <summary>Countries with their UTC offset in hours; a country listed more often is chosen more often.</summary>
    private static readonly (string Letters, int Hours)[] s_countries =
    [
        ("SE", 1), ("SE", 1), ("FI", 2), ("FI", 2), ("NO", 1), ("DK", 1), ("IS", 0), ("DE", 1), ("DE", 1), ("DE", 1), ("FR", 1), ("FR", 1), ("ES", 1), ("ES", 1),
        ("IT", 1), ("IE", 0), ("NL", 1), ("NL", 1), ("PL", 1), ("EE", 2), ("LV", 2), ("LT", 2), ("BE", 1), ("AT", 1), ("CH", 1), ("GB", 0), ("GB", 0), ("GB", 0),
        ("PT", 0), ("GR", 2), ("CZ", 1), ("HU", 1), ("RO", 2), ("TR", 3), ("US", -6), ("US", -5), ("US", -8), ("CA", -5), ("BR", -3), ("AR", -3), ("MX", -6),
        ("CL", -4), ("JP", 9), ("KR", 9), ("ID", 7), ("VN", 7), ("IN", 5), ("AU", 10), ("NZ", 12),
    ];

    /// <summary>Converts a country's two letters to its number in messages: the first letter is the lowest byte.</summary>
    public static uint CodeOf(string letters) => (uint)(letters[0] | letters[1] << 8);

    internal static string ChooseRandom(Random random) => s_countries[random.Next(s_countries.Length)].Letters;

    internal static int UtcOffsetHours(string letters) => Array.Find(s_countries, country => country.Letters == letters).Hours;
}
