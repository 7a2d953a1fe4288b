namespace Zorth.Rules.Net;

/// <summary>A message that comes in segments.</summary>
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

    /// <summary>True when this segment completes the message.</summary>
    public bool Add(byte[] segment, uint remaining)
    {
        // The announced length counts as much as the bytes: a message that can't end well is given up at once.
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
