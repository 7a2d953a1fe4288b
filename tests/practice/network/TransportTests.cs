/*
 * Checks the transport between the client's RTC and the server's link: delivery over bad networks,
 * timeouts, clocks, sizes, split and bundled messages, and forged or senseless datagrams. A Wire
 * holds both ends and a network in memory; tests send on either end, pass the time with Step or
 * Run, and read AtServer or what their listeners noted. Net.Filter sees the datagrams and may drop
 * them, and IsServerUp silences the server. One test needs no server and drives an RTC on a
 * DeafPort, whose waiting moves the clock.
 */
using Zorth.Client.Net;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Net;
using ChannelId = Zorth.Proto.Channel.Semantic;

namespace Zorth.Practice.Tests;

public class TransportTests
{
    /// <summary>
    /// The channels whose messages must arrive once and in order. Physics is left out, as its
    /// messages may get lost.
    /// </summary>
    private static readonly ChannelId[] s_reliable = [ChannelId.Control, ChannelId.Combat, ChannelId.Chat];

    /// <summary>
    /// Four losses, four delays and two reorderings make 32 networks. Count is read before the row
    /// is added, so rows 0, 3, 6 and so on use version 1 and the others version 2. As three is odd,
    /// both versions meet both reorderings.
    /// </summary>
    public static TheoryData<int, double, double, double> Networks()
    {
        var data = new TheoryData<int, double, double, double>();
        foreach (var loss in (double[])[0, 0.01, 0.05, 0.2])
        {
            foreach (var delay in (double[])[0, 0.025, 0.05, 0.1])
            {
                foreach (var reordering in (double[])[0, 0.04])
                    data.Add(data.Count % 3 == 0 ? 1 : 2, loss, delay, reordering);
            }
        }
        return data;
    }

    [Theory]
    [MemberData(nameof(Networks))]
    public void ReliableMessagesArriveOnceAndInOrder(int version, double loss, double delay, double reordering)
    {
        const int count = 120;
        // The reordering also serves as the rate of doubled datagrams. The fixed seed makes a
        // failure repeat.
        using var wire = new Wire(version, new NetworkConditions { Loss = loss, Delay = delay, Reordering = reordering, Duplication = reordering, Seed = 5 }).Connected();
        var atClient = new List<string>();
        wire.Client.AddListener<ForumLink>(message => atClient.Add(message.url));
        for (var i = 0; i < count; i++)
        {
            foreach (var channel in s_reliable)
            {
                // The channel's name begins the text, so that each channel's messages can be
                // picked out again below. Order is promised only within a channel.
                wire.Client.Send(new SetName { name = $"{channel} {i}" }, channel);
                wire.Server!.Send(new ForumLink { url = $"{channel} {i}" }, channel);
            }
            // Stepping in every seventh round only lets the messages of several rounds pile up,
            // which tries bundling and the send queues.
            if (i % 7 == 0)
                wire.Step();
        }
        // The server must have more than the 360 names, since AtServer also holds other messages.
        // The list of the client has links only, so 360 are enough there.
        Assert.True(wire.RunUntil(() => wire.AtServer.Count > count * 3 && atClient.Count >= count * 3, 600));
        // What may still be on its way would be a double.
        wire.Run(5);
        var atServer = wire.AtServer.Select(m => m.Message).OfType<SetName>().Select(m => m.name).ToList();
        foreach (var channel in s_reliable)
        {
            var expected = Enumerable.Range(0, count).Select(i => $"{channel} {i}").ToList();
            // Comparing whole lists finds a lost, doubled or swapped message alike.
            Assert.Equal(expected, atServer.Where(m => m.StartsWith(channel.ToString(), StringComparison.Ordinal)));
            Assert.Equal(expected, atClient.Where(m => m.StartsWith(channel.ToString(), StringComparison.Ordinal)));
        }
        // Arriving is not enough: the acknowledgements must have come back too, or the sender
        // would go on repeating.
        Assert.Equal(0, wire.Client.Unconfirmed);
        Assert.Equal(0, wire.Server!.Unconfirmed);
        // The count is shared by the whole run, so a nonce repeated in another test shows here as
        // well.
        Assert.Equal(0, NonceWatch.Repeats);
    }

