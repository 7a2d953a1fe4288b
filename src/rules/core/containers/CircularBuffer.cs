using System.Collections;

namespace Zorth;

/// <summary>Keeps the latest entries of a history, the oldest first. Adding to a full buffer drops the oldest.</summary>
public sealed class CircularBuffer<T> : IEnumerable<T>
{
    private readonly T[] m_buf;
    private int m_start;
    private int m_count;

    public CircularBuffer(int capacity)
    {
        ArgumentOutOfRangeException.ThrowIfLessThan(capacity, 1);
        m_buf = new T[capacity];
    }

    public int Count => m_count;

    public int Capacity => m_buf.Length;

    /// <summary>From the oldest, or with a negative index from the newest: -1 is the newest.</summary>
    public T this[int i] => m_buf[Position(i)];

    /// <summary>A reference to an entry, so that it can be changed in place; the index counts as in the indexer.</summary>
    public ref T At(int i) => ref m_buf[Position(i)];

    private int Position(int i)
    {
        if (i < 0)
            i += m_count;
        ArgumentOutOfRangeException.ThrowIfNegative(i);
        ArgumentOutOfRangeException.ThrowIfGreaterThanOrEqual(i, m_count);
        var p = m_start + i;
        return p >= m_buf.Length ? p - m_buf.Length : p;
    }

    public void Add(T value)
    {
        if (m_count == m_buf.Length)
        {
            m_buf[m_start] = value;
            if (++m_start == m_buf.Length)
                m_start = 0;
        }
        else
        {
            m_buf[m_start + m_count++] = value;
        }
    }

    public void AddRange(IEnumerable<T> range)
    {
        foreach (var value in range)
            Add(value);
    }

    public void Clear()
    {
        m_start = 0;
        m_count = 0;
    }

    /// <summary>The index of the first entry for which the test is false, by binary search; all entries before it must pass and none after it. Count if all pass.</summary>
    public int LowerBound(Func<T, bool> isBefore)
    {
        if (m_count == 0)
            return 0;
        var (b, e) = (0, m_count);
        while (e - b > 1)
        {
            var m = b + (e - b) / 2;
            if (isBefore(this[m]))
                b = m;
            else
                e = m;
        }
        return isBefore(this[b]) ? e : b;
    }

    /// <summary>The index of the first entry that is not less than the given one; Count if there is none. The entries must be sorted.</summary>
    public int LowerBound(T elem, IComparer<T> comp)
    {
        if (m_count == 0)
            return 0;
        var (b, e) = (0, m_count);
        while (e - b > 1)
        {
            var m = b + (e - b) / 2;
            if (comp.Compare(elem, this[m]) > 0)
                b = m;
            else
                e = m;
        }
        return comp.Compare(elem, this[b]) > 0 ? e : b;
    }

    /// <summary>The index of the first entry that is not less than a key that compares itself with entries, such as a time; Count if there is none.</summary>
    public int LowerBound<TKey>(TKey elem) where TKey : IComparable<T>
    {
        if (m_count == 0)
            return 0;
        var (b, e) = (0, m_count);
        while (e - b > 1)
        {
            var m = b + (e - b) / 2;
            if (elem.CompareTo(this[m]) > 0)
                b = m;
            else
                e = m;
        }
        return elem.CompareTo(this[b]) > 0 ? e : b;
    }

    public Enumerator GetEnumerator() => new(this);

    IEnumerator<T> IEnumerable<T>.GetEnumerator() => GetEnumerator();

    IEnumerator IEnumerable.GetEnumerator() => GetEnumerator();

    public struct Enumerator(CircularBuffer<T> buffer) : IEnumerator<T>
    {
        private int m_next;

        public T Current { get; private set; } = default!;

        readonly object? IEnumerator.Current => Current;

        public bool MoveNext()
        {
            if (m_next >= buffer.m_count)
                return false;
            Current = buffer[m_next++];
            return true;
        }

        public readonly void Reset() => throw new NotSupportedException();

        public readonly void Dispose() { }
    }
}
