/*
 * Opens a connection of its own to the X server and asks it, through the XInput extension, for raw
 * button events on the root window. The constructor sets this up once. After that, PollEvents
 * drains the waiting events through Read, which passes left, right and middle to Count, before the
 * base class polls. A zero m_display means that the setup failed: then Read and Dispose do
 * nothing, and only the base class works.
 */
using System.Runtime.InteropServices;
using System.Text;

namespace Zorth.Engine;

/// <summary>Counts presses on Linux, where the X server tells them to every program that asks.</summary>
internal sealed unsafe class XQuickClicks : QuickClicks
{
    private const int GenericEvent = 35, RawPress = 15, RawRelease = 16, AllMasterDevices = 1;

    private readonly nint m_x11, m_input, m_display;
    /// <summary>
    /// The server assigns this number while it runs, so Read compares each event with it instead of
    /// a constant.
    /// </summary>
    private readonly int m_extension;
    private readonly delegate* unmanaged<nint, int> m_pending;
    private readonly delegate* unmanaged<nint, void*, int> m_next, m_getData;
    private readonly delegate* unmanaged<nint, void*, void> m_freeData;

    [StructLayout(LayoutKind.Sequential)]
    private struct EventMask
    {
        public int Device, Length;
        public byte* Mask;
    }

    /// <summary>
    /// Each early return comes before m_display is set in the last statement, so a display that
    /// isn't zero guarantees that the four function pointers are set too.
    /// </summary>
    public XQuickClicks()
    {
        if (!OperatingSystem.IsLinux() || !Environment.Is64BitProcess || !NativeLibrary.TryLoad("libX11.so.6", out m_x11) || !NativeLibrary.TryLoad("libXi.so.6", out m_input))
            return;
        var display = ((delegate* unmanaged<byte*, nint>)NativeLibrary.GetExport(m_x11, "XOpenDisplay"))(null);
        if (display == 0)
            return;
        int extension, first, error, major = 2, minor = 2;
        fixed (byte* name = Encoding.ASCII.GetBytes("XInputExtension\0"))
        {
            // The two calls report in opposite ways: XQueryExtension returns zero if the extension
            // is missing, XIQueryVersion returns zero on success.
            if (((delegate* unmanaged<nint, byte*, int*, int*, int*, int>)NativeLibrary.GetExport(m_x11, "XQueryExtension"))(display, name, &extension, &first, &error) == 0
                || ((delegate* unmanaged<nint, int*, int*, int>)NativeLibrary.GetExport(m_input, "XIQueryVersion"))(display, &major, &minor) != 0)
            {
                ((delegate* unmanaged<nint, int>)NativeLibrary.GetExport(m_x11, "XCloseDisplay"))(display);
                return;
            }
        }
        var bits = stackalloc byte[4];
        // The mask has one bit for each kind of event: 15 is bit 7 of byte 1, and 16 is bit 0 of
        // byte 2.
        bits[RawPress >> 3] |= 1 << (RawPress & 7);
        bits[RawRelease >> 3] |= 1 << (RawRelease & 7);
        var mask = new EventMask { Device = AllMasterDevices, Length = 4, Mask = bits };
        var root = ((delegate* unmanaged<nint, nint>)NativeLibrary.GetExport(m_x11, "XDefaultRootWindow"))(display);
        _ = ((delegate* unmanaged<nint, nint, EventMask*, int, int>)NativeLibrary.GetExport(m_input, "XISelectEvents"))(display, root, &mask, 1);
        _ = ((delegate* unmanaged<nint, int>)NativeLibrary.GetExport(m_x11, "XFlush"))(display);
        m_pending = (delegate* unmanaged<nint, int>)NativeLibrary.GetExport(m_x11, "XPending");
        m_next = (delegate* unmanaged<nint, void*, int>)NativeLibrary.GetExport(m_x11, "XNextEvent");
        m_getData = (delegate* unmanaged<nint, void*, int>)NativeLibrary.GetExport(m_x11, "XGetEventData");
        m_freeData = (delegate* unmanaged<nint, void*, void>)NativeLibrary.GetExport(m_x11, "XFreeEventData");
        (m_display, m_extension) = (display, extension);
    }

    public override void PollEvents()
    {
        // The server is asked before the window library reads its events: then that knows at least the same presses.
        Read();
        base.PollEvents();
    }

    private void Read()
    {
        if (m_display == 0)
            return;
        // The size of the event structure, and the offsets of its type, extension and data, on 64-bit systems.
        var message = stackalloc byte[192];
        // XNextEvent blocks on an empty queue, so it is called only while XPending counts an
        // event.
        while (m_pending(m_display) > 0)
        {
            _ = m_next(m_display, message);
            // The data is fetched last, so events that are skipped here have none to free.
            if (*(int*)message != GenericEvent || *(int*)(message + 32) != m_extension || m_getData(m_display, message) == 0)
                continue;
            var kind = *(int*)(message + 36);
            var number = *(int*)(*(byte**)(message + 48) + 56);
            // X counts left, middle, right from 1, but MouseButton has Right before Middle, so 3
            // becomes 1. Other numbers, such as the wheel's 4 and 5, are dropped.
            var button = number switch { 1 => 0, 3 => 1, 2 => 2, _ => -1 };
            if (button >= 0)
                Count((MouseButton)button, kind == RawPress ? 1 : 0, kind == RawPress);
            m_freeData(m_display, message);
        }
    }

    public override void Dispose()
    {
        if (m_display != 0)
            _ = ((delegate* unmanaged<nint, int>)NativeLibrary.GetExport(m_x11, "XCloseDisplay"))(m_display);
    }
}
