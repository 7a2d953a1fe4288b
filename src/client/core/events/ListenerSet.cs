namespace Zorth;

/// <summary>
/// The listeners of one event. While they are being called, adds and removes are held back;
/// the end of the outermost pass applies them in the order in which they were asked for.
/// </summary>
internal struct ListenerSet<TListener>() where TListener : Delegate
{
    // A hash set without a gap iterates in the order of adding; a newcomer takes the place vacated last.
    private readonly HashSet<TListener> m_listeners = [];
    private List<Change>? m_changes;
    private int m_invoking;

    private readonly record struct Change(TListener Action, bool Addition);

    public readonly bool Any => m_listeners.Count > 0;

    /// <summary>Adds a listener, or removes it if <paramref name="addition"/> is false.</summary>
    public void Set(TListener listener, bool addition)
    {
        if (m_invoking != 0)
            (m_changes ??= []).Add(new Change(listener, addition));
        else if (addition)
            m_listeners.Add(listener);
        else
            m_listeners.Remove(listener);
    }

    /// <summary>Begins to call the listeners; <see cref="End"/> must follow.</summary>
    public HashSet<TListener>.Enumerator Begin()
    {
        m_invoking++;
        return m_listeners.GetEnumerator();
    }

    public void End()
    {
        if (--m_invoking != 0 || m_changes is not { Count: > 0 } changes)
            return;
        foreach (var (action, addition) in changes)
        {
            if (addition)
                m_listeners.Add(action);
            else
                m_listeners.Remove(action);
        }
        changes.Clear();
    }
}
