namespace Zorth.Engine;

/// <summary>The random numbers of the game.</summary>
public static class Chance
{
    private static Random? s_seeded;

    /// <summary>The generator to use. If a seed is set, the game's thread gets the same numbers each time, so that tests can repeat a session.</summary>
    public static Random Dice => s_seeded is { } dice && MainThread.IsHere ? dice : Random.Shared;

    /// <summary>Sets the seed for the game's thread; null for real random numbers.</summary>
    internal static void SetSeed(int? seed) => s_seeded = seed is { } number ? new Random(number) : null;
}
