namespace Zorth.Engine;

/// <summary>Runs the stages of each frame. The window calls <see cref="Step"/> with real time, <see cref="HeadlessLoop"/> with simulated time; nothing else differs.</summary>
public static class GameLoop
{
    private static readonly Action<Behaviour> s_update = b => b.OnUpdate();
    private static readonly Action<Behaviour> s_fixedUpdate = b => b.OnFixedUpdate();
    private static readonly Action<Behaviour> s_lateUpdate = b => b.OnLateUpdate();

    /// <summary>Whether the program should end after this frame.</summary>
    public static bool QuitAsked { get; private set; }

    public static void Step(float seconds)
    {
        UpdateLists.Stage = FrameStage.Clock;
        GameTime.Advance(seconds);
        Guard("Input", Input.BeginFrame);
        Guard("Presses", Presses.Step);
        Guard("Sound", SoundEvents.Step);
        MainThread.RunPosted();
        UpdateLists.Stage = FrameStage.Starts;
        UpdateLists.RunStarts();
        UpdateLists.Stage = FrameStage.EarlyUpdates;
        UpdateLists.Updates.Run(s_update, int.MinValue, -1, true);
        UpdateLists.Stage = FrameStage.Pointers;
        Guard("Pointers", Pointers.Dispatch);
        UpdateLists.Stage = FrameStage.FixedSteps;
        while (GameTime.FixedDue >= GameTime.FixedDelta)
        {
            GameTime.FixedDue -= GameTime.FixedDelta;
            UpdateLists.Fixed.Run(s_fixedUpdate, int.MinValue, int.MaxValue, true);
            Routines.Run(RoutineStage.FixedStep);
        }
        UpdateLists.Stage = FrameStage.Updates;
        UpdateLists.Updates.Run(s_update, 0, int.MaxValue, true);
        UpdateLists.Stage = FrameStage.Routines;
        Routines.Run(RoutineStage.Frame);
        UpdateLists.Stage = FrameStage.Animators;
        Guard("Animators", Animators.Step);
        Guard("Particles", ParticleSystems.Step);
        UpdateLists.Stage = FrameStage.LateUpdates;
        UpdateLists.RunStarts();
        UpdateLists.Late.Run(s_lateUpdate, int.MinValue, int.MaxValue, false);
        UpdateLists.Stage = FrameStage.Layout;
        Guard("Layout", Layout.Settle);
        UpdateLists.Stage = FrameStage.Drawing;
        Guard("Drawing", Drawing.DrawFrame);
        UpdateLists.Stage = FrameStage.EndOfFrame;
        Routines.Run(RoutineStage.EndOfFrame);
        UpdateLists.Stage = FrameStage.Endings;
        Lifecycle.EndDoomed();
        Guard("Scene change", Scenes.ChangeIfAsked);
        UpdateLists.ApplyChanges();
        UpdateLists.Stage = FrameStage.None;
    }

    /// <summary>Runs a stage and logs an exception instead of letting it end the frame.</summary>
    private static void Guard(string what, Action stage)
    {
        try { stage(); }
        catch (Exception e) { Log.Exception(e, what); }
    }

    /// <summary>Makes the program end after this frame, and calls OnQuit of all behaviours.</summary>
    public static void Quit()
    {
        if (QuitAsked)
            return;
        QuitAsked = true;
        UpdateLists.Notified.Run(b => b.OnQuit(), int.MinValue, int.MaxValue, false);
    }

    /// <summary>Calls OnPause of all behaviours. Losing the focus or being minimised doesn't pause the program.</summary>
    public static void TellPause(bool paused) =>
        UpdateLists.Notified.Run(b => b.OnPause(paused), int.MinValue, int.MaxValue, false);

    public static void TellFocus(bool focused) =>
        UpdateLists.Notified.Run(b => b.OnFocus(focused), int.MinValue, int.MaxValue, false);

    /// <summary>Ends all objects and routines and resets the clocks, so that a process can run several sessions.</summary>
    public static void Reset()
    {
        UpdateLists.Stage = FrameStage.None;
        QuitAsked = false;
        Scenes.Reset();
        Drawing.Reset();
        Lifecycle.Reset();
        Routines.Reset();
        UpdateLists.Reset();
        Input.Reset();
        Pointers.Reset();
        Presses.Reset();
        Layout.Reset();
        Animators.Reset();
        SoundEvents.Reset();
        MainThread.Reset();
        GameTime.Reset();
    }
}
