using System.Diagnostics;
using System.Runtime.InteropServices;
using Raylib_cs;

namespace Zorth.Engine;

/// <summary>
/// Counts presses on a Mac. The system counts those of all programs together, so only what happens while the window has the focus is taken. The middle
/// button isn't asked for: the system counts it together with all further ones, and a touchpad has none.
/// </summary>
internal sealed unsafe class MacQuickClicks : QuickClicks
{
    private const string Library = "/System/Library/Frameworks/CoreGraphics.framework/CoreGraphics";

    /// <summary>The source of the events: everything in the user's session.</summary>
    private const int Session = 0;

    /// <summary>Each button with the system's numbers for it and for its presses.</summary>
    private static readonly (MouseButton Button, uint Number, uint Press)[] s_buttons = [(MouseButton.Left, 0, 1), (MouseButton.Right, 1, 3)];

    /// <summary>Events are read in much less time than this, unless a menu or a dragged window keeps the system busy with a loop of its own.</summary>
    private static readonly TimeSpan s_ownLoop = TimeSpan.FromSeconds(0.1);

    private readonly delegate* unmanaged<int, uint, uint> m_count;
    private readonly delegate* unmanaged<int, uint, byte> m_isDown;
    private readonly uint[] m_seen = new uint[s_buttons.Length];

    public MacQuickClicks()
    {
        if (!NativeLibrary.TryLoad(Library, out var library) || !NativeLibrary.TryGetExport(library, "CGEventSourceCounterForEventType", out var count)
            || !NativeLibrary.TryGetExport(library, "CGEventSourceButtonState", out var isDown))
            return;
        m_count = (delegate* unmanaged<int, uint, uint>)count;
        m_isDown = (delegate* unmanaged<int, uint, byte>)isDown;
        Read();
        Forget();
    }

    public override void PollEvents()
    {
        // The system is asked before the window library reads its events: then that knows at least the same presses.
        Read();
        if (!Raylib.IsWindowFocused())
            Forget();
        var begin = Stopwatch.GetTimestamp();
        base.PollEvents();
        if (Stopwatch.GetElapsedTime(begin) < s_ownLoop)
            return;
        Read();
        Forget();
    }

    private void Read()
    {
        if (m_count == null)
            return;
        for (var i = 0; i < s_buttons.Length; i++)
        {
            var (button, number, press) = s_buttons[i];
            // In this order a press between the two calls is counted next time, and not as a click that is over.
            var presses = m_count(Session, press);
            Count(button, (int)(presses - m_seen[i]), m_isDown(Session, number) != 0);
            m_seen[i] = presses;
        }
    }
}
