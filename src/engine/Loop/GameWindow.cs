using System.Diagnostics;
using System.Numerics;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using Raylib_cs;

namespace Zorth.Engine;

/// <summary>The program's window. It passes keyboard, mouse and gamepad to <see cref="Input"/>, runs the game loop in real time and shows the frames.</summary>
public sealed unsafe class GameWindow : IDisposable
{
    private const float MinimisedFrame = 1 / 20f;

    /// <summary>Half of a usual monitor is 960 wide, so a window can be snapped there.</summary>
    private const int LeastWidth = 960, LeastHeight = 540;

    /// <summary>
    /// The size that the window opens with, smaller than any monitor. Desktops shrink windows that are too large for them, and the window library doesn't
    /// notice that while it opens the window; so the window gets its real size only afterwards.
    /// </summary>
    private static readonly (int Width, int Height) s_sizeAtFirst = (640, 360);

    private static readonly (KeyboardKey From, Key To)[] s_keys = Keys();

    private readonly Stopwatch m_watch = Stopwatch.StartNew();
    private static int s_nextMonitorCheck;
    private static bool s_isOpening;
    private double m_last;
    private bool m_focused = true;
    private RenderTexture? m_picture;
    private readonly QuickClicks m_clicks = QuickClicks.Open();
    private readonly bool[] m_buttons = new bool[3];
    private readonly SoundDevice m_sound;
    private string? m_gamepad;
    private bool m_hidesMouse;
    private Vector2 m_lastMouse;
    private Vector2? m_newMouse;

    /// <summary>
    /// Called with the system's reason if no window can be opened because the system can't draw in it. The program ends right after, with code 1, since the
    /// window library would crash.
    /// </summary>
    public static Action<string>? DrawingFailed { get; set; }

    /// <summary>
    /// Called on Linux when the screen ends before the program, as it does when the player logs out or the system shuts down. The X library ends the program right
    /// after, with code 1. Nothing can be drawn any more.
    /// </summary>
    public static Action? ScreenLost { get; set; }

    /// <summary>The open window, if there is one.</summary>
    public static GameWindow? Current { get; private set; }

    /// <param name="size">The exact size; without one, the window gets a comfortable size for its monitor.</param>
    public GameWindow(string title, (int Width, int Height)? size = null)
    {
        if (Current != null)
            throw new InvalidOperationException("There is a window already");
        MainThread.UseCurrent();
        SpareMemory.ReturnFreedMemory();
        Raylib.SetTraceLogCallback(&Trace);
        Raylib.SetTraceLogLevel(TraceLogLevel.Warning);
        // Anti-aliasing and vertical sync only with a graphics card: software rendering is slow enough without them.
        var card = Gpu.HasCard ? ConfigFlags.Msaa4xHint | ConfigFlags.VSyncHint : 0;
        // The game goes on in a minimised window: battles, queues and reminders need it.
        Raylib.SetConfigFlags(ConfigFlags.ResizableWindow | ConfigFlags.AlwaysRunWindow | card);
        if (!TryOpen(s_sizeAtFirst.Width, s_sizeAtFirst.Height, title))
            throw new InvalidOperationException("No window could be opened: there is no screen, or it can't draw");
        Raylib.SetExitKey(KeyboardKey.Null);
        Place(size);
        Gpu.Open();
        m_sound = new SoundDevice(new RaylibSound());
        m_sound.Open();
        Current = this;
        Device.WindowClipboard = (() => Raylib.GetClipboardText_(), text => Raylib.SetClipboardText(text));
        Input.MoveMouse = to => m_newMouse = to;
        Input.HideMouse = HideMouse;
        KeyboardLayout.ReadLetters();
        TellScreen();
    }

    /// <summary>The pixels of the window for one step of the mouse. A Mac counts the mouse, windows and monitors in points of two pixels each; other systems count pixels.</summary>
    private static float PixelsPerPoint => OperatingSystem.IsMacOS() ? Raylib.GetWindowScaleDPI().X : 1;

    /// <summary>How much larger than usual the system wants everything. Where it counts in points, it enlarges windows and texts by itself.</summary>
    internal static Vector2 Scaling => Raylib.GetWindowScaleDPI() / PixelsPerPoint;

