using Zorth.Engine;

namespace Zorth;

/// <summary>Reads the first gamepad through the engine's numbered axes and buttons.</summary>
public sealed class EnginexJoystickInput : JoystickInput
{
    // Both triggers share one axis on this kind of gamepad.
    private static readonly int[] s_axis = [0, 1, 2, 3, 4, 4, 6, 7];

    // In the order of JoystickInput.Button.
    private static readonly PadButton[] s_buttons =
    [
        PadButton.A, PadButton.B, PadButton.X, PadButton.Y, PadButton.BumperLeft, PadButton.BumperRight,
        PadButton.Back, PadButton.Forward, PadButton.StickLeft, PadButton.StickRight,
    ];

    public EnginexJoystickInput() => Log.Info("Initializing Enginex Input (NVIDIA Shield)");

    protected override float GetAxisImpl(Axis axis) => Math.Clamp(Input.PadAxis(s_axis[(int)axis]), -1, 1);

    protected override bool GetButtonImpl(Button button) => Input.IsDown(s_buttons[(int)button]);

    protected override bool GetButtonDownImpl(Button button) => Input.PadWasPressed(s_buttons[(int)button]);

    protected override bool GetButtonUpImpl(Button button) => Input.PadWasReleased(s_buttons[(int)button]);

    protected override void UpdateImpl() { }
}
