namespace Zorth.Engine;

/// <summary>The dice of all that is decided by chance on this machine.</summary>
public static class Chance
{
    private static Random? s_madeUp;

    /// <summary>In made-up time they fall the same each time for the game's thread, so that a session can be repeated.</summary>
    public static Random Dice => s_madeUp is { } dice && MainThread.IsHere ? dice : Random.Shared;

    internal static void MakeUp(int? seed) => s_madeUp = seed is { } number ? new Random(number) : null;
}
