namespace Zorth.Engine;

/// <summary>The stages of a frame, in their order.</summary>
public enum FrameStage
{
    None,
    Clock,
    Starts,
    EarlyUpdates,
    Pointers,
    FixedSteps,
    Updates,
    Routines,
    Animators,
    LateUpdates,
    Layout,
    Drawing,
    EndOfFrame,
    Endings,
}
