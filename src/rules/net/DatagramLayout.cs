namespace Zorth.Rules.Net;

/// <summary>The offsets of a datagram's fields, in bytes. Datagrams of a version 2 server have no session id.</summary>
public readonly struct DatagramLayout
{
    public const int LongestDatagram = 1500;
    public const int CheckBytes = 4;

    public static readonly DatagramLayout WithSession = new(8);
    /// <summary>Without a session id.</summary>
    public static readonly DatagramLayout Short = new(4);

    /// <summary>How many bytes at the start aren't encrypted; the last four of them are the sequence word.</summary>
    public readonly int ClearBytes;

    private DatagramLayout(int clear) => ClearBytes = clear;

    public int Word => ClearBytes - 4;
    public int Opcode => ClearBytes;
    public int AckBase => ClearBytes + 2;
    public int AckWindow => ClearBytes + 6;
    public int Smallest => ClearBytes + 2 + CheckBytes;

    public int Body(bool reliable) => reliable ? ClearBytes + 10 : ClearBytes + 2;

    /// <summary>How many bytes a datagram has apart from its body.</summary>
    public int Overhead(bool reliable) => Body(reliable) + CheckBytes;
}
