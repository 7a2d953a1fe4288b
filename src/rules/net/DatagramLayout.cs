namespace Zorth.Rules.Net;

/// <summary>Where the fields of a datagram lie. Datagrams of a version 2 server lack the session id.</summary>
public readonly struct DatagramLayout
{
    public const int LongestDatagram = 1500;
    public const int CheckBytes = 4;

    public static readonly DatagramLayout WithSession = new(8);
    public static readonly DatagramLayout Short = new(4);

    /// <summary>Bytes in the clear, the sequence word last.</summary>
    public readonly int Clear;

    private DatagramLayout(int clear) => Clear = clear;

    public int Word => Clear - 4;
    public int Opcode => Clear;
    public int AckBase => Clear + 2;
    public int AckWindow => Clear + 6;
    public int Smallest => Clear + 2 + CheckBytes;

    public int Body(bool reliable) => reliable ? Clear + 10 : Clear + 2;

    /// <summary>Bytes of a datagram beside its body.</summary>
    public int Overhead(bool reliable) => Body(reliable) + CheckBytes;
}
