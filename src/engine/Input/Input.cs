using System.Numerics;

namespace Zorth.Engine;

/// <summary>
/// The state of keys, mouse, touches and gamepads in this frame. The window, and tests in its place, report input by the methods that begin with
/// Tell; it counts from the next frame on.
/// </summary>
public static class Input
{
    private static readonly int s_keys = Enum.GetValues<Key>().Length;
    private static readonly bool[] s_down = new bool[s_keys], s_pressed = new bool[s_keys], s_released = new bool[s_keys], s_used = new bool[s_keys], s_isDelayed = new bool[s_keys];
    private static readonly bool[] s_buttonDown = new bool[3];
    private static readonly List<(Key Key, bool Down)> s_keyEvents = [];
    private static readonly List<(MouseButton Button, bool Down)> s_buttonEvents = [];
    private static readonly List<char> s_typed = [], s_nextTyped = [];
    private static readonly List<Key> s_nextRepeats = [];
    private static List<Key> s_repeats = [];

    /// <summary>Keys that were already down when a text field got the focus. They type nothing until they are released.</summary>
    private static readonly bool[] s_ignored = new bool[s_keys];

    /// <summary>The key that was pressed last: only this one is repeated by the system.</summary>
    private static Key s_lastPressed;
    private static readonly List<Touch> s_touches = [];
    private static Vector2 s_wheel;
    private static Vector2 s_mouse = new(-1, -1), s_lastMouse;
    private static Vector2? s_heldAt;
    private static Vector2? s_heldWindowSize;
    private static bool s_holds;

    /// <summary>A finger on the screen, with its position in pixels.</summary>
    public readonly record struct Touch(int Id, Vector2 Position);

    /// <summary>The position of the mouse, in pixels from the lower left corner.</summary>
    public static Vector2 MousePosition => s_heldAt ?? s_mouse;

    /// <summary>How far the mouse has been moved since the last frame, also while <see cref="HoldMouse"/> keeps its position.</summary>
    public static Vector2 MouseDelta { get; private set; }

    /// <summary>How far the wheel has been turned in this frame; up is positive.</summary>
    public static Vector2 Wheel { get; private set; }

    public static IReadOnlyList<Touch> Touches => s_touches;

    /// <summary>The characters typed in this frame, in order.</summary>
    public static IReadOnlyList<char> Typed => s_typed;

    /// <summary>The keys that were pressed in this frame or are repeated because they are held, in order; for text fields.</summary>
    public static IReadOnlyList<Key> Repeats => s_repeats;

    /// <summary>The text field that has the focus, if any: then other code sees no keys except Escape. Keys that are already down type nothing until they are released.</summary>
    public static object? TypingInto
    {
        get;
        set
        {
            if (value != null && field == null)
                ForgetKeys();
            field = value;
        }
    }

    /// <summary>Ignores all keys that are down, for typing, until they are released.</summary>
    internal static void ForgetKeys()
    {
        s_down.CopyTo(s_ignored, 0);
        RemoveIgnored();
    }

    /// <summary>The left stick of the first gamepad; zero without a gamepad.</summary>
    public static Vector2 LeftStick { get; private set; }

    public static Vector2 RightStick { get; private set; }

    public static bool HasGamepad { get; private set; }

    /// <summary>The names of the connected gamepads.</summary>
    public static IReadOnlyList<string> GamepadNames => s_padNames;

    private static readonly List<string> s_padNames = [];
    private static readonly float[] s_padAxes = new float[8];
    private static readonly bool[] s_padButtons = new bool[32];
    private static readonly bool[] s_padNow = new bool[32], s_padBefore = new bool[32];

    /// <summary>An axis of the first gamepad: 0 and 1 are the left stick, 2 and 3 the right one, 4 is the trigger that is pulled further, 6 and 7 are the directional pad.</summary>
    public static float PadAxis(int axis) => axis >= 0 && axis < s_padAxes.Length ? s_padAxes[axis] : 0;

    public static bool PadWasPressed(PadButton button) => s_padNow[(int)button] && !s_padBefore[(int)button];

    public static bool PadWasReleased(PadButton button) => !s_padNow[(int)button] && s_padBefore[(int)button];

    public static bool IsDown(PadButton button) => s_padNow[(int)button];

    private static void RemoveIgnored()
    {
        if (Array.IndexOf(s_ignored, true) < 0)
            return;
        // Makes a new list, since a text field may be enumerating the old one.
        s_repeats = s_repeats.FindAll(key => !s_ignored[(int)key] || s_pressed[(int)key]);
        var newCount = 0;
        for (var i = 0; i < s_keys; i++)
            newCount += s_pressed[i] && !IsModifier((Key)i) ? 1 : 0;
        if (newCount > 0 || s_ignored[(int)s_lastPressed])
            s_typed.RemoveRange(0, Math.Max(0, s_typed.Count - newCount));
    }

