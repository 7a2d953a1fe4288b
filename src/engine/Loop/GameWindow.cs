using System.Diagnostics;
using System.Numerics;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using Raylib_cs;

namespace Zorth.Engine;

/// <summary>The window: opens it, feeds the devices, runs the game loop with real time and shows what it painted.</summary>
public sealed unsafe class GameWindow : IDisposable
{
    private const float MinimisedFrame = 1 / 20f;

    private static readonly (KeyboardKey From, Key To)[] s_keys = Keys();

    private readonly Stopwatch m_watch = Stopwatch.StartNew();
    private static int s_nextMonitor;
    private double m_last;
    private bool m_focused = true;
    private RenderTexture? m_coarse;
    private readonly QuickClicks m_clicks = new();
    private readonly bool[] m_buttons = new bool[3];
    private string? m_gamepad;
    private bool m_hidesMouse;
    private bool m_isResized;
    private Vector2 m_told;
    private Vector2? m_goesTo;

    /// <summary>The open window, if there is one.</summary>
    public static GameWindow? Current { get; private set; }

    public GameWindow(string title, int width = 1600, int height = 900, bool fullScreen = false, bool hidden = false)
    {
        if (Current != null)
            throw new InvalidOperationException("There is a window already");
        MainThread.Take();
        SpareMemory.KeepLittle();
        Raylib.SetTraceLogCallback(&Trace);
        Raylib.SetTraceLogLevel(TraceLogLevel.Warning);
        // Smooth edges and a steady picture are for cards; processor cores have enough to do.
        var card = Gpu.HasCard ? ConfigFlags.Msaa4xHint | ConfigFlags.VSyncHint : 0;
        // A minimised window must not hold up the game: battles, queues and reminders go on.
        Raylib.SetConfigFlags(ConfigFlags.ResizableWindow | ConfigFlags.HighDpiWindow | ConfigFlags.AlwaysRunWindow | card | (hidden ? ConfigFlags.HiddenWindow : 0));
        Raylib.InitWindow(width, height, title);
        if (!Raylib.IsWindowReady())
            throw new InvalidOperationException("No window could be opened: there is no screen, or it can't draw");
        Raylib.SetExitKey(KeyboardKey.Null);
        Raylib.SetWindowMinSize(1024, 576);
        Gpu.Open();
        if (!hidden)
            SoundDevice.Open();
        Current = this;
        Device.WindowClipboard = (() => Raylib.GetClipboardText_(), text => Raylib.SetClipboardText(text));
        Input.MoveMouse = to => m_goesTo = to;
        Input.HideMouse = HideMouse;
        KeyboardLayout.Tell();
        if (fullScreen)
            FullScreen = true;
        TellScreen();
    }

    /// <summary>No more frames a second than this; 0 for as many as can be.</summary>
    public int FrameLimit { get; set; } = 60;

    /// <summary>1 paints every pixel of the window; 0.5 half as many across and down, for weak machines.</summary>
    public float DrawScale
    {
        get;
        set => field = Math.Clamp(value, 0.25f, 1);
    } = 1;

    public bool FullScreen
    {
        get => Raylib.IsWindowState(ConfigFlags.BorderlessWindowMode);
        set
        {
            if (value != FullScreen)
                Raylib.ToggleBorderlessWindowed();
        }
    }

    /// <summary>Draw calls and triangles of the last frame.</summary>
    public (int Calls, int Triangles) Drawn => (Gpu.DrawCalls, Gpu.DrawnTriangles);

    public bool IsMinimised => Raylib.IsWindowMinimized();

    /// <summary>Off, time goes on but nothing is drawn, as in a minimised window.</summary>
    public bool Draws { get; set; } = true;

    /// <summary>The player asked to close it.</summary>
    public bool CloseAsked => Raylib.WindowShouldClose();

    public string Title
    {
        set => Raylib.SetWindowTitle(value);
    }

    public void Resize(int width, int height) => Raylib.SetWindowSize(width, height);

    /// <summary>Runs frames until the game quits, the player closes the window, or the test fails.</summary>
    public void Run(Func<bool>? goOn = null)
    {
        while (!GameLoop.QuitAsked && (goOn?.Invoke() ?? true))
        {
            if (CloseAsked)
                GameLoop.Quit();
            Step();
        }
    }

    /// <summary>One frame in real time, or in the given time.</summary>
    public void Step(float? seconds = null)
    {
        m_clicks.Read();
        Raylib.PollInputEvents();
        TellScreen();
        TellDevices();
        var now = m_watch.Elapsed.TotalSeconds;
        var passed = now - m_last;
        m_last = now;
        Gpu.BeginFrame();
        UseCoarse();
        Drawing.IsOff = IsMinimised || !Draws;
        GameLoop.Step(seconds ?? (float)passed);
        if (!Drawing.IsOff)
        {
            ShowCoarse();
            Raylib.SwapScreenBuffer();
        }
        var shortest = IsMinimised ? MinimisedFrame : FrameLimit > 0 ? 1.0 / FrameLimit : 0;
        var left = shortest - (m_watch.Elapsed.TotalSeconds - now);
        if (left > 0 && seconds == null)
            Raylib.WaitTime(left);
    }

