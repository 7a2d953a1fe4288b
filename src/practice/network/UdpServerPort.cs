using System.Net;
using System.Net.Sockets;

namespace Zorth.Practice;

/// <summary>Sends and receives datagrams on a UDP socket that only this machine can reach.</summary>
public sealed class UdpServerPort : IServerPort
{
    private readonly Socket m_socket = new(AddressFamily.InterNetwork, SocketType.Dgram, ProtocolType.Udp) { Blocking = false };

    /// <summary>Opens the socket; port 0 takes any free one.</summary>
    public UdpServerPort(int port = 0)
    {
        m_socket.Bind(new IPEndPoint(IPAddress.Loopback, port));
        EndPoint = (IPEndPoint)m_socket.LocalEndPoint!;
    }

    public IPEndPoint EndPoint { get; }

    public int Receive(Span<byte> buffer, SocketAddress from)
    {
        // Unlike Available, this also finds an empty datagram, which would stay in front of the others.
        while (m_socket.Poll(0, SelectMode.SelectRead))
        {
            try
            {
                var length = m_socket.ReceiveFrom(buffer, SocketFlags.None, from);
                if (length > 0)
                    return length;
            }
            catch (SocketException e) when (e.SocketErrorCode is SocketError.ConnectionReset or SocketError.MessageSize)
            {
                // A client has gone, or somebody sent a datagram that is too long.
            }
            catch (SocketException e) when (e.SocketErrorCode == SocketError.WouldBlock)
            {
                return 0;
            }
        }
        return 0;
    }

    public void Send(ReadOnlySpan<byte> datagram, SocketAddress to)
    {
        try
        {
            m_socket.SendTo(datagram, SocketFlags.None, to);
        }
        catch (SocketException)
        {
            // The datagram counts as lost: the link sends again what must arrive.
        }
    }

    public void Wait(int microseconds) => m_socket.Poll(microseconds, SelectMode.SelectRead);

    public void Dispose() => m_socket.Dispose();
}