    /// <summary>The size of the monitor that shows the window.</summary>
    public static Vector2 MonitorSize => new(Raylib.GetMonitorWidth(Raylib.GetCurrentMonitor()), Raylib.GetMonitorHeight(Raylib.GetCurrentMonitor()));

    /// <summary>Opens a window; false if there is no screen. The window library would crash without one.</summary>
    internal static bool TryOpen(int width, int height, string title)
    {
        if (OperatingSystem.IsLinux())
        {
            using var server = XConnection.Open();
            if (server == null)
                return false;
            _ = ((delegate* unmanaged<nint, nint>)server.Find("XSetIOErrorHandler"))((nint)(delegate* unmanaged<nint, int>)&OnScreenLost);
        }
        s_isOpening = true;
        Raylib.InitWindow(width, height, title);
        s_isOpening = false;
        return Raylib.IsWindowReady();
    }

    [UnmanagedCallersOnly]
    private static int OnScreenLost(nint display)
    {
        try { ScreenLost?.Invoke(); }
        catch (Exception e) { Log.Exception(e, "The screen has ended"); }
        return 0;
    }

    /// <summary>Gives the window its size, in the middle of the monitor that it has been opened on.</summary>
    internal static void Place((int Width, int Height)? size)
    {
        var (monitor, room) = (Raylib.GetCurrentMonitor(), MonitorSize);
        if (size is not var (width, height))
        {
            // Room is left for the window's frame and the desktop's bars, whose sizes the window library doesn't tell.
            var comfortable = Vector2.Min(new Vector2(1600, 900) * Scaling, room * new Vector2(0.95f, 0.88f));
            (width, height) = (Math.Max((int)comfortable.X, LeastWidth), Math.Max((int)comfortable.Y, LeastHeight));
        }
        Raylib.SetWindowMinSize(Math.Min(width, LeastWidth), Math.Min(height, LeastHeight));
        Raylib.SetWindowSize(width, height);
        var corner = Raylib.GetMonitorPosition(monitor) + Vector2.Max((room - new Vector2(width, height)) / 2, Vector2.Zero);
        Raylib.SetWindowPosition((int)corner.X, (int)corner.Y);
        // Waits for the system's answer, so that the first frame has the window's size already. A system that leaves the size as it is doesn't answer.
        for (var i = 0; i < 50 && Raylib.GetRenderWidth() == s_sizeAtFirst.Width; i++)
        {
            Raylib.WaitTime(0.01);
            Raylib.PollInputEvents();
        }
    }

    /// <summary>The most frames a second; 0 for no limit.</summary>
    public int FrameLimit { get; set; } = 60;

    /// <summary>The resolution as a share of the window's: 0.5 draws half as many pixels across and down, for weak machines.</summary>
    public float DrawScale
    {
        get;
        set => field = Math.Clamp(value, 0.25f, 1);
    } = 1;

    public bool FullScreen
    {
        get => MacFullScreen.IsOn ?? XFullScreen.IsOn ?? Raylib.IsWindowState(ConfigFlags.BorderlessWindowMode);
        set
        {
            if (value == FullScreen || MacFullScreen.TryToggle() || XFullScreen.TryToggle())
                return;
            Raylib.ToggleBorderlessWindowed();
            // The library keeps the window above all others, which hides every program that the player switches to. Linux comes here only without a window manager
            // that could fill the screen; there nothing else keeps a desktop's panel from covering the game.
            if (OperatingSystem.IsWindows())
                Raylib.ClearWindowState(ConfigFlags.TopmostWindow);
        }
    }

    /// <summary>The number of draw calls and triangles of the last frame.</summary>
    public (int Calls, int Triangles) Drawn => (Gpu.DrawCalls, Gpu.DrawnTriangles);

    public bool IsMinimised => Raylib.IsWindowMinimized();

    /// <summary>Whether frames are drawn. If not, the game goes on as in a minimised window.</summary>
    public bool Draws { get; set; } = true;

    /// <summary>Whether the player wants to close the window.</summary>
    public bool CloseAsked => Raylib.WindowShouldClose();

    public string Title
    {
        set => Raylib.SetWindowTitle(value);
    }

    public void Resize(int width, int height) => Raylib.SetWindowSize(width, height);

