namespace Zorth.Rules.Net;

/// <summary>Remembers the latest datagrams of an unreliable channel, to recognise repeated ones.</summary>
internal sealed class SeenDatagrams
{
    private const int Kept = 4096;

    private readonly HashSet<ulong> m_seen = new(Kept);
    private readonly ulong[] m_order = new ulong[Kept];
    private int m_next;
    private uint m_forgotten;

    /// <summary>Returns true if a datagram is new; false for a repeated one, and for one so old that it may have been forgotten.</summary>
    public bool Add(uint frame, uint word)
    {
        var key = (ulong)frame << 32 | word;
        if (frame < m_forgotten || !m_seen.Add(key))
            return false;
        if (m_seen.Count > Kept)
        {
            m_seen.Remove(m_order[m_next]);
            m_forgotten = Math.Max(m_forgotten, (uint)(m_order[m_next] >> 32) + 1);
        }
        m_order[m_next] = key;
        m_next = (m_next + 1) % Kept;
        return true;
    }
}
