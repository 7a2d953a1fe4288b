using System.Numerics;

namespace Zorth.Engine;

/// <summary>Keys, mouse, touches and gamepads as they are in this frame. The window feeds them; tests feed them through the same calls.</summary>
public static class Input
{
    private static readonly int s_keys = Enum.GetValues<Key>().Length;
    private static readonly bool[] s_down = new bool[s_keys], s_pressed = new bool[s_keys], s_released = new bool[s_keys], s_used = new bool[s_keys], s_waits = new bool[s_keys];
    private static readonly bool[] s_buttonDown = new bool[3];
    private static readonly List<(Key Key, bool Down)> s_keyEvents = [];
    private static readonly List<(MouseButton Button, bool Down)> s_buttonEvents = [];
    private static readonly List<char> s_typed = [], s_nextTyped = [];
    private static readonly List<Key> s_nextRepeats = [];
    private static List<Key> s_repeats = [];

    /// <summary>Keys that have been down since before the typing began: they were pressed for something else.</summary>
    private static readonly bool[] s_old = new bool[s_keys];

    /// <summary>Only the key that went down last is repeated.</summary>
    private static Key s_last;
    private static readonly List<Touch> s_touches = [];
    private static Vector2 s_wheel;
    private static Vector2 s_mouse = new(-1, -1), s_lastMouse;
    private static Vector2? s_heldAt;
    private static bool s_holds;

    /// <summary>A finger on the screen, in screen points.</summary>
    public readonly record struct Touch(int Id, Vector2 Position);

    /// <summary>Where the mouse is, in pixels from the lower left corner.</summary>
    public static Vector2 MousePosition => s_heldAt ?? s_mouse;

    /// <summary>How far the hand moved it since the last frame, also while it is held.</summary>
    public static Vector2 MouseDelta { get; private set; }

    /// <summary>Turns of the wheel in this frame; up is positive.</summary>
    public static Vector2 Wheel { get; private set; }

    public static IReadOnlyList<Touch> Touches => s_touches;

    /// <summary>What was typed in this frame, in order.</summary>
    public static IReadOnlyList<char> Typed => s_typed;

    /// <summary>Keys that went down in this frame or repeat because they are held, in order; for text fields.</summary>
    public static IReadOnlyList<Key> Repeats => s_repeats;

    /// <summary>The text field that takes the keys, if one does: then other code sees no key but Escape. Keys that are down already write nothing until they are let go.</summary>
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

    /// <summary>Keys that are down write nothing more until they are let go.</summary>
    internal static void ForgetKeys()
    {
        s_down.CopyTo(s_old, 0);
        DropOld();
    }

    /// <summary>Sticks of the first gamepad; zero without one.</summary>
    public static Vector2 LeftStick { get; private set; }

    public static Vector2 RightStick { get; private set; }

    public static bool HasGamepad { get; private set; }

    /// <summary>Names of the connected gamepads, the first one's first.</summary>
    public static IReadOnlyList<string> GamepadNames => s_padNames;

    private static readonly List<string> s_padNames = [];
    private static readonly float[] s_padAxes = new float[8];
    private static readonly bool[] s_padButtons = new bool[32];
    private static readonly bool[] s_padNow = new bool[32], s_padBefore = new bool[32];

    /// <summary>An axis of the first gamepad by its number: left stick 0 and 1, right stick 2 and 3, the trigger pulled further 4, cross 6 and 7.</summary>
    public static float PadAxis(int axis) => axis >= 0 && axis < s_padAxes.Length ? s_padAxes[axis] : 0;

    public static bool PadWasPressed(PadButton button) => s_padNow[(int)button] && !s_padBefore[(int)button];

    public static bool PadWasReleased(PadButton button) => !s_padNow[(int)button] && s_padBefore[(int)button];

    public static bool IsDown(PadButton button) => s_padNow[(int)button];

    private static void DropOld()
    {
        if (Array.IndexOf(s_old, true) < 0)
            return;
        // A field may be going through the list just now.
        s_repeats = s_repeats.FindAll(key => !s_old[(int)key] || s_pressed[(int)key]);
        var fresh = 0;
        for (var i = 0; i < s_keys; i++)
            fresh += s_pressed[i] && !IsModifier((Key)i) ? 1 : 0;
        if (fresh > 0 || s_old[(int)s_last])
            s_typed.RemoveRange(0, Math.Max(0, s_typed.Count - fresh));
    }

