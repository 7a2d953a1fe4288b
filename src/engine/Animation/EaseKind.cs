/*
 * Names the curves that Ease.Apply offers; In starts slowly, Out ends slowly.
 */
namespace Zorth.Engine;

public enum EaseKind
{
    Linear,
    In,
    Out,
    InOut,
    InCubic,
    OutCubic,
    InBack,
    OutBack,
    OutElastic,
    OutBounce,
    Step,
}
