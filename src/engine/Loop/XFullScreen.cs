using System.Runtime.InteropServices;
using System.Text;

namespace Zorth.Engine;

/// <summary>
/// Full screen on Linux, where the window manager is asked for it. The window library would resize the window by itself and keep it above all others: some
/// desktops don't let it back then, and a program that the player switches to stays hidden behind the game.
/// </summary>
internal static unsafe class XFullScreen
{
    private const string State = "_NET_WM_STATE", FullScreenState = "_NET_WM_STATE_FULLSCREEN";

    private const int ClientMessage = 33, Toggle = 2, FromApplication = 1;

    /// <summary>Messages sent with these masks reach the window manager.</summary>
    private const nint ToWindowManager = 1 << 19 | 1 << 20;

    /// <summary>Whether the window fills the screen; null on other systems and where no window manager can be asked.</summary>
    public static bool? IsOn
    {
        get
        {
            using var server = Open();
            return server != null && FindWindow(server) is { } window ? Read(server, window, State).Contains(Atom(server, FullScreenState)) : null;
        }
    }

    /// <summary>Asks for full screen or for the window, which soon follows; returns false on other systems and where no window manager can be asked.</summary>
    public static bool TryToggle()
    {
        using var server = Open();
        if (server == null || FindWindow(server) is not { } window)
            return false;
        // The event structure: type, number, origin, display, window, kind, format, then the data.
        var message = stackalloc nuint[24];
        (message[0], message[4], message[5], message[6]) = (ClientMessage, window, Atom(server, State), 32);
        (message[7], message[8], message[10]) = (Toggle, Atom(server, FullScreenState), FromApplication);
        return ((delegate* unmanaged<nint, nuint, int, nint, void*, int>)server.Find("XSendEvent"))(server.Display, Root(server), 0, ToWindowManager, message) != 0;
    }

    private static XConnection? Open() => OperatingSystem.IsLinux() ? XConnection.Open() : null;

    /// <summary>The program's window, as the window manager knows it; null if that can't fill the screen with a window, or if there is none.</summary>
    private static nuint? FindWindow(XConnection server)
    {
        var root = Root(server);
        if (!Read(server, root, "_NET_SUPPORTED").Contains(Atom(server, FullScreenState)))
            return null;
        // Another program's window may close before it is asked. By default such an error ends the program.
        var setHandler = (delegate* unmanaged<nint, nint>)server.Find("XSetErrorHandler");
        var before = setHandler((nint)(delegate* unmanaged<nint, nint, int>)&Ignore);
        try
        {
            foreach (var window in Read(server, root, "_NET_CLIENT_LIST"))
            {
                if (Read(server, window, "_NET_WM_PID") is [var process] && process == (nuint)Environment.ProcessId)
                    return window;
            }
            return null;
        }
        finally { setHandler(before); }
    }

    [UnmanagedCallersOnly]
    private static int Ignore(nint display, nint error) => 0;

    /// <summary>The numbers in a window's property; none if it doesn't have it.</summary>
    private static nuint[] Read(XConnection server, nuint window, string property)
    {
        const int most = 4096;
        nuint type, count, left;
        int format;
        nuint* data = null;
        var read = (delegate* unmanaged<nint, nuint, nuint, nint, nint, int, nuint, nuint*, int*, nuint*, nuint*, nuint**, int>)server.Find("XGetWindowProperty");
        if (read(server.Display, window, Atom(server, property), 0, most, 0, 0, &type, &format, &count, &left, &data) != 0 || data == null)
            return [];
        var numbers = format == 32 ? new ReadOnlySpan<nuint>(data, (int)count).ToArray() : [];
        _ = ((delegate* unmanaged<void*, int>)server.Find("XFree"))(data);
        return numbers;
    }

    private static nuint Root(XConnection server) => ((delegate* unmanaged<nint, nuint>)server.Find("XDefaultRootWindow"))(server.Display);

    /// <summary>The server's number for a name.</summary>
    private static nuint Atom(XConnection server, string name)
    {
        fixed (byte* text = Encoding.ASCII.GetBytes(name + '\0'))
            return ((delegate* unmanaged<nint, byte*, int, nuint>)server.Find("XInternAtom"))(server.Display, text, 0);
    }
}