    private static bool IsModifier(Key key) => key is Key.LeftShift or Key.RightShift or Key.LeftControl or Key.RightControl or Key.LeftAlt or Key.RightAlt or Key.LeftSuper or Key.RightSuper;

    private static bool IsHidden(Key key) => TypingInto != null && key != Key.Escape;

    public static bool IsDown(Key key) => s_down[(int)key] && !IsHidden(key);

    /// <summary>Whether one of two keys is down, even while a text field has the focus; for that field.</summary>
    internal static bool IsHeld(Key left, Key right) => s_down[(int)left] || s_down[(int)right];

    /// <summary>Whether any key but Shift and the like is down, even while a text field has the focus.</summary>
    internal static bool IsAnyKeyHeld
    {
        get
        {
            for (var i = 0; i < s_keys; i++)
            {
                if (s_down[i] && !IsModifier((Key)i))
                    return true;
            }
            return false;
        }
    }

    public static bool WasPressed(Key key) => s_pressed[(int)key] && !s_used[(int)key] && !IsHidden(key);

    /// <summary>Whether a key was pressed in this frame and no other code has used that press. Ask this last in a condition, so that one Escape closes only one screen.</summary>
    public static bool UseKey(Key key)
    {
        if (!WasPressed(key))
            return false;
        s_used[(int)key] = true;
        return true;
    }

    public static bool IsDown(MouseButton button) => s_buttonDown[(int)button];

    public static void TellKey(Key key, bool down)
    {
        s_keyEvents.Add((key, down));
        if (down)
            s_nextRepeats.Add(key);
    }

    public static void TellRepeat(Key key) => s_nextRepeats.Add(key);

    public static void TellTyped(string text) => s_nextTyped.AddRange(text);

    public static void TellMouse(Vector2 position) => s_mouse = position;

    /// <summary>Reports a movement of the mouse while <see cref="HoldMouse"/> keeps its position. It counts in pixels of the window, whatever resolution the game draws at.</summary>
    /// <param name="windowSize">The size of the window in pixels. When the window changes its size, the mouse seems to move: that movement is ignored.</param>
    public static void TellMouseWay(Vector2 way, Vector2 windowSize)
    {
        if (s_heldWindowSize == null || s_heldWindowSize == windowSize)
            s_mouse += way;
        s_heldWindowSize = windowSize;
    }

    /// <summary>The function that moves the system's mouse pointer; set by the window.</summary>
    internal static Action<Vector2>? MoveMouse { get; set; }

    /// <summary>The function that hides the system's mouse pointer and lets it move without limits, or shows it again; set by the window.</summary>
    internal static Action<bool>? HideMouse { get; set; }

    public static bool IsMouseHeld => s_heldAt != null;

    /// <summary>
    /// Hides the mouse and keeps its position until the next frame; call it in every frame to go on. So the mouse always comes back, at its old position,
    /// even if the caller is destroyed.
    /// </summary>
    public static void HoldMouse()
    {
        s_holds = true;
        if (s_heldAt != null)
            return;
        s_heldAt = s_mouse;
        s_heldWindowSize = null;
        HideMouse?.Invoke(true);
    }

    private static void UpdateMouse()
    {
        if (s_heldAt is { } place && !s_holds)
        {
            s_heldAt = null;
            HideMouse?.Invoke(false);
            PutMouse(place);
            s_lastMouse = place;
        }
        s_holds = false;
        MouseDelta = s_mouse - s_lastMouse;
        s_lastMouse = s_mouse;
    }

    /// <summary>Moves the mouse to a position, as if the player had done so.</summary>
    public static void PutMouse(Vector2 position)
    {
        MoveMouse?.Invoke(position);
        s_mouse = position;
    }

    public static void TellButton(MouseButton button, bool down) => s_buttonEvents.Add((button, down));

    public static void TellWheel(Vector2 turns) => s_wheel += turns;

    public static void TellTouches(ReadOnlySpan<Touch> touches)
    {
        s_touches.Clear();
        s_touches.AddRange(touches);
    }

