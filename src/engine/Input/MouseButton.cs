/*
 * Numbers the mouse buttons from 0, as indexes for Input's arrays.
 */
namespace Zorth.Engine;

public enum MouseButton
{
    Left,
    Right,
    Middle,
}