    /// <summary>Runs frames until the game quits, the player closes the window, or <paramref name="goOn"/> returns false.</summary>
    public void Run(Func<bool>? goOn = null)
    {
        while (!GameLoop.QuitAsked && (goOn?.Invoke() ?? true))
        {
            if (CloseAsked)
                GameLoop.Quit();
            Step();
        }
    }

    /// <summary>Runs one frame, of its real length or of the given one.</summary>
    public void Step(float? seconds = null)
    {
        m_clicks.PollEvents();
        TellScreen();
        TellDevices();
        var now = m_watch.Elapsed.TotalSeconds;
        var passed = now - m_last;
        m_last = now;
        Gpu.BeginFrame();
        BeginPicture();
        Drawing.IsOff = IsMinimised || !Draws;
        GameLoop.Step(seconds ?? (float)passed);
        if (!Drawing.IsOff)
        {
            ShowPicture();
            Raylib.SwapScreenBuffer();
        }
        var shortest = IsMinimised ? MinimisedFrame : FrameLimit > 0 ? 1.0 / FrameLimit : 0;
        var left = shortest - (m_watch.Elapsed.TotalSeconds - now);
        if (left > 0 && seconds == null)
            Raylib.WaitTime(left);
    }

    /// <summary>
    /// The rows of the window above the picture; as many are below it. The screens are made for 4:3 and wider, so a narrower window, such as one that is snapped
    /// to half of a monitor, shows the game at 4:3 between two bars.
    /// </summary>
    private static int BarHeight => Math.Max(0, Raylib.GetRenderHeight() - Raylib.GetRenderWidth() * 3 / 4) / 2;

    /// <summary>Prepares a texture for the frame if the window can't show it as it is: at a lower resolution, which is drawn into that texture, or between bars.</summary>
    private void BeginPicture()
    {
        if (DrawScale < 1 || BarHeight > 0)
        {
            m_picture ??= new RenderTexture(Device.ScreenWidth, Device.ScreenHeight);
            m_picture.Resize(Device.ScreenWidth, Device.ScreenHeight);
        }
        else
        {
            m_picture?.Dispose();
            m_picture = null;
        }
        Gpu.WindowStandIn = DrawScale < 1 ? m_picture!.Framebuffer : 0;
    }

    /// <summary>Draws that texture to its place in the window.</summary>
    private void ShowPicture()
    {
        if (m_picture == null)
            return;
        // Between bars, the frame has been drawn into the lower left corner of the window, which smooths edges better than a texture.
        if (Gpu.WindowStandIn == 0)
            Gpu.CopyTargetTo(m_picture.Use(), m_picture.Width, m_picture.Height);
        Gpu.WindowStandIn = 0;
        Gpu.UseTarget(0, Raylib.GetRenderWidth(), Raylib.GetRenderHeight());
        Gpu.Clear(Colour.Black, true);
        Painter.View = Matrix4x4.Identity;
        var top = 1 - 2f * BarHeight / Raylib.GetRenderHeight();
        Painter.DrawQuads([
            new Vertex(new Vector2(-1, -top), 0xFFFFFFFF, new Vector2(0, 0)),
            new Vertex(new Vector2(-1, top), 0xFFFFFFFF, new Vector2(0, 1)),
            new Vertex(new Vector2(1, top), 0xFFFFFFFF, new Vector2(1, 1)),
            new Vertex(new Vector2(1, -top), 0xFFFFFFFF, new Vector2(1, 0)),
        ], m_picture);
    }

    /// <summary>Saves the last frame as a PNG file.</summary>
    public void Screenshot(string path)
    {
        var (width, height) = (Raylib.GetRenderWidth(), Raylib.GetRenderHeight());
        PictureFile.Save(path, width, height, ReadScreen(), true);
    }

