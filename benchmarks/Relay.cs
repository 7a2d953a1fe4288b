/*
 * Passes UDP datagrams between a client and a server on loopback, losing some and delaying the
 * rest. The client speaks to the front socket, whose port is Port, and the server sees the back
 * one. A single thread receives from both, lets Throw drop a datagram or queue it with the time it
 * is due, and sends on what has come due. That thread starts in the constructor and ends in
 * Dispose.
 */
using System.Diagnostics;
using System.Net;
using System.Net.Sockets;
using Zorth.Practice;

namespace Zorth.Benchmarks;

/// <summary>Stands between one client and one server and gives both ways the same accidents, whoever speaks through it.</summary>
internal sealed class Relay : IDisposable
{
    private const double Lag = 0.03;

    private readonly Socket m_front = Open();
    private readonly Socket m_back = Open();
    private readonly EndPoint m_server;
    private readonly NetworkConditions m_conditions;
    private readonly Random m_dice;
    /// <summary>
    /// Ordered by due time, then by arrival, so datagrams due at the same tick leave in the order
    /// they came.
    /// </summary>
    private readonly PriorityQueue<(byte[] Data, bool ToServer), (long Due, int Order)> m_way = new();
    private readonly Thread m_thread;
    private EndPoint? m_client;
    private int m_order;
    private volatile bool m_closing;

    public Relay(int serverPort, NetworkConditions conditions)
    {
        m_server = new IPEndPoint(IPAddress.Loopback, serverPort);
        m_conditions = conditions;
        m_dice = new Random(conditions.Seed);
        m_thread = new Thread(Run) { IsBackground = true };
        m_thread.Start();
    }

    public int Port => ((IPEndPoint)m_front.LocalEndPoint!).Port;

    private static Socket Open()
    {
        var socket = new Socket(AddressFamily.InterNetwork, SocketType.Dgram, ProtocolType.Udp);
        socket.Bind(new IPEndPoint(IPAddress.Loopback, 0));
        return socket;
    }

    private void Run()
    {
        var buffer = new byte[65536];
        var ready = new List<Socket>();
        while (!m_closing)
        {
            ready.Clear();
            ready.Add(m_front);
            ready.Add(m_back);
            // Select leaves only the readable sockets in the list, so it is filled anew each time.
            // Its limit of 200 microseconds bounds how long a due datagram or a closing relay
            // waits when nothing arrives.
            Socket.Select(ready, null, null, 200);
            foreach (var socket in ready)
            {
                EndPoint from = new IPEndPoint(IPAddress.Any, 0);
                var length = socket.ReceiveFrom(buffer, ref from);
                // Replies go to whoever last spoke to the front socket, so the client must speak
                // first.
                if (socket == m_front)
                    m_client = from;
                Throw(buffer.AsSpan(0, length), socket == m_front);
            }
            while (m_way.TryPeek(out _, out var next) && next.Due <= Stopwatch.GetTimestamp())
            {
                var (data, toServer) = m_way.Dequeue();
                if (toServer)
                    m_back.SendTo(data, m_server);
                else if (m_client != null)
                    m_front.SendTo(data, m_client);
            }
        }
    }

    private void Throw(ReadOnlySpan<byte> data, bool toServer)
    {
        if (m_dice.NextDouble() < m_conditions.Loss)
            return;
        // With a delay of 25 ms, a datagram picked for reordering leaves after 55 ms, and those
        // that arrive within the next 30 ms without a lag overtake it.
        var delay = m_conditions.Delay + (m_dice.NextDouble() < m_conditions.Reordering ? Lag : 0);
        // The bytes are copied because the receive buffer is used again for the next datagram.
        m_way.Enqueue((data.ToArray(), toServer), (Stopwatch.GetTimestamp() + (long)(delay * Stopwatch.Frequency), m_order++));
    }

    public void Dispose()
    {
        m_closing = true;
        // The thread must be done before the sockets are disposed, or it would fail on them.
        // Whatever is still queued is dropped.
        m_thread.Join();
        m_front.Dispose();
        m_back.Dispose();
    }
}
