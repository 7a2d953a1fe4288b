/*
 * Runs our client and a server link in one process over real UDP sockets and echoes DebugGarbage
 * messages between them. Connect starts two background threads, one for each end, then blocks
 * until the client is established. Send queues a message on the client, the server's thread
 * returns it through the link, and the client's thread hands its bytes to Returned. Dispose stops
 * both threads before it closes what they use.
 */
using System.Net;
using Zorth.Client.Net;
using Zorth.Practice;
using Zorth.Proto;
using Zorth.Rules.Net;
using ChannelId = Zorth.Proto.Channel.Semantic;

namespace Zorth.Benchmarks;

internal sealed class OurEcho : IEcho
{
    private readonly UdpServerPort m_port = new();
    private readonly SessionKeys m_keys = SessionKeys.Make(1, 2);
    private readonly RTC m_client = new(true, TimeProvider.System);
    private readonly List<Thread> m_threads = [];
    private volatile bool m_closing;

    public int ServerPort => m_port.EndPoint.Port;

    public Action<byte[]>? Returned { get; set; }

    public void Connect(int port)
    {
        // Listens before the threads start, so no echo can come unheard. The threads must run
        // before the wait below, since it is they who carry the handshake.
        m_client.AddListener<DebugGarbage>(message => Returned?.Invoke(message.Data));
        Start(RunServer);
        Start(() =>
        {
            lock (m_client)
                m_client.Update();
            m_client.RunDispatch();
            m_client.WaitForDatagram();
        });
        m_client.BeginConnect(1, m_keys.ClientSecret, m_keys.ServerSecret, new IPEndPoint(IPAddress.Loopback, port), 2, true);
        while (m_client.State != ConnState.Established)
            Thread.Sleep(1);
    }

    private void Start(Action step)
    {
        var thread = new Thread(() =>
        {
            while (!m_closing)
                step();
        })
        { IsBackground = true };
        thread.Start();
        m_threads.Add(thread);
    }

    /// <summary>
    /// This buffer, the address and the link are used by the server's thread alone, so they need no
    /// lock.
    /// </summary>
    private readonly byte[] m_buffer = new byte[DatagramLayout.LongestDatagram];
    private SocketAddress? m_from;
    private ClientLink? m_link;

    private void RunServer()
    {
        m_from ??= m_port.EndPoint.Serialize();
        for (int length; (length = m_port.Receive(m_buffer, m_from)) > 0;)
        {
            m_link ??= new ClientLink(m_keys, m_port, m_from, TimeProvider.System, (message, _) =>
            {
                if (message is DebugGarbage)
                    m_link!.Send(message, ChannelId.Control);
            });
            m_link.Receive(m_buffer, length, m_from);
        }
        // Runs after the port is emptied and also when nothing came, so the link is kept going
        // without traffic.
        m_link?.Update();
        m_port.Wait(5000);
    }

    public void Send(byte[] message) => m_client.Enqueue(new DebugGarbage { Data = message }, ChannelId.Control);

    public void Dispose()
    {
        m_closing = true;
        // Each thread finishes its current step first, so neither touches the client or the port
        // while they close.
        m_threads.ForEach(t => t.Join());
        m_client.Close();
        m_port.Dispose();
    }
}
