using Raylib_cs;

namespace Zorth.Engine;

/// <summary>
/// Finds clicks that begin and end within one frame, such as a tap on a touchpad. The window library reports only a button's last state, so they would be
/// lost. Each system is asked for the presses in its own way; on those without one nothing is found.
/// </summary>
internal class QuickClicks : IDisposable
{
    private readonly int[] m_presses = new int[3];
    private readonly bool[] m_down = new bool[3];

    /// <summary>Call this on the thread that opens the window.</summary>
    public static QuickClicks Open() =>
        OperatingSystem.IsWindows() ? new WindowsQuickClicks()
        : OperatingSystem.IsMacOS() ? new MacQuickClicks()
        : OperatingSystem.IsLinux() ? new XQuickClicks()
        : new QuickClicks();

    /// <summary>Lets the window library read its events, and counts the presses that the system knows of.</summary>
    public virtual void PollEvents() => Raylib.PollInputEvents();

    /// <summary>Counts presses of a button, and notes whether it is down after them.</summary>
    internal void Count(MouseButton button, int presses, bool isDown)
    {
        m_presses[(int)button] += presses;
        m_down[(int)button] = isDown;
    }

    /// <summary>Forgets the presses so far: they weren't meant for the game.</summary>
    internal void Forget() => Array.Clear(m_presses);

    /// <summary>Returns how many clicks the window library has missed since the last call, given the state that it reports.</summary>
    public int TakeMissed(MouseButton button, bool isDown, bool isOver)
    {
        ref var presses = ref m_presses[(int)button];
        if (isDown || !isOver)
        {
            presses = 0;
            return 0;
        }
        if (m_down[(int)button])
            return 0;
        var missed = presses;
        presses = 0;
        return missed;
    }

    /// <summary>Call this when the window library has reported a press, so that it isn't counted as missed.</summary>
    public void OnPressReported(MouseButton button) => m_presses[(int)button] = 0;

    public virtual void Dispose()
    {
    }
}
