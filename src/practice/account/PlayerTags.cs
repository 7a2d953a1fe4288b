namespace Zorth.Practice;

/// <summary>Makes the random tags of eight letters by which players and battles are found.</summary>
public static class PlayerTags
{
    private const string Letters = "BCDFGHJKLMNPQRSTVWXZ";

    public static string Make(Random random) => string.Create(8, random, static (word, random) =>
    {
        foreach (ref var letter in word)
            letter = Letters[random.Next(Letters.Length)];
    });
}
