using System.Collections;

namespace Zorth.Engine;

/// <summary>A component with callbacks. Only those that a class overrides are ever called.</summary>
public abstract class Behaviour : Component
{
    internal bool Started;
    internal bool StartQueued;
    internal int FirstUpdateFrame;
    internal int ListMarks;

    protected internal virtual void OnCreate() { }
    protected internal virtual void OnEnable() { }
    protected internal virtual void OnStart() { }
    protected internal virtual void OnUpdate() { }
    protected internal virtual void OnFixedUpdate() { }
    protected internal virtual void OnLateUpdate() { }
    protected internal virtual void OnDraw(Camera camera) { }
    protected internal virtual void OnPicture(Camera camera) { }
    protected internal virtual void OnParticleHit(Particles particles, System.Numerics.Vector3 point) { }
    protected internal virtual void OnDisable() { }
    protected internal virtual void OnDestroy() { }
    protected internal virtual void OnPause(bool paused) { }
    protected internal virtual void OnFocus(bool focused) { }
    protected internal virtual void OnQuit() { }
    protected internal virtual void OnRectChanged() { }
    protected internal virtual void OnChildrenChanged() { }

    /// <summary>Starts steps that wait across frames; the first runs inside this call. They belong to the object and end when it is deactivated.</summary>
    public Routine StartRoutine(IEnumerator steps) => Routines.Start(this, steps);

    public void StopRoutine(Routine? routine) => routine?.Stop();

    /// <summary>Ends all routines that this component started.</summary>
    public void StopAllRoutines() => Routines.StopAll(this);
}
