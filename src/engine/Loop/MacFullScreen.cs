using System.Runtime.InteropServices;
using System.Text;
using Raylib_cs;

namespace Zorth.Engine;

/// <summary>
/// Full screen as the green button of a Mac's windows brings it. What the window library does there instead leaves the menu bar and the Dock in front. It may
/// be used on the main thread only, like every window there.
/// </summary>
internal static unsafe class MacFullScreen
{
    private const string Library = "/usr/lib/libobjc.A.dylib";

    /// <summary>The bit of a window's style that says that it fills a screen of its own.</summary>
    private const nuint FullScreenStyle = 1 << 14;

    private static readonly nint s_send = Find("objc_msgSend"), s_name = Find("sel_registerName");
    private static readonly nint s_beginPool = Find("objc_autoreleasePoolPush"), s_endPool = Find("objc_autoreleasePoolPop");

    /// <summary>Whether the window fills the screen; null on other systems and where this one can't be asked.</summary>
    public static bool? IsOn => Window("styleMask") is var (window, style) ? (((delegate* unmanaged<nint, nint, nuint>)s_send)(window, style) & FullScreenStyle) != 0 : null;

    /// <summary>Goes to full screen or back, which takes the system about a second; returns false on other systems and where this one can't do it.</summary>
    public static bool TryToggle()
    {
        if (s_beginPool == 0 || s_endPool == 0 || Window("toggleFullScreen:") is not var (window, toggle))
            return false;
        // What the system makes meanwhile, such as pictures of the window, is freed at the end of the pool.
        var pool = ((delegate* unmanaged<nint>)s_beginPool)();
        ((delegate* unmanaged<nint, nint, nint, void>)s_send)(window, toggle, 0);
        ((delegate* unmanaged<nint, void>)s_endPool)(pool);
        return true;
    }

    /// <summary>The window and the number of a message that it understands.</summary>
    private static (nint Window, nint Message)? Window(string message)
    {
        if (!OperatingSystem.IsMacOS() || s_send == 0 || s_name == 0 || (nint)Raylib.GetWindowHandle() is not (not 0 and var window))
            return null;
        var (number, understands) = (NumberOf(message), NumberOf("respondsToSelector:"));
        return ((delegate* unmanaged<nint, nint, nint, byte>)s_send)(window, understands, number) != 0 ? (window, number) : null;
    }

    private static nint NumberOf(string message)
    {
        fixed (byte* text = Encoding.ASCII.GetBytes(message + '\0'))
            return ((delegate* unmanaged<byte*, nint>)s_name)(text);
    }

    private static nint Find(string function) =>
        OperatingSystem.IsMacOS() && NativeLibrary.TryLoad(Library, out var library) && NativeLibrary.TryGetExport(library, function, out var found) ? found : 0;
}
