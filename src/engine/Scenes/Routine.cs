using System.Collections;

namespace Zorth.Engine;

/// <summary>An iterator whose steps run over several frames. It belongs to an object and ends when that is deactivated or destroyed, but not when it is only suspended.</summary>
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

    /// <summary>Whether it is suspended with its object.</summary>
    internal bool Rests;

    /// <summary>Whether it was started in OnEnable, which will start it again.</summary>
    internal readonly bool BeginsAnew;

    internal Routine(Behaviour owner, IEnumerator steps)
    {
        Owner = owner;
        BeginsAnew = owner.IsEnabling;
        m_steps.Push(steps);
    }

    public bool HasEnded { get; private set; }

    /// <summary>Whether an exception ended it.</summary>
    public bool HasFailed { get; private set; }

    /// <summary>Ends the routine at once and runs its "finally" blocks, innermost first.</summary>
    public void Stop()
    {
        if (HasEnded)
            return;
        if (m_stepping)
        {
            // An iterator can't be disposed of while it runs, so that happens when its step returns.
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

    /// <summary>Runs the routine up to its next wait.</summary>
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

    /// <summary>Begins to wait for a yielded value; returns false if there is nothing to wait for.</summary>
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
