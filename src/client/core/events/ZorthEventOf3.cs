namespace Zorth;

/// <summary>A <see cref="ZorthEvent"/> whose listeners take three values.</summary>
public sealed class ZorthEvent<T1, T2, T3> : BaseZorthEvent
{
    private ListenerSet<Action<T1, T2, T3>> m_listeners = new();

    public bool HasListeners => m_listeners.Any;

    public void AddListener(Action<T1, T2, T3> listener) => m_listeners.Set(listener, true);

    public void RemoveListener(Action<T1, T2, T3> listener) => m_listeners.Set(listener, false);

    public static ZorthEvent<T1, T2, T3> operator +(ZorthEvent<T1, T2, T3> e, Action<T1, T2, T3> listener)
    {
        e.AddListener(listener);
        return e;
    }

    public static ZorthEvent<T1, T2, T3> operator -(ZorthEvent<T1, T2, T3> e, Action<T1, T2, T3> listener)
    {
        e.RemoveListener(listener);
        return e;
    }

    /// <summary>Calls every listener. The first exception ends the pass and goes on to the caller; the event stays usable.</summary>
    public void Invoke(T1 first, T2 second, T3 third)
    {
        var listeners = m_listeners.Begin();
        try
        {
            while (listeners.MoveNext())
                listeners.Current(first, second, third);
        }
        finally
        {
            m_listeners.End();
        }
    }
}