    /// <summary>Reports the names of all connected gamepads, and the axes and buttons of the first.</summary>
    public static void TellGamepads(ReadOnlySpan<string> names, ReadOnlySpan<float> axes, ReadOnlySpan<bool> buttons)
    {
        s_padNames.Clear();
        s_padNames.AddRange(names);
        HasGamepad = names.Length > 0;
        Array.Clear(s_padAxes);
        Array.Clear(s_padButtons);
        axes[..Math.Min(axes.Length, s_padAxes.Length)].CopyTo(s_padAxes);
        buttons[..Math.Min(buttons.Length, s_padButtons.Length)].CopyTo(s_padButtons);
        LeftStick = new Vector2(s_padAxes[0], s_padAxes[1]);
        RightStick = new Vector2(s_padAxes[2], s_padAxes[3]);
    }

    internal static void BeginFrame()
    {
        Array.Clear(s_pressed);
        Array.Clear(s_released);
        Array.Clear(s_used);
        Array.Clear(s_isDelayed);
        var left = 0;
        for (var i = 0; i < s_keyEvents.Count; i++)
        {
            var (key, down) = s_keyEvents[i];
            // If a key is pressed and released in one frame, the release waits for the next frame, with all later events of this key.
            if (s_isDelayed[(int)key] || !down && s_pressed[(int)key] || down && s_released[(int)key])
            {
                s_isDelayed[(int)key] = true;
                s_keyEvents[left++] = s_keyEvents[i];
                continue;
            }
            if (down && !s_down[(int)key])
            {
                s_pressed[(int)key] = true;
                if (!IsModifier(key))
                    s_lastPressed = key;
            }
            if (!down && s_down[(int)key])
                s_released[(int)key] = true;
            s_down[(int)key] = down;
        }
        s_keyEvents.RemoveRange(left, s_keyEvents.Count - left);
        UpdateButtons();
        s_padNow.CopyTo(s_padBefore, 0);
        s_padButtons.CopyTo(s_padNow, 0);
        s_typed.Clear();
        s_typed.AddRange(s_nextTyped);
        s_nextTyped.Clear();
        LearnKeyName();
        s_repeats.Clear();
        s_repeats.AddRange(s_nextRepeats);
        s_nextRepeats.Clear();
        // Keys that are released in this frame may have been repeated before that, so remove them first.
        RemoveIgnored();
        for (var i = 0; i < s_keys; i++)
            s_ignored[i] &= s_down[i];
        Wheel = s_wheel;
        s_wheel = Vector2.Zero;
        UpdateMouse();
    }

    /// <summary>Learns the name of a key if it alone was pressed and one character was typed.</summary>
    private static void LearnKeyName()
    {
        if (s_typed.Count != 1)
            return;
        var pressed = Key.None;
        for (var key = Key.None + 1; (int)key < s_keys; key++)
        {
            if (s_down[(int)key] && key is Key.LeftControl or Key.RightControl or Key.LeftAlt or Key.RightAlt or Key.LeftSuper or Key.RightSuper)
                return;
            if (!s_pressed[(int)key] || IsModifier(key))
                continue;
            if (pressed != Key.None)
                return;
            pressed = key;
        }
        KeyNames.SetLetter(pressed, s_typed[0]);
    }

    /// <summary>Applies the reported mouse buttons, only one change of each per frame, so that quick clicks aren't lost when frames are slow.</summary>
    private static void UpdateButtons()
    {
        var changed = 0;
        var left = 0;
        for (var i = 0; i < s_buttonEvents.Count; i++)
        {
            var (button, down) = s_buttonEvents[i];
            if ((changed & 1 << (int)button) != 0)
            {
                s_buttonEvents[left++] = s_buttonEvents[i];
                continue;
            }
            if (s_buttonDown[(int)button] != down)
                changed |= 1 << (int)button;
            s_buttonDown[(int)button] = down;
        }
        s_buttonEvents.RemoveRange(left, s_buttonEvents.Count - left);
    }

    /// <summary>Releases all keys, buttons and touches, as when the window loses the focus.</summary>
    public static void ReleaseAll()
    {
        for (var key = 0; key < s_keys; key++)
        {
            if (s_down[key])
                s_keyEvents.Add(((Key)key, false));
        }
        Array.Clear(s_buttonDown);
        s_buttonEvents.Clear();
        s_touches.Clear();
    }

    internal static void Reset()
    {
        Array.Clear(s_down);
        Array.Clear(s_ignored);
        Array.Clear(s_buttonDown);
        s_buttonEvents.Clear();
        s_keyEvents.Clear();
        s_nextTyped.Clear();
        s_nextRepeats.Clear();
        s_touches.Clear();
        KeyNames.Reset();
        TypingInto = null;
        s_heldAt = null;
        s_mouse = s_lastMouse = new Vector2(-1, -1);
        TellGamepads([], [], []);
        BeginFrame();
    }
}
