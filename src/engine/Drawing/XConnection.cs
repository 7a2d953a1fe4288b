using System.Runtime.InteropServices;

namespace Zorth.Engine;

/// <summary>A connection to the X server, which shows the windows of a Linux machine.</summary>
internal sealed unsafe class XConnection : IDisposable
{
    private readonly nint m_library;

    private XConnection(nint library, nint display) => (m_library, Display) = (library, display);

    public nint Display { get; }

    /// <summary>Null where there is no such server.</summary>
    public static XConnection? Open()
    {
        if (!NativeLibrary.TryLoad("libX11.so.6", out var library))
            return null;
        var display = ((delegate* unmanaged<byte*, nint>)NativeLibrary.GetExport(library, "XOpenDisplay"))(null);
        return display == 0 ? null : new XConnection(library, display);
    }

    /// <summary>The address of a function that takes the display first.</summary>
    public nint Find(string function) => NativeLibrary.GetExport(m_library, function);

    public void Dispose() => ((delegate* unmanaged<nint, int>)Find("XCloseDisplay"))(Display);
}