    [Fact]
    public void ServerThatStopsAndReturnsLosesNothing()
    {
        using var wire = new Wire().Connected();
        wire.IsServerUp = false;
        for (var i = 0; i < 100; i++)
            wire.Client.Send(new SetName { name = $"{i}" }, ChannelId.Control);
        // Twelve seconds are less than the 15 or so after which silence ends the connection, so
        // the messages must wait and not be given up.
        wire.Run(12);
        wire.IsServerUp = true;
        Assert.True(wire.RunUntil(() => wire.AtServer.Count(m => m.Message is SetName) == 100, 30));
        Assert.Equal(ConnState.Established, wire.Client.State);
    }

    [Fact]
    public void WhatIsLostGoesOutAgainAsSoonAsItMay()
    {
        var port = new DeafPort();
        var client = new RTC(false, port.Clock, _ => port);
        client.BeginConnect(77, new byte[32], new byte[32], new System.Net.IPEndPoint(System.Net.IPAddress.Loopback, 1), 2, true);
        // Update sends what is due, and WaitForDatagram passes the time by way of the port's Wait.
        // The loop therefore takes hardly any real time.
        while (port.Sent.Count < 4)
        {
            client.Update();
            client.WaitForDatagram();
        }
        // Four sendings leave three gaps. The first must be 1000 milliseconds and the other two
        // 3000, none of them early and none more than 2 late.
        var waits = port.Sent.Zip(port.Sent.Skip(1), (a, b) => (b - a).TotalMilliseconds).ToArray();
        Assert.All(waits.Zip([1000.0, 3000, 3000]), wait => Assert.InRange(wait.First, wait.Second, wait.Second + 2));
    }

    /// <summary>Nobody answers, and who waits for that passes the time.</summary>
    private sealed class DeafPort : IDatagramPort
    {
        public MadeUpTime Clock { get; } = new();

        public List<TimeSpan> Sent { get; } = [];

        public int Receive(Span<byte> buffer) => 0;

        public void Send(ReadOnlySpan<byte> datagram)
        {
            // The word at byte 4 holds the channel. Only Control is noted, so that datagrams of
            // other channels do not disturb the gaps.
            if (new Sequence(ClientUtil.ReadUInt32(datagram, 4)).Id == (int)ChannelId.Control)
                Sent.Add(Clock.GetElapsedTime(0));
        }

        /// <summary>
        /// Waiting moves the clock by just the time asked for, so the gaps show what the client
        /// itself planned.
        /// </summary>
        public void Wait(int microseconds) => Clock.Advance(TimeSpan.FromMicroseconds(microseconds));

        public void Dispose() { }
    }

    [Fact]
    public void SilenceEndsTheConnectionAndItCanBeginAgain()
    {
        using var wire = new Wire().Connected();
        var changes = new List<(ConnState, ConnState, ConnEvent)>();
        wire.Client.StateChanged += (_, from, to, cause) => changes.Add((from, to, cause));
        wire.IsServerUp = false;
        // After 14.9 seconds of silence the connection still stands, and after 15.2 it has ended.
        wire.Run(14.9);
        Assert.Equal(ConnState.Established, wire.Client.State);
        wire.Run(0.3);
        Assert.Equal(ConnState.TimedOut, wire.Client.State);
        // Sending now is no error and does nothing.
        wire.Client.Send(new SetName { name = "x" }, ChannelId.Control);
        // The second connection has a session and keys of its own, while the RTC and its listeners
        // stay the same.
        var keys = SessionKeys.Make(78, 2);
        wire.Client.BeginConnect(78, keys.ClientSecret, keys.ServerSecret, wire.Net.EndPoint, 2, true);
        // The list must hold these two changes and no others, so the Send after the timeout
        // changed nothing.
        Assert.Equal([(ConnState.Established, ConnState.TimedOut, ConnEvent.Timeout), (ConnState.TimedOut, ConnState.Connecting, ConnEvent.Connect)], changes);
    }

