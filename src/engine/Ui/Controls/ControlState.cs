/*
 * Distinguishes four conditions of a control, with Normal as the default value.
 */
namespace Zorth.Engine;

public enum ControlState
{
    Normal,
    Hover,
    Pressed,
    Off,
}
