using System.Net;

namespace Zorth.Practice;

/// <summary>The server's way to the network: datagrams from and to many clients.</summary>
public interface IServerPort : IDisposable
{
    IPEndPoint EndPoint { get; }

    /// <summary>Takes one waiting datagram and writes down who sent it; 0 when there is none.</summary>
    int Receive(Span<byte> buffer, SocketAddress from);

    void Send(ReadOnlySpan<byte> datagram, SocketAddress to);

    /// <summary>Waits for a datagram, but not longer than this.</summary>
    void Wait(int microseconds);
}