    [Fact]
    public void OnesOwnStandstillIsNoSilenceOfTheServer()
    {
        using var wire = new Wire().Connected();
        // A single step of 20 seconds is longer than the limit, but the client could not listen
        // meanwhile. Only the 15.3 seconds of many steps below count as silence.
        wire.Step(20);
        Assert.Equal(ConnState.Established, wire.Client.State);
        wire.IsServerUp = false;
        wire.Run(15.3);
        Assert.Equal(ConnState.TimedOut, wire.Client.State);
    }

    [Theory]
    [InlineData(1)]
    [InlineData(2)]
    public void DatagramsHaveTheirFixedSizes(int version)
    {
        // The wire is not connected yet, so the filter sees the very first datagrams. It lets them
        // all pass and only notes their sizes.
        using var wire = new Wire(version);
        var sizes = new List<(int Length, bool ToServer)>();
        wire.Net.Filter = (data, toServer) =>
        {
            sizes.Add((data.Length, toServer));
            return true;
        };
        wire.Client.Send<Hello>(null, ChannelId.Control);
        wire.Step();
        Assert.Equal((22, true), sizes[0]);
        // The server's acknowledgement; version 2 leaves the session id out.
        Assert.Equal((version == 1 ? 22 : 18, false), sizes[1]);
    }

    [Fact]
    public void UnreliableDatagramsCarryFramesAndCounters()
    {
        using var wire = new Wire().Connected();
        // The messages of connecting should be over before AtServer is cleared, as each one left
        // in it is compared with the frame below.
        wire.Run(2);
        wire.AtServer.Clear();
        var words = new List<Sequence>();
        wire.Net.Filter = (data, toServer) =>
        {
            // Bytes 4 to 7 hold the word with channel and counter, which can be read here without
            // a key.
            var word = new Sequence(ClientUtil.ReadUInt32(data, 4));
            if (toServer && word.Id == (int)ChannelId.Physics)
                words.Add(word);
            return true;
        };
        for (var i = 0; i < 3; i++)
            wire.Client.Send(new PhysUpdate { timestamp = 5 }, ChannelId.Physics);
        // Read before the step, which moves the frames on. The datagrams must carry the frame in
        // which they were sent.
        var frame = wire.Client.FrameId();
        wire.Step();
        // The counters are compared with the first one, as the channel need not begin at 0.
        Assert.Equal([0, 1, 2], words.Take(3).Select(w => (int)(w.AckCounter - words[0].AckCounter)));
        Assert.All(wire.AtServer, m => Assert.Equal(frame, m.Frame));
        // No step comes between these sends, so all 300 fall into one frame. At most 256 may go
        // out besides the first three, and the surplus must not end the connection.
        for (var i = 0; i < 300; i++)
            wire.Client.Send(new PhysUpdate(), ChannelId.Physics);
        Assert.True(words.Count <= 256 + 3);
        Assert.Equal(ConnState.Established, wire.Client.State);
    }

    [Fact]
    public void ClocksMeetAndFramesAgree()
    {
        using var wire = new Wire(2, new NetworkConditions { Delay = 0.05 }).Connected();
        wire.Run(6);
        Assert.True(wire.Client.TimeSync.IsReady);
        // A delay of 0.05 seconds each way makes 100,000 microseconds there and back, and the rest
        // of the range is for the steps.
        Assert.InRange(wire.Client.RTT.Roundtrip, 90_000, 130_000);
        // Frames are unsigned, so the difference is cast: one frame behind gives -1 and not
        // 4294967295.
        Assert.InRange((int)(wire.Server!.CurrentFrame - wire.Client.FrameId()), -1, 1);
        // A new map: both ends count its frames anew.
        var offset = wire.Server.BeginInstance(1_000_000);
        // The Self tells the client the new offset, so it goes out after BeginInstance has
        // returned it and before the server enters the instance.
        wire.Server.Send(new Self { clock_offset = offset }, ChannelId.Control);
        wire.Server.EnterInstance();
        // The client has not heard the Self yet and still counts the old frames, while the server
        // has already changed over.
        wire.Client.Send(new PhysUpdate { timestamp = 1 }, ChannelId.Physics);
        wire.Run(1);
        // One second at 60 frames each, counted from the start of the new map.
        Assert.InRange(wire.Client.FrameId(), 58u, 62u);
        Assert.InRange((int)(wire.Server.CurrentFrame - wire.Client.FrameId()), -1, 1);
        // What was on its way when the map changed still arrived.
        Assert.Contains(wire.AtServer, m => m.Message is PhysUpdate { timestamp: 1 });
        wire.Client.Send(new PhysUpdate { timestamp = 2 }, ChannelId.Physics);
        wire.Run(1);
        Assert.Contains(wire.AtServer, m => m.Message is PhysUpdate { timestamp: 2 });
    }

