/*
 * Simulates round trips under 16 pairs of loss and delay and prints a row for each. Every Way has
 * its own clock and memory network, and one loop in Measure plays both ends: it sends what is due,
 * lets the server's link echo it, runs the client, then advances the clock. Way also stands as the
 * port of both ends, so that it can count the bytes before it passes datagrams on. Run pools the
 * times of all the ways of a row before it takes the figures.
 */
using System.Net;
using Zorth.Client.Net;
using Zorth.Engine;
using Zorth.Practice;
using Zorth.Proto;
using Zorth.Rules.Net;
using ChannelId = Zorth.Proto.Channel.Semantic;

namespace Zorth.Benchmarks;

/// <summary>
/// What a bad way costs our transport, over many ways of each kind: in made-up time, so it tells the same on any machine.
/// Each end works when its thread would, which is when a datagram comes or its wait is over.
/// </summary>
internal static class LossReport
{
    private const int Ways = 60, Messages = 200, Early = 30;
    private const double Step = 0.0005, Pause = 1 / 30.0;

    public static void Run()
    {
        Console.WriteLine($"Milliseconds of a round trip in made-up time, 30 messages a second, over {Ways} ways of each kind");
        Console.WriteLine(" loss delay |    mean    95 %  longest | bytes a message, both ways");
        foreach (var loss in (double[])[0, 0.01, 0.05, 0.2])
        {
            foreach (var delay in (double[])[0, 0.025, 0.05, 0.1])
            {
                // The seed is the number of the way, 1 to 60, and ways share no state, so running
                // them in parallel changes no result. Their order doesn't matter either, as the
                // times are sorted next.
                var ways = Enumerable.Range(1, Ways).AsParallel().Select(seed => new Way(new NetworkConditions { Loss = loss, Delay = delay, Seed = seed }).Measure()).ToList();
                var times = ways.SelectMany(w => w.Times).Order().ToList();
                // 60 ways of 200 messages give 12000 times, so the 95 % column reads index 11400
                // and the longest is the last.
                Console.WriteLine($"{loss,5:P0} {delay * 1000,5:0} |{times.Average(),8:0.0} {times[(int)(times.Count * 0.95)],7:0} {times[^1],8:0} |{(double)ways.Sum(w => w.Bytes) / times.Count,8:0}");
            }
        }
        Console.WriteLine();
    }

    private sealed class Way(NetworkConditions conditions) : IServerPort, IDatagramPort
    {
        private const int Headers = 28;

        private readonly MadeUpTime m_clock = new();
        private readonly MemoryNetwork m_net = new();
        private readonly List<double> m_times = [];
        private IServerPort m_server = null!;
        private IDatagramPort m_client = null!;
        private TimeSpan m_clientWaits, m_serverWaits;
        private bool m_hasCome;
        private long m_bytes;

        private TimeSpan Now => m_clock.GetElapsedTime(0);

        public (List<double> Times, long Bytes) Measure()
        {
            m_server = new UnreliablePort(m_net, conditions, m_clock);
            m_net.Filter = (data, toServer) =>
            {
                // Notes that something is bound for the client, which ends its wait in the loop
                // below. Returning true lets the datagram through: losses come from the conditions
                // given to UnreliablePort, not from here.
                m_hasCome |= !toServer;
                return true;
            };
            var keys = SessionKeys.Make(1, 2);
            var client = new RTC(false, m_clock, server =>
            {
                m_client = m_net.Open(server);
                return this;
            });
            // The first eight bytes of a message hold the ticks at which it was sent, so the echo
            // alone is enough to tell the round trip.
            client.AddListener<DebugGarbage>(message => m_times.Add((Now - new TimeSpan(BitConverter.ToInt64(message.Data))).TotalMilliseconds));
            client.BeginConnect(1, keys.ClientSecret, keys.ServerSecret, m_net.EndPoint, 2, true);
            var (from, buffer) = (EndPoint.Serialize(), new byte[DatagramLayout.LongestDatagram]);
            ClientLink? link = null;
            // The first messages teach both how long the way is.
            for (var sent = 0; m_times.Count < Early + Messages; m_clock.Advance(Step))
            {
                // Message n is due at n/30 s, whether or not earlier echoes have come: number 30
                // goes at 1 s.
                if (sent < Early + Messages && Now.TotalSeconds >= sent * Pause)
                {
                    // Bytes of the handshake and of the first 30 messages are dropped here, to
                    // match the times cut off at the end.
                    if (sent == Early)
                        m_bytes = 0;
                    var message = new byte[32];
                    BitConverter.TryWriteBytes(message, Now.Ticks);
                    client.Send(new DebugGarbage { Data = message }, ChannelId.Control);
                    sent++;
                }
                // The server works if its 5 ms are over or if a datagram came. The inner loop
                // empties the port first, so one update follows all that has arrived.
                var isWoken = Now >= m_serverWaits;
                for (int length; (length = Receive(buffer, from)) > 0; isWoken = true)
                {
                    // The link is made at the first datagram, when the sender's address is known.
                    link ??= new ClientLink(keys, this, from, m_clock, (message, _) =>
                    {
                        if (message is DebugGarbage)
                            link!.Send(message, ChannelId.Control);
                    });
                    link.Receive(buffer, length, from);
                }
                if (isWoken && link != null)
                {
                    link.Update();
                    m_serverWaits = Now + TimeSpan.FromMilliseconds(5);
                }
                // The client sleeps on, but the loop still advances the clock by its 0.5 ms.
                if (!m_hasCome && Now < m_clientWaits)
                    continue;
                m_hasCome = false;
                client.Update();
                client.RunDispatch();
                client.WaitForDatagram();
            }
            return (m_times[Early..], m_bytes);
        }

        public IPEndPoint EndPoint => m_net.EndPoint;

        public int Receive(Span<byte> buffer, SocketAddress from) => m_server.Receive(buffer, from);

        public void Send(ReadOnlySpan<byte> datagram, SocketAddress to)
        {
            m_bytes += datagram.Length + Headers;
            m_server.Send(datagram, to);
        }

        public int Receive(Span<byte> buffer) => m_client.Receive(buffer);

        public void Send(ReadOnlySpan<byte> datagram)
        {
            m_bytes += datagram.Length + Headers;
            m_client.Send(datagram);
        }

        /// <summary>Only the client waits here; nothing sleeps in made-up time.</summary>
        public void Wait(int microseconds) => m_clientWaits = Now + TimeSpan.FromMicroseconds(microseconds);

        public void Dispose() => m_net.Dispose();
    }
}
