namespace Zorth.Rules.Net;

/// <summary>A datagram that is being built or waits for its acknowledgement, not yet encrypted.</summary>
public sealed class MessageBuffer
{
    public readonly byte[] Data = new byte[DatagramLayout.LongestDatagram];

    /// <summary>The length of the whole datagram, with its check value.</summary>
    public int Length;

    public long FirstSentAt;
    public long SentAt;

    /// <summary>How often it has been resent, which lengthens the next wait. Acknowledgements of later datagrams lower it.</summary>
    public int Backoff;
}
