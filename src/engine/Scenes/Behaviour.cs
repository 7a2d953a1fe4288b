using System.Collections;

namespace Zorth.Engine;

/// <summary>A component with callbacks. Only those that a class overrides are ever called.</summary>
public abstract class Behaviour : Component
{
    internal bool Started;
    internal bool StartQueued;
    internal int FirstUpdateFrame;
    internal int ListMarks;

    private List<Action>? m_untilOff;
    private List<Action>? m_untilOver;
    private List<Action>? m_untilDestroyed;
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
    /// Has something taken back without further care: asked for in <see cref="OnEnable"/> when this is switched off, asked for at any other
    /// time when it is destroyed.
    /// </summary>
    /// <param name="lastsAtRest">It isn't taken back while the object only rests, see <see cref="SceneObject.Rest"/>.</param>
    public void AtEnd(Action takeBack, bool lastsAtRest = false) =>
        (!m_enabling ? m_untilDestroyed ??= [] : lastsAtRest ? m_untilOver ??= [] : m_untilOff ??= []).Add(takeBack);

    /// <summary>It is in its <see cref="OnEnable"/>: what begins there begins anew each time.</summary>
    internal bool IsEnabling => m_enabling;

    internal void Enable()
    {
        // What lasted through a rest is asked for anew.
        TakeBack(m_untilOver);
        m_enabling = true;
        try { OnEnable(); }
        catch (Exception e) { Log.Exception(e, this); }
        finally { m_enabling = false; }
        // It may have switched itself off, and begun something after that.
        if (!EnableTold)
            EndRest();
    }

    internal void Disable(bool rests)
    {
        try { OnDisable(); }
        catch (Exception e) { Log.Exception(e, this); }
        TakeBack(m_untilOff);
        if (!rests)
            TakeBack(m_untilOver);
    }

    internal void EndRest()
    {
        TakeBack(m_untilOff);
        TakeBack(m_untilOver);
    }

    internal void End()
    {
        try { OnDestroy(); }
        catch (Exception e) { Log.Exception(e, this); }
        TakeBack(m_untilOver);
        TakeBack(m_untilDestroyed);
    }

    private void TakeBack(List<Action>? actions)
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
    /// Starts steps that wait across frames; the first runs inside this call. They belong to the object and end when it is deactivated. When it rests,
    /// those that <see cref="OnEnable"/> began end too, since it begins them anew; all others go on after the rest.
    /// </summary>
    public Routine StartRoutine(IEnumerator steps) => Routines.Start(this, steps);

    public void StopRoutine(Routine? routine) => routine?.Stop();

    /// <summary>Ends all routines that this component started.</summary>
    public void StopAllRoutines() => Routines.StopAll(this);
}
