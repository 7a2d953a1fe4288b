using System.Runtime.InteropServices;

namespace Zorth.Engine;

/// <summary>
/// Lets what the program writes be read in the terminal that started it. On Windows a program with a window has no console, so it takes the terminal's. Output that
/// goes to a file or another program goes there on every system.
/// </summary>
public static partial class TerminalConsole
{
    private const int Output = -11, Error = -12;
    private const uint ParentProcess = uint.MaxValue;
    private const uint ReadAndWrite = 0xC0000000, ShareReadAndWrite = 3, OpenExisting = 3;

    /// <summary>Call this before anything is written.</summary>
    public static void Attach()
    {
        if (!OperatingSystem.IsWindows())
            return;
        var (output, error) = (GetStdHandle(Output), GetStdHandle(Error));
        if (IsOpen(output) && IsOpen(error) || !AttachConsole(ParentProcess))
            return;
        // Attaching may have changed what was given to the program.
        SetStdHandle(Output, IsOpen(output) ? output : OpenScreen());
        SetStdHandle(Error, IsOpen(error) ? error : OpenScreen());
    }

    private static bool IsOpen(nint handle) => handle is not (0 or -1) && GetFileType(handle) != 0;

    private static nint OpenScreen() => CreateFile("CONOUT$", ReadAndWrite, ShareReadAndWrite, 0, OpenExisting, 0, 0);

    [LibraryImport("kernel32.dll")]
    private static partial nint GetStdHandle(int which);

    [LibraryImport("kernel32.dll")]
    [return: MarshalAs(UnmanagedType.Bool)]
    private static partial bool SetStdHandle(int which, nint handle);

    [LibraryImport("kernel32.dll")]
    private static partial uint GetFileType(nint handle);

    [LibraryImport("kernel32.dll")]
    [return: MarshalAs(UnmanagedType.Bool)]
    private static partial bool AttachConsole(uint process);

    [LibraryImport("kernel32.dll", EntryPoint = "CreateFileW", StringMarshalling = StringMarshalling.Utf16)]
    private static partial nint CreateFile(string name, uint access, uint sharing, nint security, uint disposition, uint flags, nint template);
}
