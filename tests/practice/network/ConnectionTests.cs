/*
 * Checks how the client's RealtimeConnection behaves when the server falls silent, never answers
 * or floods it, and when there is no connection. Several tests drive a Player and pass the time
 * with Run; the flood test instead opens a bare connection on a MemoryNetwork and plays the server
 * itself with a ClientLink. RebootWanted, OpenPort and Instance are static, so a test that changes
 * them restores them in a finally block, else later tests would find its leftovers.
 */
using System.Net;
using Zorth.Client.Net;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Net;
using ChannelId = Zorth.Proto.Channel.Semantic;

namespace Zorth.Practice.Tests;

public class ConnectionTests
{
    [Fact]
    public void LostConnectionIsToldOnceAndRebootsOnReturn()
    {
        using var player = new Player().InHarbour();
        var told = new List<bool>();
        var reboots = 0;
        void Reboot() => reboots++;
        player.Connection.ConnectionTimeout += told.Add;
        RealtimeConnection.RebootWanted += Reboot;
        try
        {
            // Focus that returns while the connection is alive must not reboot.
            GameLoop.TellFocus(true);
            Assert.Equal(0, reboots);
            // A filter that answers false drops each datagram, so the server seems to vanish
            // without a farewell.
            player.Server.MemoryNetwork.Filter = (_, _) => false;
            player.Run(16);
            // The listener hears true here because the connection had been established. A server
            // that never answered gives false, as the next test shows.
            Assert.Equal([true], told);
            GameLoop.TellFocus(true);
            Assert.Equal(1, reboots);
        }
        finally
        {
            RealtimeConnection.RebootWanted -= Reboot;
        }
    }

    [Fact]
    public void ServerThatNeverAnswersIsToldApart()
    {
        using var player = new Player();
        var told = new List<bool>();
        player.Connection.ConnectionTimeout += told.Add;
        player.Connection.Connect(9, new byte[32], new byte[32], new IPEndPoint(IPAddress.Loopback, 9), 2, true);
        // After 14 seconds nothing may be told and after 16 it must be, so the limit lies between
        // them.
        player.Run(14);
        Assert.Empty(told);
        player.Run(2);
        Assert.Equal([false], told);
    }

    /// <summary>The numbers of sessions follow each other, so anybody can guess the next one.</summary>
    [Fact]
    public void AStrangerTakesNobodysPlace()
    {
        using var player = new Player();
        // The request lists each of the server's files with its hash, else the answer would be
        // ASSETS_MISSING and no session to attack.
        var info = Player.Login(request => request.assets.AddRange(player.Server.Files.All.Select(f => new Login.Asset { name = f.Name, hash = f.Hash }))).login_info;
        using (var stranger = player.Server.MemoryNetwork.Open(player.Server.Realtime.EndPoint))
        {
            // Only the session's number is right in these 60 bytes. The stranger has none of the
            // secrets.
            var forged = new byte[60];
            ClientUtil.WriteUInt32(forged, 0, info.session_id);
            stranger.Send(forged);
            player.Run(31);
        }
        // After 31 seconds the unused session is gone, and the forged datagram has not kept it
        // open.
        Assert.Empty(player.Server.Realtime.Sessions);
        // The real player still gets in with the secrets of the same login, late as it is. The
        // arrival of LoadMap proves it.
        player.Connection.Connect(info.session_id, info.client_secret, info.server_secret, new IPEndPoint(info.ip, (int)info.port), (int)info.protocol_version, true);
        player.Get<LoadMap>();
    }

