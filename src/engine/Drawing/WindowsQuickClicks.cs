using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;

namespace Zorth.Engine;

/// <summary>Counts presses on Windows, which calls a function for each mouse message that this thread takes from its queue.</summary>
internal sealed unsafe class WindowsQuickClicks : QuickClicks
{
    /// <summary>The kind of the hook, the code for a message that leaves the queue, and the first of the messages about buttons.</summary>
    private const int MouseHook = 7, Action = 0, LeftButtonDown = 0x201;

    /// <summary>The system's function has no room for an object. There is one window, so there is one of these.</summary>
    private static WindowsQuickClicks? s_current;

    private readonly nint m_hook;

    public WindowsQuickClicks()
    {
        s_current = this;
        m_hook = SetWindowsHookEx(MouseHook, &OnMouse, 0, GetCurrentThreadId());
        if (m_hook == 0)
            Log.Warning("Clicks that are shorter than a frame will be lost: the system doesn't tell them");
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvStdcall)])]
    private static nint OnMouse(int code, nint message, nint details)
    {
        // Each button has three messages in a row: down, up, and down for the second time in a double click.
        var (button, kind) = Math.DivRem((int)message - LeftButtonDown, 3);
        if (code == Action && message >= LeftButtonDown && button <= (int)MouseButton.Middle)
            s_current?.Count((MouseButton)button, kind == 1 ? 0 : 1, kind != 1);
        return CallNextHookEx(0, code, message, details);
    }

    public override void Dispose()
    {
        if (m_hook != 0)
            _ = UnhookWindowsHookEx(m_hook);
        s_current = null;
    }

    [DllImport("user32", EntryPoint = "SetWindowsHookExW")]
    private static extern nint SetWindowsHookEx(int kind, delegate* unmanaged[Stdcall]<int, nint, nint, nint> function, nint module, uint thread);

    [DllImport("user32")]
    private static extern int UnhookWindowsHookEx(nint hook);

    [DllImport("user32")]
    private static extern nint CallNextHookEx(nint hook, int code, nint message, nint details);

    [DllImport("kernel32")]
    private static extern uint GetCurrentThreadId();
}
