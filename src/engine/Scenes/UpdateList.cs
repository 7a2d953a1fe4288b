namespace Zorth.Engine;

/// <summary>The behaviours that are called in one stage of a frame, sorted by [UpdateOrder] and then by the order in which they were activated.</summary>
internal sealed class UpdateList(int mark, Func<TypeFacts, bool> wants)
{
    private static readonly Comparison<Entry> s_byKey = (a, b) => a.Order != b.Order ? a.Order.CompareTo(b.Order) : a.Wake.CompareTo(b.Wake);

    private Entry[] m_entries = new Entry[256];
    private int m_count;
    private readonly List<Entry> m_new = [];
    private bool m_hasRemoved;

    private record struct Entry(Behaviour? Who, int Order, int Wake);

    public bool Wants(TypeFacts facts) => wants(facts);

    public void Add(Behaviour behaviour, int order)
    {
        if ((behaviour.ListMarks & mark) != 0)
            return;
        behaviour.ListMarks |= mark;
        m_new.Add(new Entry(behaviour, order, behaviour.WakeIndex));
    }

    /// <summary>Removes behaviours that have been switched off and adds those that have been switched on.</summary>
    public void ApplyChanges()
    {
        if (m_hasRemoved)
        {
            var kept = 0;
            for (var i = 0; i < m_count; i++)
            {
                var behaviour = m_entries[i].Who!;
                if (behaviour.OnEnableCalled)
                    m_entries[kept++] = m_entries[i];
                else
                    behaviour.ListMarks &= ~mark;
            }
            Array.Clear(m_entries, kept, m_count - kept);
            m_count = kept;
            m_hasRemoved = false;
        }
        if (m_new.Count == 0)
            return;
        m_new.Sort(s_byKey);
        if (m_entries.Length < m_count + m_new.Count)
            Array.Resize(ref m_entries, Math.Max(m_entries.Length * 2, m_count + m_new.Count));
        var old = m_count - 1;
        var add = m_new.Count - 1;
        for (var to = m_count + m_new.Count - 1; add >= 0; to--)
            m_entries[to] = old >= 0 && s_byKey(m_entries[old], m_new[add]) > 0 ? m_entries[old--] : m_new[add--];
        m_count += m_new.Count;
        foreach (var entry in m_new)
            m_hasRemoved |= !entry.Who!.OnEnableCalled;
        m_new.Clear();
    }

    public void MarkRemoved() => m_hasRemoved = true;

    /// <summary>Calls all behaviours whose order is in a range.</summary>
    /// <param name="newcomersWait">Whether to skip behaviours that were activated in this frame.</param>
    public void Run(Action<Behaviour> call, int from, int to, bool newcomersWait)
    {
        ApplyChanges();
        for (var i = 0; i < m_count; i++)
        {
            ref readonly var entry = ref m_entries[i];
            if (entry.Order < from)
                continue;
            if (entry.Order > to)
                break;
            var behaviour = entry.Who!;
            if (!behaviour.OnEnableCalled || behaviour.Doomed || !behaviour.Started || newcomersWait && behaviour.FirstUpdateFrame > GameTime.Frame)
                continue;
            try { call(behaviour); }
            catch (Exception e) { Log.Exception(e, behaviour); }
        }
    }

    public void Reset()
    {
        Array.Clear(m_entries);
        m_count = 0;
        m_new.Clear();
        m_hasRemoved = false;
    }
}

