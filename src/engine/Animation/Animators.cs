/*
 * Steps or resets all animators first and then the fades.
 */
namespace Zorth.Engine;

internal static class Animators
{
    public static void Step()
    {
        Animator.StepAll();
        Fades.Step();
    }

    public static void Reset()
    {
        Animator.Reset();
        Fades.Reset();
    }
}