    [Fact]
    public void LongMessagesAndBundlesArriveWhole()
    {
        using var wire = new Wire().Connected();
        var heard = new List<string>();
        wire.Client.AddListener<ForumLink>(message => heard.Add(message.url));
        wire.Client.AddListener<SetNameResult>(message => heard.Add("result"));
        var text = new string('x', 50_000);
        // This text is far too long for one datagram, so it goes in pieces. The bundle sent after
        // it must not overtake it.
        wire.Server!.Send(new ForumLink { url = text }, ChannelId.Control);
        // Nobody listens for the TimeSync in the middle, and its neighbours must be heard all the
        // same.
        wire.Server.SendTogether(ChannelId.Control, new ForumLink { url = "a" }, new Proto.TimeSync { sent_at = 1 }, new SetNameResult { success = true });
        wire.Run(2);
        Assert.Equal([text, "a", "result"], heard);
    }

    [Fact]
    public void BrokenSegmentsAndEndlessNestingAreRefused()
    {
        using var wire = new Wire().Connected();
        var heard = new List<string>();
        wire.Client.AddListener<ForumLink>(message => heard.Add(message.url));
        var server = wire.Server!;
        // Four segments that make no whole: one that ends what never began, one that promises
        // 300,000 bytes more, one whose 5 does not go on from that, and one that ends it all far
        // too early.
        server.Send(new LargePacket { remaining = 0, nested_data = [1] }, ChannelId.Control);
        server.Send(new LargePacket { remaining = 300_000, nested_opcode = 294, nested_data = new byte[1000] }, ChannelId.Control);
        server.Send(new LargePacket { remaining = 5, nested_opcode = 294, nested_data = new byte[10] }, ChannelId.Control);
        server.Send(new LargePacket { remaining = 0, nested_data = new byte[1000] }, ChannelId.Control);
        object bundle = new ForumLink { url = "deep" };
        for (var i = 0; i < 8; i++)
        {
            // Each round wraps what it has in another bundle, so the link ends up eight bundles
            // deep.
            var next = new MessageBundle();
            next.messages.Add(new BundledMessage { opcode = MessageTypes.Opcodes[bundle.GetType()], Data = Serializer.ToBytes(bundle) });
            bundle = next;
        }
        server.Send(bundle, ChannelId.Control);
        // A sound message in pieces follows, which would come out spoilt if anything of the broken
        // ones were left over.
        server.Send(new ForumLink { url = new string('y', 3000) }, ChannelId.Control);
        wire.Run(1);
        Assert.Equal([new string('y', 3000)], heard);
    }

