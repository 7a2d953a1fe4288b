using System.Net;

namespace Zorth.Practice;

/// <summary>Sends and receives datagrams for the server, from and to any number of clients.</summary>
public interface IServerPort : IDisposable
{
    IPEndPoint EndPoint { get; }

    /// <summary>Reads one datagram and its sender's address; returns its length, or 0 if none waits.</summary>
    int Receive(Span<byte> buffer, SocketAddress from);

    void Send(ReadOnlySpan<byte> datagram, SocketAddress to);

    /// <summary>Waits until a datagram arrives, or this time has passed.</summary>
    void Wait(int microseconds);
}
