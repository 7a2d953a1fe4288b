using System.Runtime.InteropServices;

namespace Zorth.Engine;

/// <summary>
/// Makes the C library return freed memory to the system. The graphics library uses many threads and large pictures, so more than a hundred
/// megabytes of free memory would stay with the process.
/// </summary>
public static partial class SpareMemory
{
    // Settings of mallopt: the least size of blocks that are mapped on their own, and the number of pools.
    private const int MapThreshold = -3, MaxArenas = -8;

    /// <summary>
    /// Makes large blocks return to the system as soon as they are freed, and threads share the other free memory. Call it before the graphics library
    /// starts its threads. Blocks that frames need are smaller: to map and clear these each time would take too long.
    /// </summary>
    internal static void ReturnFreedMemory() => Try(() =>
    {
        _ = mallopt(MaxArenas, 2);
        _ = mallopt(MapThreshold, 8 << 20);
    });

    /// <summary>Returns all free memory to the system. That takes a moment, so don't call it in a frame that the player sees.</summary>
    public static void Release() => Try(() => _ = malloc_trim(0));

    private static void Try(Action what)
    {
        if (!OperatingSystem.IsLinux())
            return;
        try { what(); }
        catch (EntryPointNotFoundException)
        {
            // Other C libraries lack these functions, but keep little memory.
        }
    }

    [LibraryImport("libc")]
    private static partial int mallopt(int setting, int value);

    [LibraryImport("libc")]
    private static partial int malloc_trim(nuint keep);
}