    private static bool IsModifier(Key key) => key is Key.LeftShift or Key.RightShift or Key.LeftControl or Key.RightControl or Key.LeftAlt or Key.RightAlt or Key.LeftSuper or Key.RightSuper;

    private static bool Hidden(Key key) => TypingInto != null && key != Key.Escape;

    public static bool IsDown(Key key) => s_down[(int)key] && !Hidden(key);

    /// <summary>For the text field that is typed into: sees keys that are hidden from all others.</summary>
    internal static bool IsHeld(Key left, Key right) => s_down[(int)left] || s_down[(int)right];

    public static bool WasPressed(Key key) => s_pressed[(int)key] && !s_used[(int)key] && !Hidden(key);

    /// <summary>True once a press: ask it last in a condition, and one Escape closes one thing.</summary>
    public static bool UseKey(Key key)
    {
        if (!WasPressed(key))
            return false;
        s_used[(int)key] = true;
        return true;
    }

    public static bool IsDown(MouseButton button) => s_buttonDown[(int)button];

    // What devices and tests say; it counts from the next frame.

    public static void TellKey(Key key, bool down)
    {
        s_keyEvents.Add((key, down));
        if (down)
            s_nextRepeats.Add(key);
    }

    public static void TellRepeat(Key key) => s_nextRepeats.Add(key);

    public static void TellTyped(string text) => s_nextTyped.AddRange(text);

    public static void TellMouse(Vector2 position) => s_mouse = position;

    /// <summary>For a mouse that is held: it has no place, only a way, in pixels of the window however coarsely that is painted.</summary>
    public static void TellMouseWay(Vector2 way) => s_mouse += way;

    /// <summary>Moves the window's own pointer; the window sets it.</summary>
    internal static Action<Vector2>? MoveMouse { get; set; }

    /// <summary>Hides the window's own pointer and lets it run without an edge, or shows it again; the window sets it.</summary>
    internal static Action<bool>? HideMouse { get; set; }

    public static bool IsMouseHeld => s_heldAt != null;

    /// <summary>
    /// Hides the mouse and holds it where it is, until the next frame: whoever wants it longer asks in every frame. So it comes back, and to
    /// its old place, whatever becomes of who held it.
    /// </summary>
    public static void HoldMouse()
    {
        s_holds = true;
        if (s_heldAt != null)
            return;
        s_heldAt = s_mouse;
        HideMouse?.Invoke(true);
    }

    private static void FollowMouse()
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

    /// <summary>Takes the mouse somewhere, so that what lies there knows it.</summary>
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

    /// <summary>All connected gamepads, with the axes and buttons of the first.</summary>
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
        Array.Clear(s_waits);
        var left = 0;
        for (var i = 0; i < s_keyEvents.Count; i++)
        {
            var (key, down) = s_keyEvents[i];
            // A press and its release in one frame stay two events: the release waits for the next, and so does all that follows it.
            if (s_waits[(int)key] || !down && s_pressed[(int)key] || down && s_released[(int)key])
            {
                s_waits[(int)key] = true;
                s_keyEvents[left++] = s_keyEvents[i];
                continue;
            }
            if (down && !s_down[(int)key])
            {
                s_pressed[(int)key] = true;
                if (!IsModifier(key))
                    s_last = key;
            }
            if (!down && s_down[(int)key])
                s_released[(int)key] = true;
            s_down[(int)key] = down;
        }
        s_keyEvents.RemoveRange(left, s_keyEvents.Count - left);
        ChangeButtons();
        s_padNow.CopyTo(s_padBefore, 0);
        s_padButtons.CopyTo(s_padNow, 0);
        s_typed.Clear();
        s_typed.AddRange(s_nextTyped);
        s_nextTyped.Clear();
        LearnName();
        s_repeats.Clear();
        s_repeats.AddRange(s_nextRepeats);
        s_nextRepeats.Clear();
        // Also what was let go in this very frame may have repeated before.
        DropOld();
        for (var i = 0; i < s_keys; i++)
            s_old[i] &= s_down[i];
        Wheel = s_wheel;
        s_wheel = Vector2.Zero;
        FollowMouse();
    }

    /// <summary>One key and one character belong together, if no other key changes what is written.</summary>
    private static void LearnName()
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
        KeyNames.Tell(pressed, s_typed[0]);
    }

    /// <summary>One change a frame for each button, so that a quick click isn't lost between two slow frames.</summary>
    private static void ChangeButtons()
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

    /// <summary>Lets go of everything, as when the window loses the focus.</summary>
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
        Array.Clear(s_old);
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
