using Zorth.Engine;

namespace Zorth;

/// <summary>Reads the first gamepad through the engine's numbered axes and buttons.</summary>
public sealed class EnginexJoystickInput : JoystickInput
{
    // Both triggers share one axis on this kind of gamepad.
    private static readonly int[] m_axis = [0, 1, 2, 3, 4, 4, 6, 7];

    public EnginexJoystickInput() => Log.Info("Initializing Enginex Input (NVIDIA Shield)");

    protected override float GetAxisImpl(Axis axis) => Math.Clamp(Input.PadAxis(m_axis[(int)axis]), -1, 1);

    protected override bool GetButtonImpl(Button button) => Input.PadButton((int)button);

    protected override bool GetButtonDownImpl(Button button) => Input.PadWasPressed((int)button);

    protected override bool GetButtonUpImpl(Button button) => Input.PadWasReleased((int)button);

    protected override void UpdateImpl() { }
}