    /// <summary>Has the frame painted into a smaller picture, if it is to be coarser.</summary>
    private void UseCoarse()
    {
        if (DrawScale >= 1)
        {
            m_coarse?.Dispose();
            m_coarse = null;
            Gpu.WindowStandIn = 0;
            return;
        }
        m_coarse ??= new RenderTexture(Device.ScreenWidth, Device.ScreenHeight);
        m_coarse.Resize(Device.ScreenWidth, Device.ScreenHeight);
        Gpu.WindowStandIn = m_coarse.Framebuffer;
    }

    private void ShowCoarse()
    {
        if (m_coarse == null)
            return;
        Gpu.WindowStandIn = 0;
        Gpu.UseTarget(0, Raylib.GetRenderWidth(), Raylib.GetRenderHeight());
        Painter.View = Matrix4x4.Identity;
        Painter.Quads([
            new Vertex(new Vector2(-1, -1), 0xFFFFFFFF, new Vector2(0, 0)),
            new Vertex(new Vector2(-1, 1), 0xFFFFFFFF, new Vector2(0, 1)),
            new Vertex(new Vector2(1, 1), 0xFFFFFFFF, new Vector2(1, 1)),
            new Vertex(new Vector2(1, -1), 0xFFFFFFFF, new Vector2(1, 0)),
        ], m_coarse);
    }

    /// <summary>Saves what was last painted as a PNG file.</summary>
    public void Screenshot(string path)
    {
        var (width, height) = (Raylib.GetRenderWidth(), Raylib.GetRenderHeight());
        PictureFile.Save(path, width, height, ReadScreen(), true);
    }

    /// <summary>What was last painted, the top row first.</summary>
    public byte[] ReadScreen()
    {
        var (width, height) = (Raylib.GetRenderWidth(), Raylib.GetRenderHeight());
        var data = Rlgl.ReadScreenPixels(width, height);
        var pixels = new ReadOnlySpan<byte>(data, width * height * 4).ToArray();
        Raylib.MemFree(data);
        return pixels;
    }

    private void TellScreen()
    {
        if (Raylib.IsWindowMinimized())
            return;
        // Asking the system about its monitors takes longer than much else in a frame.
        if (GameTime.Frame >= s_nextMonitor || GameTime.Frame < s_nextMonitor - 120)
        {
            s_nextMonitor = GameTime.Frame + 120;
            var monitor = Raylib.GetCurrentMonitor();
            var millimetres = Raylib.GetMonitorPhysicalWidth(monitor);
            Device.Density = millimetres > 0 ? Raylib.GetMonitorWidth(monitor) * 25.4f / millimetres : 96;
        }
        var (width, height) = (Device.ScreenWidth, Device.ScreenHeight);
        Device.UseScreen((int)(Raylib.GetRenderWidth() * DrawScale), (int)(Raylib.GetRenderHeight() * DrawScale));
        m_isResized = (width, height) != (Device.ScreenWidth, Device.ScreenHeight);
    }

    private void TellDevices()
    {
        var focused = Raylib.IsWindowFocused();
        if (focused != m_focused)
        {
            m_focused = Device.IsFocused = focused;
            if (!focused)
                Input.ReleaseAll();
            else
                KeyboardLayout.Tell();
            GameLoop.TellFocus(focused);
        }
        var withAlt = Raylib.IsKeyDown(KeyboardKey.LeftAlt) || Raylib.IsKeyDown(KeyboardKey.RightAlt);
        // Keys that went down and up again since the last frame, or up and down again, stand only in this list.
        for (var key = (KeyboardKey)Raylib.GetKeyPressed(); key != KeyboardKey.Null; key = (KeyboardKey)Raylib.GetKeyPressed())
        {
            withAlt |= key is KeyboardKey.LeftAlt or KeyboardKey.RightAlt;
            if (Raylib.IsKeyPressed(key) || Array.Find(s_keys, k => k.From == key) is not { To: not Key.None } quick || FillsScreen(quick.To, withAlt))
                continue;
            var isDown = (bool)Raylib.IsKeyDown(key);
            Input.TellKey(quick.To, !isDown);
            Input.TellKey(quick.To, isDown);
        }
        foreach (var (from, to) in s_keys)
        {
            if (Raylib.IsKeyPressed(from) && !FillsScreen(to, withAlt))
                Input.TellKey(to, true);
            else if (Raylib.IsKeyPressedRepeat(from))
                Input.TellRepeat(to);
            if (Raylib.IsKeyReleased(from))
                Input.TellKey(to, false);
        }
        for (var sign = Raylib.GetCharPressed(); sign != 0; sign = Raylib.GetCharPressed())
        {
            if (sign >= ' ' && sign != 127)
                Input.TellTyped(char.ConvertFromUtf32(sign));
        }
        var scale = Device.ScreenWidth / (float)Math.Max(1, Raylib.GetScreenWidth());
        if (m_goesTo is { } place)
        {
            m_goesTo = null;
            Raylib.SetMousePosition((int)MathF.Round(place.X / scale), (int)MathF.Round((Device.ScreenHeight - place.Y) / scale));
            Raylib.ShowCursor();
        }
        TellMouse(scale);
        TellButton(MouseButton.Left, Raylib_cs.MouseButton.Left);
        TellButton(MouseButton.Right, Raylib_cs.MouseButton.Right);
        TellButton(MouseButton.Middle, Raylib_cs.MouseButton.Middle);
        Input.TellWheel(Raylib.GetMouseWheelMoveV());
        TellGamepad();
    }

