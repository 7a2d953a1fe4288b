namespace Zorth;

/// <summary>A <see cref="ZorthEvent"/> whose listeners take one value.</summary>
public sealed class ZorthEvent<T> : BaseZorthEvent
{
    private ListenerSet<Action<T>> m_listeners = new();

    public bool HasListeners => m_listeners.Any;

    public void AddListener(Action<T> listener) => m_listeners.Set(listener, true);

    public void RemoveListener(Action<T> listener) => m_listeners.Set(listener, false);

    public static ZorthEvent<T> operator +(ZorthEvent<T> e, Action<T> listener)
    {
        e.AddListener(listener);
        return e;
    }

    public static ZorthEvent<T> operator -(ZorthEvent<T> e, Action<T> listener)
    {
        e.RemoveListener(listener);
        return e;
    }

    /// <summary>Calls every listener. The first exception ends the pass and goes on to the caller; the event stays usable.</summary>
    public void Invoke(T value)
    {
        var listeners = m_listeners.Begin();
        try
        {
            while (listeners.MoveNext())
                listeners.Current(value);
        }
        finally
        {
            m_listeners.End();
        }
    }
}