    /// <summary>The pixels of the last frame, the top row first.</summary>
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
        // Asking the system about its monitors is slow, so it is done only now and then.
        if (GameTime.Frame >= s_nextMonitorCheck || GameTime.Frame < s_nextMonitorCheck - 120)
        {
            s_nextMonitorCheck = GameTime.Frame + 120;
            var monitor = Raylib.GetCurrentMonitor();
            var millimetres = Raylib.GetMonitorPhysicalWidth(monitor);
            Device.Density = millimetres > 0 ? Raylib.GetMonitorWidth(monitor) * PixelsPerPoint * 25.4f / millimetres : 96;
        }
        Device.UseScreen((int)(Raylib.GetRenderWidth() * DrawScale), (int)((Raylib.GetRenderHeight() - 2 * BarHeight) * DrawScale));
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
                KeyboardLayout.ReadLetters();
            GameLoop.TellFocus(focused);
        }
        var withAlt = Raylib.IsKeyDown(KeyboardKey.LeftAlt) || Raylib.IsKeyDown(KeyboardKey.RightAlt);
        // Keys that changed twice since the last frame, such as down and up again, are found only in this list.
        for (var key = (KeyboardKey)Raylib.GetKeyPressed(); key != KeyboardKey.Null; key = (KeyboardKey)Raylib.GetKeyPressed())
        {
            withAlt |= key is KeyboardKey.LeftAlt or KeyboardKey.RightAlt;
            if (Raylib.IsKeyPressed(key) || Array.Find(s_keys, k => k.From == key) is not { To: not Key.None } quick || ToggleFullScreen(quick.To, withAlt))
                continue;
            var isDown = (bool)Raylib.IsKeyDown(key);
            Input.TellKey(quick.To, !isDown);
            Input.TellKey(quick.To, isDown);
        }
        foreach (var (from, to) in s_keys)
        {
            if (Raylib.IsKeyPressed(from) && !ToggleFullScreen(to, withAlt))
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
        if (m_newMouse is { } place)
        {
            m_newMouse = null;
            var window = (new Vector2(place.X, Device.ScreenHeight - place.Y) / DrawScale + new Vector2(0, BarHeight)) / PixelsPerPoint;
            Raylib.SetMousePosition((int)MathF.Round(window.X), (int)MathF.Round(window.Y));
            Raylib.ShowCursor();
        }
        TellMouse();
        TellButton(MouseButton.Left, Raylib_cs.MouseButton.Left);
        TellButton(MouseButton.Right, Raylib_cs.MouseButton.Right);
        TellButton(MouseButton.Middle, Raylib_cs.MouseButton.Middle);
        Input.TellWheel(Raylib.GetMouseWheelMoveV());
        TellGamepad();
    }

    private void TellMouse()
    {
        if (m_hidesMouse)
        {
            Input.TellMouseWay(Raylib.GetMouseDelta() * new Vector2(1, -1) * PixelsPerPoint, new Vector2(Raylib.GetRenderWidth(), Raylib.GetRenderHeight()));
            return;
        }
        var mouse = (Raylib.GetMousePosition() * PixelsPerPoint - new Vector2(0, BarHeight)) * DrawScale;
        var mousePosition = new Vector2(mouse.X, Device.ScreenHeight - mouse.Y);
        // A mouse that doesn't move reports nothing, so that tests and demonstrations can set its position.
        if (mousePosition != m_lastMouse)
            Input.TellMouse(m_lastMouse = mousePosition);
    }

    /// <summary>
    /// Hides the mouse and lets it move without limits, or ends that. The cursor then stays hidden until its old place is set in the next frame, since
    /// the library first puts it into the middle of the window.
    /// </summary>
    private void HideMouse(bool isHidden)
    {
        m_hidesMouse = isHidden;
        if (isHidden)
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
            // When a gamepad is pulled out, its sticks and buttons are released.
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

    /// <summary>Switches between window and full screen if the key is F11 or Alt with Enter; returns whether it was.</summary>
    private bool ToggleFullScreen(Key key, bool withAlt)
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
                m_clicks.OnPressReported(button);
        }
        for (var missed = m_clicks.TakeMissed(button, down, Raylib.IsCursorOnScreen()); missed > 0; missed--)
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
        if (SoundDevice.IsOwnThread)
            return;
        var text = Logging.GetLogMessage((nint)format, (nint)arguments);
        Log.Warning(text);
        // These two kinds of errors, about OpenGL by any of its names and about the window itself, leave the library without a window, which it doesn't expect.
        if (!s_isOpening || text.Split("Description: ") is not [_, var reason] || !reason.Contains("GL") && !reason.Contains("create window"))
            return;
        try { DrawingFailed?.Invoke(reason); }
        catch (Exception e) { Log.Exception(e, "The message that the system can't draw"); }
        Environment.Exit(1);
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
        Raylib.CloseWindow();
        m_sound.Close();
    }
}
