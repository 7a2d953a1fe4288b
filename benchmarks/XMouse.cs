/*
 * Opens an X display when created, sends it relative pointer motion through the XTest extension,
 * and closes it in Dispose.
 */
using System.Runtime.InteropServices;

namespace Zorth.Benchmarks;

/// <summary>Moves the pointer of an X display as a hand's mouse does.</summary>
internal sealed partial class XMouse : IDisposable
{
    /// <summary>
    /// A null name makes Xlib take the display from the DISPLAY variable.
    /// </summary>
    private readonly nint m_display = XOpenDisplay(0);

    [LibraryImport("libX11.so.6")]
    private static partial nint XOpenDisplay(nint name);

    [LibraryImport("libX11.so.6")]
    private static partial int XSync(nint display, int discard);

    [LibraryImport("libX11.so.6")]
    private static partial int XCloseDisplay(nint display);

    [LibraryImport("libXtst.so.6")]
    private static partial int XTestFakeRelativeMotionEvent(nint display, int x, int y, ulong delay);

    public void Move(int right, int down)
    {
        _ = XTestFakeRelativeMotionEvent(m_display, right, down, 0);
        // Xlib buffers requests; this sends them and waits until the server has handled them.
        _ = XSync(m_display, 0);
    }

    public void Dispose() => _ = XCloseDisplay(m_display);
}
