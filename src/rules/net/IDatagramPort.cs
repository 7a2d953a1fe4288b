using System.Net;

namespace Zorth.Rules.Net;

/// <summary>Sends and receives datagrams to and from one server.</summary>
public interface IDatagramPort : IDisposable
{
    /// <summary>Receives one waiting datagram and returns its length; 0 if there is none.</summary>
    int Receive(Span<byte> buffer);

    void Send(ReadOnlySpan<byte> datagram);

    /// <summary>Waits until a datagram arrives, but no longer than so many microseconds.</summary>
    void Wait(int microseconds);
}

/// <summary>Opens a port to a server.</summary>
public delegate IDatagramPort OpenPort(IPEndPoint server);
