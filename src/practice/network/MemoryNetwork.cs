using System.Collections.Concurrent;
using System.Net;
using Zorth.Rules.Net;

namespace Zorth.Practice;

/// <summary>Connects clients and server within the process, for sessions in simulated time. Datagrams arrive at once, and none is lost.</summary>
public sealed class MemoryNetwork : IServerPort
{
    private readonly ConcurrentQueue<(byte[] Data, SocketAddress From)> m_toServer = new();
    private readonly ConcurrentDictionary<SocketAddress, ConcurrentQueue<byte[]>> m_toClients = new();
    private int m_clientCount;
    private volatile bool m_isDisposed;

    public IPEndPoint EndPoint { get; } = new(IPAddress.Loopback, 1);

    /// <summary>Called with every datagram before it is delivered, and whether it goes to the server. It may change the datagram, or drop it by returning false.</summary>
    public Func<byte[], bool, bool>? Filter { get; set; }

    /// <summary>Opens a port for a new client.</summary>
    public IDatagramPort Open(IPEndPoint server)
    {
        var address = new IPEndPoint(IPAddress.Loopback, 1024 + Interlocked.Increment(ref m_clientCount)).Serialize();
        return new ClientPort(this, address, m_toClients[address] = new ConcurrentQueue<byte[]>());
    }

    public int Receive(Span<byte> buffer, SocketAddress from)
    {
        if (!m_toServer.TryDequeue(out var next))
            return 0;
        next.From.Buffer.CopyTo(from.Buffer);
        next.Data.CopyTo(buffer);
        return next.Data.Length;
    }

    public void Send(ReadOnlySpan<byte> datagram, SocketAddress to)
    {
        // As a socket does, so that tests find what is sent too late.
        ObjectDisposedException.ThrowIf(m_isDisposed, this);
        var data = datagram.ToArray();
        if (Filter?.Invoke(data, false) != false && m_toClients.TryGetValue(to, out var client))
            client.Enqueue(data);
    }

    public void Wait(int microseconds)
    {
        if (m_toServer.IsEmpty)
            Thread.Sleep(1);
    }

    public void Dispose()
    {
        m_isDisposed = true;
        m_toClients.Clear();
    }

    private sealed class ClientPort(MemoryNetwork network, SocketAddress address, ConcurrentQueue<byte[]> incoming) : IDatagramPort
    {
        public int Receive(Span<byte> buffer)
        {
            if (!incoming.TryDequeue(out var data))
                return 0;
            data.CopyTo(buffer);
            return data.Length;
        }

        public void Send(ReadOnlySpan<byte> datagram)
        {
            var data = datagram.ToArray();
            if (network.Filter?.Invoke(data, true) != false)
                network.m_toServer.Enqueue((data, address));
        }

        public void Wait(int microseconds)
        {
            if (incoming.IsEmpty)
                Thread.Sleep(1);
        }

        public void Dispose() => network.m_toClients.TryRemove(address, out _);
    }
}
