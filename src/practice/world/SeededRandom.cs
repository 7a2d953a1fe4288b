namespace Zorth.Practice;

/// <summary>Computes random numbers from a seed, a subject and up to two numbers; the same arguments always give the same result.</summary>
public static class SeededRandom
{
    private static ulong Mix(ulong x)
    {
        x = (x ^ x >> 30) * 0xBF58476D1CE4E5B9;
        x = (x ^ x >> 27) * 0x94D049BB133111EB;
        return x ^ x >> 31;
    }

    private static ulong Draw(int seed, string subject, long a, long b)
    {
        var hash = 0xCBF29CE484222325 ^ (uint)seed;
        foreach (var letter in subject)
            hash = (hash ^ letter) * 0x100000001B3;
        return Mix(Mix(Mix(hash) + 0x9E3779B97F4A7C15 * (ulong)a) + 0x9E3779B97F4A7C15 * (ulong)b + 1);
    }

    /// <summary>A random number from 0 up to, but not including, 1.</summary>
    public static float Value(int seed, string subject, long a = 0, long b = 0) => (Draw(seed, subject, a, b) >> 40) / (float)(1 << 24);

    /// <summary>Creates a generator, for when more than one number is needed.</summary>
    public static Random Create(int seed, string subject, long a = 0, long b = 0) => new((int)Draw(seed, subject, a, b));
}
