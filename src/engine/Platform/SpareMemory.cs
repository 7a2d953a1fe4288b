using System.Runtime.InteropServices;

namespace Zorth.Engine;

/// <summary>
/// What the C library keeps of the memory that it was given back. The graphics library works on many threads and with large pictures,
/// so this grows to more than a hundred megabytes.
/// </summary>
public static partial class SpareMemory
{
    // The C library's name of the setting.
    private const int Arenas = -8;

    /// <summary>
    /// Has threads share what is free. To be called before the graphics library's begin. Large blocks aren't mapped one by one: that would spare some more,
    /// but frames in battle wait for it.
    /// </summary>
    internal static void KeepLittle() => Ask(() => _ = mallopt(Arenas, 2));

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
