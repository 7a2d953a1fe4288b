/*
 * Keeps three groups of listeners and raises them in order: calls bound to components, then the
 * permanent ones, then those added in code. Exceptions from them are caught and logged, so later
 * groups still run. Listeners may add or remove others meanwhile, because the change then goes to
 * a fresh copy of the list.
 */
namespace Zorth.Engine;

/// <summary>An event of a widget, to which templates and code can add listeners. <see cref="RemoveAll"/> affects only those added in code.</summary>
public class UiEvent : ICopied
{
    private readonly List<BoundCall> m_bound = [];
    private List<Delegate>? m_added;
    private Action? m_always;
    private int m_raising;

    internal void Bind(BoundCall call) => m_bound.Add(call);

    public void Add(Action listener) => AddListener(listener);

    public void Remove(Action listener) => RemoveListener(listener);

    /// <summary>Adds a listener that <see cref="RemoveAll"/> keeps, for parts of the widget itself such as its sound.</summary>
    public void AddForGood(Action listener) => m_always += listener;

    private protected void AddListener(Delegate listener)
    {
        CopyIfRaising();
        (m_added ??= []).Add(listener);
    }

    private protected void RemoveListener(Delegate listener)
    {
        CopyIfRaising();
        m_added?.Remove(listener);
    }

    /// <summary>Removes all listeners that were added by <see cref="Add"/>.</summary>
    public void RemoveAll()
    {
        CopyIfRaising();
        m_added?.Clear();
    }

    /// <summary>
    /// Raise keeps looping over the old list, so a change takes effect at the next raise: if
    /// listener A removes B, B still runs this time.
    /// </summary>
    private void CopyIfRaising()
    {
        if (m_raising > 0 && m_added != null)
            m_added = [.. m_added];
    }

    /// <summary>
    /// Listeners from AddForGood don't count here.
    /// </summary>
    public bool HasListeners => m_bound.Count > 0 || m_added is { Count: > 0 };

    public void Invoke() => Raise<object?>(null);

    private protected void Raise<T>(T value)
    {
        foreach (var call in m_bound)
            Guard(call.Target, () => call.Invoke(value));
        if (m_always != null)
            Guard(this, m_always);
        if (m_added is not { Count: > 0 } added)
            return;
        // A count, since a listener may raise the same event again: the inner raise goes from 2
        // back to 1, and the outer loop stays protected.
        m_raising++;
        for (var i = 0; i < added.Count; i++)
        {
            var listener = added[i];
            try
            {
                if (listener is Action plain)
                    plain();
                else
                    ((Action<T>)listener)(value);
            }
            catch (Exception e)
            {
                Log.Exception(e, listener.Target);
            }
        }
        m_raising--;
    }

    private static void Guard(object where, Action call)
    {
        try { call(); }
        catch (Exception e) { Log.Exception(e, where); }
    }

    object ICopied.Copy(Func<object?, object?> map)
    {
        // GetType makes the copy the same derived type. Only bound calls are carried over, each
        // aimed at the mapped component.
        var copy = (UiEvent)Activator.CreateInstance(GetType())!;
        foreach (var call in m_bound)
            copy.m_bound.Add(call with { Target = (Component)map(call.Target)! });
        return copy;
    }
}
