namespace Zorth.Practice;

/// <summary>Short words by which players and battles are found.</summary>
public static class PlayerTags
{
    private const string Letters = "BCDFGHJKLMNPQRSTVWXZ";

    public static string Make(Random dice) => string.Create(8, dice, static (word, dice) =>
    {
        foreach (ref var letter in word)
            letter = Letters[dice.Next(Letters.Length)];
    });
}
