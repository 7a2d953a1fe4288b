/*
 * Chooses, per axis, whether FitContent applies a minimum, a preferred or no size.
 */
namespace Zorth.Engine;

public enum FitKind
{
    Free,
    Min,
    Preferred,
}
