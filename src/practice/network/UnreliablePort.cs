/*
 * Puts two queues in front of another port, one for each direction, each ordered by the time at
 * which a datagram is due. Enqueue fills both and draws by chance whether a datagram is dropped,
 * doubled or held back longer. No timer empties them: due outgoing datagrams leave during a call
 * of Send or Receive, so the owner must keep calling Receive even when it has nothing to send.
 * Receive first empties the inner port, then hands out at most one due datagram.
 */
using System.Net;
using Zorth.Rules.Net;

namespace Zorth.Practice;

/// <summary>Simulates a bad network on top of another port: datagrams in both directions are lost, delayed, reordered and duplicated.</summary>
public sealed class UnreliablePort(IServerPort inner, NetworkConditions conditions, TimeProvider clock) : IServerPort
{
    /// <summary>Seconds by which a reordered datagram is delayed.</summary>
    private const double ReorderingDelay = 0.03;

    private readonly Random m_random = new(conditions.Seed);
    private readonly PriorityQueue<(byte[] Data, SocketAddress Peer), (long Due, int Order)> m_incoming = new();
    private readonly PriorityQueue<(byte[] Data, SocketAddress Peer), (long Due, int Order)> m_outgoing = new();
    private readonly byte[] m_buffer = new byte[DatagramLayout.LongestDatagram];
    private readonly SocketAddress m_from = inner.EndPoint.Serialize();
    /// <summary>
    /// Shared by both queues. It breaks ties between equal due times, because PriorityQueue itself
    /// doesn't keep the order of equal priorities.
    /// </summary>
    private int m_count;

    public IPEndPoint EndPoint => inner.EndPoint;

    /// <summary>Queues a datagram for delivery, unless it gets lost.</summary>
    private void Enqueue(PriorityQueue<(byte[], SocketAddress), (long, int)> queue, ReadOnlySpan<byte> datagram, SocketAddress peer)
    {
        if (m_random.NextDouble() < conditions.Loss)
            return;
        var copies = m_random.NextDouble() < conditions.Duplication ? 2 : 1;
        for (var i = 0; i < copies; i++)
        {
            // Drawn for each copy, so one of two duplicates can arrive 0.03 seconds after the
            // other.
            var delay = conditions.Delay + (m_random.NextDouble() < conditions.Reordering ? ReorderingDelay : 0);
            // Data and address are copied because Receive reuses its buffer and address for the
            // next datagram. With a delay of 0.05 and 10,000,000 ticks a second, the datagram is
            // due 500,000 ticks from now, or 800,000 if reordered.
            queue.Enqueue((datagram.ToArray(), Copy(peer)), (clock.GetTimestamp() + (long)(delay * clock.TimestampFrequency), m_count++));
        }
    }

    private static SocketAddress Copy(SocketAddress address)
    {
        var copy = new SocketAddress(address.Family, address.Size);
        address.Buffer.CopyTo(copy.Buffer);
        return copy;
    }

    private bool IsDue(PriorityQueue<(byte[], SocketAddress), (long Due, int Order)> queue) =>
        queue.TryPeek(out _, out var next) && next.Due <= clock.GetTimestamp();

    private void SendDue()
    {
        while (IsDue(m_outgoing))
        {
            var (data, peer) = m_outgoing.Dequeue();
            inner.Send(data, peer);
        }
    }

    public int Receive(Span<byte> buffer, SocketAddress from)
    {
        SendDue();
        for (int length; (length = inner.Receive(m_buffer, m_from)) > 0;)
            Enqueue(m_incoming, m_buffer.AsSpan(0, length), m_from);
        if (!IsDue(m_incoming))
            return 0;
        var (data, peer) = m_incoming.Dequeue();
        peer.Buffer.CopyTo(from.Buffer);
        data.CopyTo(buffer);
        return data.Length;
    }

    public void Send(ReadOnlySpan<byte> datagram, SocketAddress to)
    {
        Enqueue(m_outgoing, datagram, to);
        SendDue();
    }

    // A delayed datagram may be due before a new one arrives.
    public void Wait(int microseconds) => inner.Wait(Math.Min(microseconds, 1000));

    public void Dispose() => inner.Dispose();
}
