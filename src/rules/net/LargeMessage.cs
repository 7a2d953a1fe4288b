namespace Zorth.Rules.Net;

/// <summary>A large message that is put together from its segments.</summary>
internal sealed class LargeMessage
{
    public const int Largest = 262144;

    private long m_expected;

    public byte[] Data { get; } = new byte[Largest];

    public ushort Opcode { get; private set; }

    public int Length { get; private set; }

    public bool IsOpen { get; private set; }

    public void Begin(ushort opcode, long length)
    {
        Opcode = opcode;
        Length = 0;
        m_expected = length;
        IsOpen = true;
    }

    /// <summary>Adds a segment; returns true if that completes the message.</summary>
    public bool Add(byte[] segment, uint remaining)
    {
        // Also checks the announced length, so that a message that will be too large is given up with its first segment.
        if (m_expected > Largest || segment.Length > m_expected)
        {
            Trace.TraceError("Large packet exceeds its buffer; given up");
            IsOpen = false;
            return false;
        }
        segment.CopyTo(Data, Length);
        Length += segment.Length;
        m_expected -= segment.Length;
        if (m_expected != remaining)
            Trace.TraceError("Got large packet segment with inconsistent remaining bytes");
        IsOpen = m_expected > 0;
        return !IsOpen;
    }
}
