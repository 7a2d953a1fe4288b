/*
 * Sorts waiting routines by which Routines.Run call may continue them.
 */
namespace Zorth.Engine;

internal enum RoutineStage
{
    Frame,
    FixedStep,
    EndOfFrame,
}
