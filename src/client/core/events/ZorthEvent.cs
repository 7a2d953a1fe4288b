namespace Zorth;

/// <summary>
/// The notification between controllers and screens. Listeners may add and remove listeners, themselves included, while they are called:
/// such changes count from the next outermost <see cref="Invoke"/> on. For the main thread only.
/// </summary>
public sealed class ZorthEvent : BaseZorthEvent
{
    private ListenerSet<Action> m_listeners = new();

    public bool HasListeners => m_listeners.Any;

    public void AddListener(Action listener) => m_listeners.Set(listener, true);

    public void RemoveListener(Action listener) => m_listeners.Set(listener, false);

    public static ZorthEvent operator +(ZorthEvent e, Action listener)
    {
        e.AddListener(listener);
        return e;
    }

    public static ZorthEvent operator -(ZorthEvent e, Action listener)
    {
        e.RemoveListener(listener);
        return e;
    }

    /// <summary>Calls every listener. The first exception ends the pass and goes on to the caller; the event stays usable.</summary>
    public void Invoke()
    {
        var listeners = m_listeners.Begin();
        try
        {
            while (listeners.MoveNext())
                listeners.Current();
        }
        finally
        {
            m_listeners.End();
        }
    }
}
