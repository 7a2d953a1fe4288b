namespace Zorth.Rules.Net;

/// <summary>The sequence numbers of one direction of a channel.</summary>
public sealed class State
{
    /// <summary>When sending, the newest number used; when receiving, the last one delivered. On unreliable channels the newest frame.</summary>
    public uint LowSequence;

    /// <summary>How often the number has started again at 0.</summary>
    public uint Epoch;

    /// <summary>How many further datagrams were sent with the newest number.</summary>
    public uint AckCounter;

    /// <summary>
    /// One bit a datagram. When sending, those that wait for an acknowledgement, with the newest as bit 31. When receiving, bit j is set if
    /// the datagram j + 1 after the last delivered one has come.
    /// </summary>
    public uint Window;

    public uint FullSequence => LowSequence | Epoch << 21;

    internal void Restart(uint fullSequence)
    {
        LowSequence = fullSequence & Sequence.SeqMask;
        Epoch = fullSequence >> 21;
        AckCounter = Window = 0;
    }
}
