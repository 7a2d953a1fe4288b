/*
 * Numbers the gamepad buttons by their places in the button states that Input copies.
 */
namespace Zorth.Engine;

/// <summary>The buttons of a gamepad.</summary>
public enum PadButton
{
    Y = 5,
    B = 6,
    A = 7,
    X = 8,
    BumperLeft = 9,
    TriggerLeft = 10,
    BumperRight = 11,
    TriggerRight = 12,
    Back = 13,
    Forward = 15,
    StickLeft = 16,
    StickRight = 17,
}
