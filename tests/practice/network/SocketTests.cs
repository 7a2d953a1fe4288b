/*
 * Runs server and client on real sockets of this machine and checks that odd datagrams, bad login
 * requests and a map step without end do not stop them. The first test uses the bare ports, and
 * the others start a PracticeServer. What arrives depends on the system and on other threads, so
 * the tests poll or wait for a signal instead of expecting it at once.
 */
using System.Net;
using System.Net.NetworkInformation;
using System.Net.Sockets;
using Zorth.Client.Net;
using Zorth.Engine;
using Zorth.Game;
using Zorth.Login;
using Zorth.Rules.Net;

namespace Zorth.Practice.Tests;

public class SocketTests
{
    /// <summary>Anybody on the network can send a datagram without a byte in it, or one that is too long.</summary>
    [Fact]
    public void WhatStrangersSendStopsNobody()
    {
        using var server = new UdpServerPort();
        using var client = new UdpPort(server.EndPoint);
        using var stranger = new Socket(AddressFamily.InterNetwork, SocketType.Dgram, ProtocolType.Udp);
        var from = server.EndPoint.Serialize();
        var buffer = new byte[DatagramLayout.LongestDatagram];
        // Three rounds show whether an odd datagram spoils the port for those after it. The
        // round's number in the first byte tells a new datagram from an old one.
        for (byte round = 1; round < 4; round++)
        {
            stranger.SendTo([], server.EndPoint);
            client.Send([round, 2, 3]);
            // The empty datagram came first, yet the three bytes of the client must come out.
            // Receive also writes the sender into from, which the stranger and the server use
            // below.
            Assert.Equal(3, Wait(() => server.Receive(buffer, from)));
            Assert.Equal(round, buffer[0]);
            // Else a firewall asks the player whether other machines may send here.
            Assert.Contains((IPEndPoint)server.EndPoint.Create(from), IPGlobalProperties.GetIPGlobalProperties().GetActiveUdpListeners());

            stranger.SendTo([], SocketFlags.None, from);
            stranger.SendTo(new byte[3000], SocketFlags.None, from);
            server.Send([round, 2, 3, 4], from);
            Assert.Equal(4, Wait(() => client.Receive(buffer)));
            Assert.Equal(round, buffer[0]);
        }
    }

    /// <summary>Whoever sends much, or begins and never ends, is shown the door, and the player comes in.</summary>
    [Fact]
    public void StrangersAtTheLoginStopNobody()
    {
        using var server = new PracticeServer(new PracticeOptions());
        server.UseHere();
        var (host, port) = (new Uri(server.Address).Host, new Uri(server.Address).Port);
        // Sends only the head of a request. The length announces a body that never follows, and
        // the caller has to dispose the client.
        TcpClient Knock(string line, int length)
        {
            var stranger = new TcpClient(host, port);
            stranger.GetStream().Write(System.Text.Encoding.ASCII.GetBytes($"{line} HTTP/1.1\r\nHost: {host}\r\nContent-Length: {length}\r\n\r\n"));
            return stranger;
        }
        // Returns the status line, which holds the code, or an empty text if the server closes
        // without a word.
        string Answer(string line, int length)
        {
            using var stranger = Knock(line, length);
            return new StreamReader(stranger.GetStream()).ReadLine() ?? "";
        }
        // No byte of the body was sent, so the refusal must rest on the announced length alone.
        Assert.Contains("413", Answer("POST /login2", 1_000_000));
        // One short line would else ask for a gigabyte.
        Assert.Contains("404", Answer($"GET {DataFiles.Folder}{string.Join('/', Enumerable.Repeat("localization", 1000))}", 0));
        // ToList opens all hundred connections now and keeps them open, so that the player's login
        // has to be answered beside them.
        var waiting = Enumerable.Range(0, 100).Select(_ => Knock("POST /login2", 1000)).ToList();
        // This is a proper answer, as the request names no assets.
        Assert.Equal(LoginResponse.Code.ASSETS_MISSING, Player.Login().code);
        waiting.ForEach(stranger => stranger.Dispose());
    }

    [Fact]
    public void RefusedDatagramsDoNotFillTheLog()
    {
        // The quiet listener of the tests would swallow the lines that are to be counted.
        Trace.Listener = new Trace.EngineLogListener();
        using var server = new PracticeServer(new PracticeOptions());
        server.UseHere();
        var info = Player.Login(request => request.assets.AddRange(server.Files.All.Select(f => new Asset { name = f.Name, hash = f.Hash }))).login_info;
        using var stranger = new Socket(AddressFamily.InterNetwork, SocketType.Dgram, ProtocolType.Udp);
        var lines = 0;
        // Lines may come from the server's thread as well as from this one, hence the interlocked
        // count.
        void Count(LogLevel level, string text) => Interlocked.Increment(ref lines);
        Log.Written += Count;
        var forged = new byte[60];
        // The datagram names a session that exists, but the rest of it is zeros.
        BitConverter.TryWriteBytes(forged, info.session_id);
        for (var i = 0; i < 500; i++)
            stranger.SendTo(forged, server.Realtime.EndPoint);
        // The server's own thread may not have had its turn yet.
        do
            server.Step();
        while (Volatile.Read(ref lines) == 0);
        Log.Written -= Count;
        // At least one line must tell of the 500 refusals, and no more than five may.
        Assert.InRange(lines, 1, 5);
    }

    /// <summary>Else the game's program would go on for as long, though its window is closed.</summary>
    [Fact]
    public void AServerClosesThoughAStepLasts()
    {
        var server = new PracticeServer(new PracticeOptions { ClosePatience = TimeSpan.FromMilliseconds(20) });
        using var map = new EndlessMap(server);
        server.RunLocked(() => server.Add(map));
        // The step must have begun before the server is closed, else there would be nothing to
        // wait out.
        map.Begun.Wait();
        var closed = new ManualResetEventSlim();
        server.Closed += closed.Set;
        // Dispose runs on a background thread, so if it hangs, the test fails after a minute and
        // the process can still end.
        new Thread(server.Dispose) { IsBackground = true }.Start();
        Assert.True(closed.Wait(TimeSpan.FromMinutes(1)));
    }

    /// <summary>
    /// A map whose first step lasts until Dispose, which the using of the test calls at its end to
    /// let the stuck thread go.
    /// </summary>
    private sealed class EndlessMap(PracticeServer server) : MapInstance(server, 0), IDisposable
    {
        private readonly ManualResetEventSlim m_end = new();

        public ManualResetEventSlim Begun { get; } = new();

        public override Proto.LoadMap MakeLoadMap(Session session) => new();

        public override void Step()
        {
            Begun.Set();
            m_end.Wait();
        }

        public void Dispose() => m_end.Set();
    }

    /// <summary>
    /// Asks again until something has come, as 0 means that nothing waits. There is no time limit.
    /// </summary>
    private static int Wait(Func<int> receive)
    {
        int length;
        while ((length = receive()) == 0)
            Thread.Yield();
        return length;
    }
}
