using System.Net;

namespace Zorth.Rules.Net;

/// <summary>The client's way to the network: datagrams to and from one server.</summary>
public interface IDatagramPort : IDisposable
{
    /// <summary>Takes one waiting datagram; 0 when there is none.</summary>
    int Receive(Span<byte> buffer);

    void Send(ReadOnlySpan<byte> datagram);

    /// <summary>Waits for a datagram, but not longer than this.</summary>
    void Wait(int microseconds);
}

/// <summary>Opens the way to a server.</summary>
public delegate IDatagramPort OpenPort(IPEndPoint server);
