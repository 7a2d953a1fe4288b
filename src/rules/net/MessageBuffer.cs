namespace Zorth.Rules.Net;

/// <summary>A datagram that is being built or waits for its acknowledgement, not yet encrypted.</summary>
public sealed class MessageBuffer
{
    public readonly byte[] Data = new byte[DatagramLayout.LongestDatagram];

    /// <summary>The whole datagram, its check value included.</summary>
    public int Length;

    public long FirstSentAt;
    public long SentAt;

    /// <summary>Resends so far, lowered by acknowledgements of later datagrams.</summary>
    public int Backoff;
}