    [Fact]
    public void ForgedRepeatedAndCutDatagramsAreDropped()
    {
        using var wire = new Wire().Connected();
        wire.Run(1);
        var seen = new List<(byte[] Data, bool ToServer)>();
        wire.Net.Filter = (data, toServer) =>
        {
            // The clone keeps the bytes as they were sent, for the replay below.
            seen.Add(((byte[])data.Clone(), toServer));
            return true;
        };
        var atClient = 0;
        wire.Client.OnMessage += (_, _) => atClient++;
        for (var i = 0; i < 20; i++)
        {
            wire.Client.Send(new PhysUpdate { timestamp = 1 }, ChannelId.Physics);
            wire.Client.Send(new SetName { name = "n" }, ChannelId.Chat);
            wire.Server!.Send(new PhysUpdate { timestamp = 1 }, ChannelId.Physics);
            wire.Server.Send(new ForumLink { url = "u" }, ChannelId.Chat);
            wire.Step();
        }
        wire.Run(0.1);
        // The filter must go before the replay: it would add to seen while the loop walks through
        // it, and the loop would throw.
        wire.Net.Filter = null;
        var atServerBefore = wire.AtServer.Count;
        // Twenty rounds with two messages for the client each.
        Assert.Equal(40, atClient);
        var address = new System.Net.IPEndPoint(System.Net.IPAddress.Loopback, 1025).Serialize();
        using var stranger = wire.Net.Open(wire.Net.EndPoint);
        var dice = new Random(3);
        foreach (var (data, toServer) in seen)
        {
            // Of the 30 copies number 0 is unchanged, 1 to 24 have one bit flipped, and 25 to 29
            // are cut. Next stays below the length, so a cut copy is always shorter, down to no
            // bytes at all.
            for (var kind = 0; kind < 30; kind++)
            {
                var copy = (byte[])data.Clone();
                // The first is a plain repeat.
                if (kind is > 0 and < 25)
                    copy[dice.Next(copy.Length)] ^= (byte)(1 << dice.Next(8));
                else if (kind >= 25)
                    copy = copy[..dice.Next(copy.Length)];
                // A copy goes the way of its model, to the server from a stranger's port or to the
                // client's address.
                if (toServer)
                    stranger.Send(copy);
                else
                    wire.Net.Send(copy, address);
            }
            // Short steps keep the whole replay far below the time after which a connection ends.
            wire.Step(0.001);
        }
        Assert.Equal(atServerBefore, wire.AtServer.Count);
        Assert.Equal(40, atClient);
        // And all goes on.
        wire.Client.Send(new SetName { name = "last" }, ChannelId.Chat);
        wire.Server!.Send(new ForumLink { url = "last" }, ChannelId.Chat);
        wire.Run(1);
        // Exactly one more at each end: the new message arrives, and none of the replayed ones
        // comes late.
        Assert.Equal(atServerBefore + 1, wire.AtServer.Count);
        Assert.Equal(41, atClient);
    }

    [Fact]
    public void GarbageUnderTheRightKeyEndsNothing()
    {
        using var wire = new Wire().Connected();
        var dice = new Random(8);
        // Three opcodes are never drawn from this list. The server's side takes any number at all
        // in one case of ten, so unknown opcodes come up too.
        var opcodes = MessageTypes.All.Keys.Where(o => o is not (1 or 26 or 164)).ToArray();
        var body = new byte[200];
        for (var i = 0; i < 5000; i++)
        {
            dice.NextBytes(body);
            var channel = (ChannelId)dice.Next(5);
            // RawSend uses the session's own keys, so these bodies of 0 to 199 random bytes pass
            // the check and reach the parser.
            wire.Server!.RawSend(dice.Next(10) == 0 ? (ushort)dice.Next(65536) : opcodes[dice.Next(opcodes.Length)], body.AsSpan(0, dice.Next(200)), channel);
            wire.Client.RawSend(opcodes[dice.Next(opcodes.Length)], body.AsSpan(0, dice.Next(200)), channel);
            if (i % 10 == 0)
                wire.Step();
        }
        Assert.Equal(ConnState.Established, wire.Client.State);
        wire.AtServer.Clear();
        // An open state alone could hide a stuck channel, so a real message has to get through as
        // well.
        wire.Client.Send(new SetName { name = "still here" }, ChannelId.Chat);
        Assert.True(wire.RunUntil(() => wire.AtServer.Any(m => m.Message is SetName { name: "still here" }), 20));
    }

    [Fact]
    public void ManyAcknowledgementsUnderOneNumberTakeANewOne()
    {
        using var wire = new Wire().Connected();
        // The client only listens, so all its acknowledgements fall under one number.
        for (var i = 0; i < 400; i++)
        {
            wire.Server!.Send(new ForumLink { url = "u" }, ChannelId.Chat);
            wire.Step();
        }
        wire.Run(1);
        // Each of the 400 messages must be confirmed, also those after the client took a new
        // number.
        Assert.Equal(0, wire.Server!.Unconfirmed);
        // The test sends nothing from the client on Chat, so its own number has moved on for the
        // acknowledgements alone.
        Assert.Equal(3u, wire.Client.GetChannel(ChannelId.Chat)!.SendState.LowSequence);
        Assert.Equal(0, NonceWatch.Repeats);
    }
}
