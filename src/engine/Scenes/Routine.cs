using System.Collections;

namespace Zorth.Engine;

/// <summary>Steps that run on across frames. They belong to an object and end for good when it is deactivated or destroyed, but not when it rests.</summary>
public sealed class Routine
{
    internal readonly Behaviour Owner;
    private readonly Stack<IEnumerator> m_steps = new();
    private bool m_stepping;
    private bool m_stopAsked;

    internal RoutineStage Stage;
    internal int NotBefore;
    internal Wait? Waiting;
    internal Routine? Awaited;
    internal int SteppedIn = -1;

    /// <summary>It stands still, as its object rests.</summary>
    internal bool Rests;

    /// <summary>Its owner begins it again whenever it is switched on.</summary>
    internal readonly bool BeginsAnew;

    internal Routine(Behaviour owner, IEnumerator steps)
    {
        Owner = owner;
        BeginsAnew = owner.IsEnabling;
        m_steps.Push(steps);
    }

    public bool HasEnded { get; private set; }

    /// <summary>An exception ended it.</summary>
    public bool HasFailed { get; private set; }

    /// <summary>Ends it at once; "finally" blocks run, innermost first.</summary>
    public void Stop()
    {
        if (HasEnded)
            return;
        if (m_stepping)
        {
            // An iterator can't be disposed while it runs: that happens when its step returns.
            m_stopAsked = true;
            return;
        }
        End();
    }

    private void End()
    {
        if (HasEnded)
            return;
        HasEnded = true;
        while (m_steps.TryPop(out var steps))
        {
            try { (steps as IDisposable)?.Dispose(); }
            catch (Exception e) { Log.Exception(e, Owner); }
        }
        Routines.Ended(this);
    }

    /// <summary>Runs up to the next wait.</summary>
    internal void Step()
    {
        m_stepping = true;
        Waiting = null;
        Awaited = null;
        try
        {
            while (!m_stopAsked && m_steps.TryPeek(out var steps))
            {
                if (!steps.MoveNext())
                {
                    if (m_steps.Count > 0 && m_steps.Peek() == steps)
                        m_steps.Pop();
                    (steps as IDisposable)?.Dispose();
                    continue;
                }
                if (m_stopAsked)
                    break;
                if (steps.Current is IEnumerator inner)
                {
                    m_steps.Push(inner);
                    continue;
                }
                if (WaitFor(steps.Current))
                    break;
            }
        }
        catch (Exception e)
        {
            Log.Exception(e, Owner);
            HasFailed = m_stopAsked = true;
        }
        m_stepping = false;
        if (m_stopAsked || m_steps.Count == 0)
            End();
    }

    /// <summary>False when there is nothing to wait for.</summary>
    private bool WaitFor(object? yielded)
    {
        Stage = RoutineStage.Frame;
        NotBefore = GameTime.Frame + 1;
        switch (yielded)
        {
            case null:
                return true;
            case Routine other:
                if (other.HasEnded)
                    return false;
                Awaited = other;
                NotBefore = 0;
                return true;
            case Wait wait when wait == Wait.EndOfFrame:
                Stage = RoutineStage.EndOfFrame;
                NotBefore = 0;
                return true;
            case Wait wait when wait == Wait.FixedStep:
                Stage = RoutineStage.FixedStep;
                NotBefore = 0;
                return true;
            case Wait wait:
                wait.Begin();
                if (wait is not Wait.TimeWait && wait.IsOver)
                    return false;
                Waiting = wait;
                return true;
            default:
                Log.Error($"{Owner}: a routine can't wait for {yielded.GetType().Name}; it goes on in the next frame");
                return true;
        }
    }

    internal bool IsDue => Awaited != null ? Awaited.HasEnded : NotBefore <= GameTime.Frame && (Waiting == null || Waiting.IsOver);
}
