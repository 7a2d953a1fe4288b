/*
 * Joins a real client to a server link over an in-memory network, with a clock that moves only
 * when a test steps it. Each step advances that clock, lets the server drain its port and update,
 * and then updates the client. Messages that reach the server gather in AtServer, while Step alone
 * also runs the client's dispatch.
 */
using System.Net;
using Zorth.Client.Net;
using Zorth.Engine;
using Zorth.Rules.Net;
using ChannelId = Zorth.Proto.Channel.Semantic;

namespace Zorth.Practice.Tests;

/// <summary>Both ends of a connection in made-up time.</summary>
internal sealed class Wire : IDisposable
{
    private readonly IServerPort m_port;
    private readonly SocketAddress m_from;
    private readonly byte[] m_buffer = new byte[DatagramLayout.LongestDatagram];
    private readonly SessionKeys m_keys;
    private Frame m_frame;
    private long m_now;

    public Wire(int version = 2, NetworkConditions? conditions = null)
    {
        // Conditions wrap only the port the server side uses; the client opens its own straight
        // from Net.
        m_port = conditions == null ? Net : new UnreliablePort(Net, conditions, Clock);
        m_from = Net.EndPoint.Serialize();
        m_keys = SessionKeys.Make(77, version);
        Client = new RTC(false, Clock, Net.Open);
        Client.BeginConnect(77, m_keys.ClientSecret, m_keys.ServerSecret, Net.EndPoint, version, false);
    }

    public MadeUpTime Clock { get; } = new();

    public MemoryNetwork Net { get; } = new();

    public RTC Client { get; }

    public ClientLink? Server { get; private set; }

    public List<(object Message, uint Frame)> AtServer { get; } = [];

    /// <summary>The server takes part; else it is gone.</summary>
    public bool IsServerUp { get; set; } = true;

    public void Step(double seconds = 0.01)
    {
        StepNetwork(seconds);
        Client.RunDispatch();
    }

    /// <summary>The network goes on while the main thread hangs.</summary>
    public void StepNetwork(double seconds = 0.01)
    {
        Clock.Advance(seconds);
        if (IsServerUp)
        {
            for (int length; (length = m_port.Receive(m_buffer, m_from)) > 0;)
            {
                // The link comes into being with the first datagram, so Server stays null until
                // the client has been heard.
                Server ??= new ClientLink(m_keys, m_port, m_from, Clock, (message, frame) => AtServer.Add((message, frame)));
                Server.Receive(m_buffer, length, m_from);
            }
            Server?.Update();
        }
        Client.UpdateTime(ref m_frame, ref m_now);
        Client.Update();
    }

    public void Run(double seconds, double step = 0.01)
    {
        for (var t = 0.0; t < seconds; t += step)
            Step(step);
    }

    /// <summary>
    /// The test runs before each step and once more at the end, so it should have no side effects.
    /// If it holds at once, no time passes.
    /// </summary>
    public bool RunUntil(Func<bool> test, double seconds)
    {
        for (var t = 0.0; t < seconds && !test(); t += 0.01)
            Step();
        return test();
    }

    /// <summary>Steps until the server knows the client.</summary>
    public Wire Connected()
    {
        Client.Send(new Proto.Quit(), ChannelId.Control);
        Assert.True(RunUntil(() => Server != null && Client.State == ConnState.Established, 30));
        return this;
    }

    public void Dispose()
    {
        Client.Close();
        m_port.Dispose();
    }
}
