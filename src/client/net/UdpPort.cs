using System.Net;
using System.Net.Sockets;
using Zorth.Rules.Net;

namespace Zorth.Client.Net;

/// <summary>Sends and receives datagrams over a socket. Those that don't come from the server are ignored.</summary>
public sealed class UdpPort : IDatagramPort
{
    private readonly Socket m_socket;
    private readonly SocketAddress m_server;
    private readonly SocketAddress m_from;

    public UdpPort(IPEndPoint server)
    {
        m_server = server.Serialize();
        m_from = new SocketAddress(server.AddressFamily);
        m_socket = new Socket(server.AddressFamily, SocketType.Dgram, ProtocolType.Udp) { Blocking = false };
        // Where the server is on this machine, no other can send here: a firewall would ask the player whether they may.
        var any = server.AddressFamily == AddressFamily.InterNetworkV6 ? IPAddress.IPv6Any : IPAddress.Any;
        m_socket.Bind(new IPEndPoint(IPAddress.IsLoopback(server.Address) ? server.Address : any, 0));
    }

    public int Receive(Span<byte> buffer)
    {
        // Not Available: that is 0 for an empty datagram too, which would then never be read and block all others.
        while (m_socket.Poll(0, SelectMode.SelectRead))
        {
            int length;
            try
            {
                length = m_socket.ReceiveFrom(buffer, SocketFlags.None, m_from);
            }
            catch (SocketException e) when (e.SocketErrorCode is SocketError.WouldBlock)
            {
                return 0;
            }
            catch (SocketException e) when (e.SocketErrorCode is SocketError.ConnectionReset or SocketError.MessageSize)
            {
                // The server wasn't there for an earlier datagram, or somebody sent one that is too long.
                continue;
            }
            if (length > 0 && m_from.Equals(m_server))
                return length;
        }
        return 0;
    }

    public void Send(ReadOnlySpan<byte> datagram) => m_socket.SendTo(datagram, SocketFlags.None, m_server);

    public void Wait(int microseconds) => m_socket.Poll(microseconds, SelectMode.SelectRead);

    public void Dispose() => m_socket.Dispose();
}