    [Fact]
    public void LoginWithoutAnAnswerRebootsOnlyWhileItWaits()
    {
        using var player = new Player();
        var reboots = 0;
        void Reboot() => reboots++;
        RealtimeConnection.RebootWanted += Reboot;
        try
        {
            // The wait is measured from this time: 10 seconds are too few for a reboot when the
            // focus returns, and 16 are enough.
            player.Connection.LoginStarted = GameTime.UtcNow.UtcDateTime;
            player.Run(10);
            GameLoop.TellFocus(true);
            Assert.Equal(0, reboots);
            player.Run(6);
            GameLoop.TellFocus(true);
            Assert.Equal(1, reboots);
            // The answer is there and a long download follows.
            player.Connection.LoginStarted = null;
            GameLoop.TellFocus(true);
            Assert.Equal(1, reboots);
        }
        finally
        {
            RealtimeConnection.RebootWanted -= Reboot;
        }
    }

    [Fact]
    public void SecondsToAFrameCountFromThisOne()
    {
        using var player = new Player().InHarbour();
        // Read once, so that all three values are measured from one frame. Thirty frames make one
        // second here.
        var now = player.Connection.Frame.Id;
        Assert.Equal([0, 1, -1], new[] { now, now + 30, now - 30 }.Select(frame => MathF.Round(player.Connection.SecondsTo(frame), 4)));
    }

    [Fact]
    public void WithoutAConnectionNothingHappens()
    {
        // This holds only if no earlier test has left its connection behind. The calls below must
        // then do nothing rather than throw.
        Assert.Null(RealtimeConnection.Instance);
        RealtimeConnection.Send(new Quit());
        RealtimeConnection.AddListener<Quit>(_ => { });
        Assert.False(RealtimeConnection.IsTimeSyncReady);
    }

    /// <summary>The main thread sends while more messages wait than the queue takes: neither thread may wait for the other.</summary>
    [Fact]
    public void FloodDoesNotLockTheThreadsUp()
    {
        const int count = 3000;
        var network = new MemoryNetwork();
        var keys = SessionKeys.Make(5, 2);
        var connection = Connect(network, keys);
        try
        {
            var server = new ClientLink(keys, network, new IPEndPoint(IPAddress.Loopback, 1025).Serialize(), TimeProvider.System, (_, _) => { });
            var sent = 0;
            var heard = 0;
            // The counter is also the text expected next, so a lost, doubled or swapped message
            // fails at once.
            RealtimeConnection.AddListener<ForumLink>(message => Assert.Equal($"{heard++}", message.url));
            var buffer = new byte[DatagramLayout.LongestDatagram];
            var from = network.EndPoint.Serialize();
            // Messages are heard only in GameLoop.Step, which is held back until 1100 packets have
            // come or 2000 rounds have passed. Up to then this thread keeps sending while the
            // queue fills.
            for (var i = 0; heard < count; i++)
            {
                // With at most 32 messages unconfirmed the server sends on only as the client's
                // acknowledgements come in.
                while (sent < count && server.Unconfirmed < 32)
                    server.Send(new ForumLink { url = $"{sent++}" }, ChannelId.Chat);
                for (int length; (length = network.Receive(buffer, from)) > 0;)
                    server.Receive(buffer, length, from);
                server.Update();
                RealtimeConnection.Send(new Quit());
                // The main thread hangs until the queue is full.
                if (i > 2000 || connection.RTC.Counters[PacketEvent.Recv] > 1100)
                    GameLoop.Step(0.001f);
            }
        }
        finally
        {
            // The connection goes first, as it still uses the network that OpenPort gave it.
            connection.Object.DestroyNow();
            RealtimeConnection.OpenPort = null;
            Trace.Listener = new NonceWatch.Quiet();
        }
    }

    private static RealtimeConnection Connect(MemoryNetwork network, SessionKeys keys)
    {
        // OpenPort has to be set before Connect, which gets its port from it.
        RealtimeConnection.OpenPort = network.Open;
        var connection = SceneObject.Create("Connection").AddComponent<RealtimeConnection>();
        connection.Connect(keys.SessionId, keys.ClientSecret, keys.ServerSecret, network.EndPoint, keys.ProtocolVersion, true);
        // Another thread opens the channels, so all this one can do is look again until they are
        // open.
        while (!connection.AreChannelsOpen)
            Thread.Sleep(1);
        return connection;
    }
}
