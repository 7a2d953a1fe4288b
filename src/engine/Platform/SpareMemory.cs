using System.Runtime.InteropServices;

namespace Zorth.Engine;

/// <summary>
/// What the C library keeps of the memory that it was given back. The graphics library works on many threads and with large pictures,
/// so this grows to more than a hundred megabytes.
/// </summary>
public static partial class SpareMemory
{
    // The C library's names of its settings.
    private const int LeastMapped = -3, Arenas = -8;

    /// <summary>
    /// Has large blocks go back to the system at once, and threads share what is free. To be called before the graphics library's begin.
    /// What a frame needs is smaller: to map and clear that each time would halt it.
    /// </summary>
    internal static void KeepLittle() => Ask(() =>
    {
        _ = mallopt(Arenas, 2);
        _ = mallopt(LeastMapped, 8 << 20);
    });

    /// <summary>Gives back all that isn't in use. Takes a moment: no frame that somebody sees should wait for it.</summary>
    public static void GiveBack() => Ask(() => _ = malloc_trim(0));

    private static void Ask(Action what)
    {
        if (!OperatingSystem.IsLinux())
            return;
        try { what(); }
        catch (EntryPointNotFoundException)
        {
            // Other C libraries keep little.
        }
    }

    [LibraryImport("libc")]
    private static partial int mallopt(int setting, int value);

    [LibraryImport("libc")]
    private static partial int malloc_trim(nuint keep);
}
