using System.Collections;

namespace Zorth.Engine;

/// <summary>A component with callbacks for the events of its life and the stages of a frame. Only those that a class overrides are called.</summary>
public abstract class Behaviour : Component
{
    internal bool Started;
    internal bool StartQueued;
    internal int FirstUpdateFrame;
    internal int ListMarks;

    private List<Action>? m_onDisable;
    private List<Action>? m_onDisableForGood;
    private List<Action>? m_onDestroy;
    private bool m_enabling;

    protected internal virtual void OnCreate() { }
    protected internal virtual void OnEnable() { }
    protected internal virtual void OnStart() { }
    protected internal virtual void OnUpdate() { }
    protected internal virtual void OnFixedUpdate() { }
    protected internal virtual void OnLateUpdate() { }
    protected internal virtual void OnDisable() { }
    protected internal virtual void OnDestroy() { }
    protected internal virtual void OnPause(bool paused) { }
    protected internal virtual void OnFocus(bool focused) { }
    protected internal virtual void OnQuit() { }
    protected internal virtual void OnRectChanged() { }
    protected internal virtual void OnChildrenChanged() { }

    /// <summary>
    /// Registers an action that undoes something, such as removing a listener. If this is called in <see cref="OnEnable"/>, the action runs when the
    /// component is switched off, else when it is destroyed.
    /// </summary>
    /// <param name="lastsAtRest">Whether it doesn't run when the object is only suspended by <see cref="SceneObject.Rest"/>.</param>
    public void AtEnd(Action takeBack, bool lastsAtRest = false) =>
        (!m_enabling ? m_onDestroy ??= [] : lastsAtRest ? m_onDisableForGood ??= [] : m_onDisable ??= []).Add(takeBack);

    /// <summary>Whether <see cref="OnEnable"/> is running. What it starts is started again each time.</summary>
    internal bool IsEnabling => m_enabling;

    internal void Enable()
    {
        // Undo what has lasted through a suspension: OnEnable does it again.
        RunAll(m_onDisableForGood);
        m_enabling = true;
        try { OnEnable(); }
        catch (Exception e) { Log.Exception(e, this); }
        finally { m_enabling = false; }
        // OnEnable may have switched the component off, and started something after that.
        if (!OnEnableCalled)
            EndRest();
    }

    internal void Disable(bool rests)
    {
        try { OnDisable(); }
        catch (Exception e) { Log.Exception(e, this); }
        RunAll(m_onDisable);
        if (!rests)
            RunAll(m_onDisableForGood);
    }

    internal void EndRest()
    {
        RunAll(m_onDisable);
        RunAll(m_onDisableForGood);
    }

    internal void End()
    {
        try { OnDestroy(); }
        catch (Exception e) { Log.Exception(e, this); }
        RunAll(m_onDisableForGood);
        RunAll(m_onDestroy);
    }

    private void RunAll(List<Action>? actions)
    {
        if (actions == null)
            return;
        foreach (var action in actions)
        {
            try { action(); }
            catch (Exception e) { Log.Exception(e, this); }
        }
        actions.Clear();
    }

    /// <summary>
    /// Starts a routine: an iterator whose steps run over several frames, the first one inside this call. It ends when the object is deactivated. If
    /// that is only suspended by <see cref="SceneObject.Rest"/>, routines from <see cref="OnEnable"/> end, since it starts them again; the others go on afterwards.
    /// </summary>
    public Routine StartRoutine(IEnumerator steps) => Routines.Start(this, steps);

    public void StopRoutine(Routine? routine) => routine?.Stop();

    /// <summary>Stops all routines that this component has started.</summary>
    public void StopAllRoutines() => Routines.StopAll(this);
}
