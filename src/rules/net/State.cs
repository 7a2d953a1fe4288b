namespace Zorth.Rules.Net;

/// <summary>Where one direction of a channel stands.</summary>
public sealed class State
{
    /// <summary>The newest number given out, or the last one delivered; the newest frame on unreliable channels.</summary>
    public uint LowSequence;

    /// <summary>How often the number wrapped.</summary>
    public uint Epoch;

    /// <summary>Datagrams sent under the newest number after its first.</summary>
    public uint AckCounter;

    /// <summary>Sending: bit 31 is the newest datagram without an acknowledgement. Receiving: bit j is the datagram j + 1 after the last delivered one.</summary>
    public uint Window;

    public uint FullSequence => LowSequence | Epoch << 21;

    internal void Restart(uint fullSequence)
    {
        LowSequence = fullSequence & Sequence.SeqMask;
        Epoch = fullSequence >> 21;
        AckCounter = Window = 0;
    }
}
