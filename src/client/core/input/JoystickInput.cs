using System.Globalization;
using System.Text;
using Zorth.Engine;

namespace Zorth;

/// <summary>Reads a gamepad by the names of its axes and buttons. Which kind of gamepad is connected is found out once, at the first call.</summary>
public abstract class JoystickInput
{
    public enum Axis
    {
        StickLeftX,
        StickLeftY,
        StickRightX,
        StickRightY,
        TriggerLeft,
        TriggerRight,
        DPadX,
        DPadY,
    }

    public enum Button
    {
        KeyA,
        KeyB,
        KeyX,
        KeyY,
        BumperLeft,
        BumperRight,
        Back,
        Forward,
        StickLeft,
        StickRight,
    }

    private static JoystickInput? s_impl;
    private static bool s_initialize;

    /// <summary>Whether a gamepad replaces the controls on the screen: never, they stay whatever is connected.</summary>
    public static bool IsPresent => false;

    protected abstract float GetAxisImpl(Axis axis);
    protected abstract bool GetButtonImpl(Button button);
    protected abstract bool GetButtonDownImpl(Button button);
    protected abstract bool GetButtonUpImpl(Button button);
    protected abstract void UpdateImpl();

    private static JoystickInput? Impl
    {
        get
        {
            if (!s_initialize)
                Initialize();
            return s_impl;
        }
    }

    internal static void Initialize()
    {
        s_initialize = true;
        s_impl = null;
        var first = Input.GamepadNames is [var name, ..] ? name : "";
        if (first.Contains("NVIDIA Gamepad") || first.Contains("NVIDIA Controller"))
            s_impl = new EnginexJoystickInput();
    }

    public static float GetAxis(Axis axis) => Impl?.GetAxisImpl(axis) ?? 0;

    public static bool GetButton(Button button) => Impl?.GetButtonImpl(button) ?? false;

    public static bool GetButtonDown(Button button) => Impl?.GetButtonDownImpl(button) ?? false;

    public static bool GetButtonUp(Button button) => Impl?.GetButtonUpImpl(button) ?? false;

    public static void Update() => Impl?.UpdateImpl();

    /// <summary>The state of all axes and buttons as text, a line each.</summary>
    public static string Print()
    {
        var text = new StringBuilder();
        foreach (var axis in Enum.GetValues<Axis>())
            text.Append(CultureInfo.InvariantCulture, $"{axis} {GetAxis(axis)}\n");
        foreach (var button in Enum.GetValues<Button>())
            text.Append(CultureInfo.InvariantCulture, $"{button} {GetButton(button)}\n");
        return text.ToString();
    }
}
