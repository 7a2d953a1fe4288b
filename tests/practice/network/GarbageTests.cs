/*
 * Measures how many bytes the client's transport allocates during a steady stream of position
 * updates. Bench is the port of both ends: what the ClientLink sends lies in one buffer until the
 * RTC fetches it, and what the client sends is dropped. The test runs 20 made-up seconds at 60
 * steps each, counts the second half, and takes off the cost of parsing the messages themselves.
 */
using System.Net;
using Zorth.Client.Net;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Net;
using ChannelId = Zorth.Proto.Channel.Semantic;

namespace Zorth.Practice.Tests;

public class GarbageTests
{
    /// <summary>A port without a network behind it: the server's datagrams are put in by hand.</summary>
    private sealed class Bench : IDatagramPort, IServerPort
    {
        /// <summary>
        /// There is room for one datagram, and a second one would overwrite it. So the test lets
        /// the client update after each send of the server.
        /// </summary>
        private readonly byte[] m_waiting = new byte[DatagramLayout.LongestDatagram];
        private int m_length;

        public IPEndPoint EndPoint { get; } = new(IPAddress.Loopback, 1);

        /// <summary>
        /// Taking the datagram empties the buffer, so the next call returns 0, which means that
        /// nothing waits.
        /// </summary>
        public int Receive(Span<byte> buffer)
        {
            var length = m_length;
            m_waiting.AsSpan(0, length).CopyTo(buffer);
            m_length = 0;
            return length;
        }

        public void Send(ReadOnlySpan<byte> datagram) { }
        public int Receive(Span<byte> buffer, SocketAddress from) => 0;

        public void Send(ReadOnlySpan<byte> datagram, SocketAddress to)
        {
            datagram.CopyTo(m_waiting);
            m_length = datagram.Length;
        }

        public void Wait(int microseconds) { }
        public void Dispose() { }
    }

    [Fact]
    public void SteadyBattleMakesLittleGarbage()
    {
        var clock = new MadeUpTime();
        var port = new Bench();
        var keys = SessionKeys.Make(5, 2);
        var client = new RTC(false, clock, _ => port);
        client.BeginConnect(5, keys.ClientSecret, keys.ServerSecret, port.EndPoint, 2, false);
        var server = new ClientLink(keys, port, port.EndPoint.Serialize(), clock, (_, _) => { });
        client.AddListener<PhysUpdate>((_, _) => { });
        var incoming = new PhysUpdate { object_id = 4, timestamp = 5, position = new Vector3 { x = 1, y = 2, z = 3 }, velocity = new Vector3(), orientation = 1 };
        var outgoing = new PhysUpdate { position = new Vector3 { x = 1 }, orientation = 2 };
        var body = Serializer.ToBytes(incoming);
        // Watching nonces is garbage of the tests' own.
        var watch = NonceLog.Used;
        // NonceLog.Used is static and serves the whole run, so the finally block puts the watcher
        // back.
        NonceLog.Used = null;
        try
        {
            long transport = 0, messages = 0;
            for (var i = 0; i < 60 * 20; i++)
            {
                clock.Advance(1 / 60.0);
                server.Send(incoming, ChannelId.Physics);
                // Taken after the server's send, so that its allocations stay out. The counter
                // covers this thread only, and the client is driven on it here.
                var before = GC.GetAllocatedBytesForCurrentThread();
                client.Update();
                client.RunDispatch();
                if (i % 2 == 0)
                    client.Send(outgoing, ChannelId.Physics);
                var after = GC.GetAllocatedBytesForCurrentThread();
                // The same message is parsed once more by itself. Its cost is measured from after
                // and later subtracted, which leaves what the transport adds.
                Serializer.Parse(typeof(PhysUpdate), body);
                // The first seconds fill buffers that are kept.
                if (i < 60 * 10)
                    continue;
                transport += after - before;
                messages += GC.GetAllocatedBytesForCurrentThread() - after;
            }
            // If parsing seemed to cost nothing, the counter would not be working and the limit
            // below would mean little.
            Assert.True(messages > 0);
            // The sums cover ten seconds, so a tenth is the garbage of one second, at most 50,000
            // bytes.
            Assert.InRange((transport - messages) / 10, 0, 50_000);
        }
        finally
        {
            NonceLog.Used = watch;
        }
    }
}