    private void TellMouse(float scale)
    {
        if (m_hidesMouse)
        {
            // Another size of the window moves the mouse, not the hand.
            if (!m_isResized)
                Input.TellMouseWay(Raylib.GetMouseDelta() * new Vector2(1, -1) * (scale / DrawScale));
            return;
        }
        var mouse = Raylib.GetMousePosition();
        var told = new Vector2(mouse.X * scale, Device.ScreenHeight - mouse.Y * scale);
        // One that rests leaves the word to who plays a hand.
        if (told != m_told)
            Input.TellMouse(m_told = told);
    }

    /// <summary>The window library puts a mouse that comes back into the middle; not before it has heard of that does it understand another place.</summary>
    private void HideMouse(bool hides)
    {
        m_hidesMouse = hides;
        if (hides)
        {
            Raylib.DisableCursor();
            return;
        }
        Raylib.EnableCursor();
        Raylib.HideCursor();
    }

    private void TellGamepad()
    {
        if (!Raylib.IsGamepadAvailable(0))
        {
            // One that is pulled out leaves no stick pushed.
            if (m_gamepad != null)
                Input.TellGamepads([], [], []);
            m_gamepad = null;
            return;
        }
        m_gamepad ??= Raylib.GetGamepadName_(0);
        Span<bool> down = stackalloc bool[18];
        for (var i = 1; i < down.Length; i++)
            down[i] = Raylib.IsGamepadButtonDown(0, (GamepadButton)i);
        static float Axis(GamepadAxis axis) => Raylib.GetGamepadAxisMovement(0, axis);
        static int Cross(bool more, bool less) => (more ? 1 : 0) - (less ? 1 : 0);
        Input.TellGamepads([m_gamepad],
        [
            Axis(GamepadAxis.LeftX), -Axis(GamepadAxis.LeftY), Axis(GamepadAxis.RightX), -Axis(GamepadAxis.RightY),
            MathF.Max(Axis(GamepadAxis.LeftTrigger), Axis(GamepadAxis.RightTrigger)), 0,
            Cross(down[(int)GamepadButton.LeftFaceRight], down[(int)GamepadButton.LeftFaceLeft]),
            Cross(down[(int)GamepadButton.LeftFaceUp], down[(int)GamepadButton.LeftFaceDown]),
        ], down);
    }

    /// <summary>F11 and Alt with Enter are the window's own.</summary>
    private bool FillsScreen(Key key, bool withAlt)
    {
        if (key != Key.F11 && !(withAlt && key == Key.Enter))
            return false;
        FullScreen = !FullScreen;
        return true;
    }

    private void TellButton(MouseButton button, Raylib_cs.MouseButton from)
    {
        var down = Raylib.IsMouseButtonDown(from);
        if (down != m_buttons[(int)button])
        {
            m_buttons[(int)button] = down;
            Input.TellButton(button, down);
            if (!down)
                m_clicks.Known(button);
        }
        for (var missed = m_clicks.Missed(button, down, Raylib.IsCursorOnScreen()); missed > 0; missed--)
        {
            Input.TellButton(button, true);
            Input.TellButton(button, false);
        }
    }

    private static (KeyboardKey, Key)[] Keys()
    {
        var keys = new List<(KeyboardKey, Key)>();
        foreach (var key in Enum.GetValues<Key>())
        {
            var name = key switch
            {
                >= Key.Digit0 and <= Key.Digit9 => ((string[])["Zero", "One", "Two", "Three", "Four", "Five", "Six", "Seven", "Eight", "Nine"])[key - Key.Digit0],
                _ => key.ToString(),
            };
            if (key != Key.None && Enum.TryParse<KeyboardKey>(name, out var from))
                keys.Add((from, key));
        }
        return [.. keys];
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    private static void Trace(int level, sbyte* format, sbyte* arguments)
    {
        var text = Logging.GetLogMessage((nint)format, (nint)arguments);
        Log.Warning(text);
    }

    public void Dispose()
    {
        if (Current != this)
            return;
        Current = null;
        Device.WindowClipboard = null;
        Input.MoveMouse = null;
        Input.HideMouse = null;
        m_clicks.Dispose();
        Painter.Close();
        Shader.ForgetAll();
        Gpu.Close();
        SoundDevice.Close();
        Raylib.CloseWindow();
    }
}
