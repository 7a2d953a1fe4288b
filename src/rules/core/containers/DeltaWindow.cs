namespace Zorth;

/// <summary>
/// The latest samples of one input value over a window of fixed size, newest first. Repeats of the newest are counted, not stored,
/// and the oldest stored sample stands for all older ones. This compact form travels to the server.
/// </summary>
public sealed class DeltaWindow<T>
{
    private readonly T[] m_storage;
    private int m_storedCount;
    private int m_offset;

    public DeltaWindow(int windowSize, T initialSample)
    {
        ArgumentOutOfRangeException.ThrowIfLessThan(windowSize, 1);
        m_storage = new T[windowSize];
        m_storage[0] = initialSample;
        m_storedCount = 1;
    }

    public T Latest => m_storage[0];

    /// <summary>How often the newest sample came again after the first time.</summary>
    public int Offset => m_offset;

    public int WindowSize => m_storage.Length;

    /// <summary>The stored samples, newest first; later pushes change what it shows.</summary>
    public ReadOnlySpan<T> Data => m_storage.AsSpan(0, m_storedCount);

    public IEnumerable<T> DataRange
    {
        get
        {
            for (var i = 0; i < m_storedCount; i++)
                yield return m_storage[i];
        }
    }

    public void Push(T value)
    {
        if (m_storedCount + m_offset == m_storage.Length)
            DropOldest();
        if (Same(value, m_storage[0]))
        {
            if (m_storedCount >= 2)
                m_offset = Math.Min(m_offset + 1, m_storage.Length - 1);
            return;
        }
        // The counted repeats become stored samples.
        Array.Copy(m_storage, 0, m_storage, m_offset + 1, m_storedCount);
        m_storage.AsSpan(1, m_offset).Fill(m_storage[m_offset + 1]);
        m_storage[0] = value;
        m_storedCount += m_offset + 1;
        m_offset = 0;
    }

    private void DropOldest()
    {
        if (m_storedCount == 1)
            throw new InvalidOperationException("Cannot drop last value from DeltaWindow");
        m_storedCount--;
        while (m_storedCount > 1 && Same(m_storage[m_storedCount - 1], m_storage[m_storedCount - 2]))
            m_storedCount--;
        if (m_storedCount == 1)
            m_offset = 0;
    }

    /// <summary>All samples of the window, newest first, repeats included.</summary>
    public T[] ReconstructFullWindow()
    {
        var window = new T[m_storage.Length];
        window.AsSpan(0, m_offset).Fill(m_storage[0]);
        Data.CopyTo(window.AsSpan(m_offset));
        window.AsSpan(m_offset + m_storedCount).Fill(m_storage[m_storedCount - 1]);
        return window;
    }

    private static bool Same(T a, T b) => EqualityComparer<T>.Default.Equals(a, b);
}
