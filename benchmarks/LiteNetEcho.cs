/*
 * Sends bytes through LiteNetLib from a client to a server in the same process and back. Send
 * gives a message to the client manager, the server's handler returns the same bytes, and the
 * client's handler passes them to Returned. Connect must come before Send, since it makes the peer
 * that Send uses, and it blocks until that peer is connected.
 */
using LiteNetLib;

namespace Zorth.Benchmarks;

internal sealed class LiteNetEcho : IEcho
{
    private readonly NetManager m_server;
    private readonly NetManager m_client;
    private NetPeer? m_peer;

    public LiteNetEcho()
    {
        var atServer = new EventBasedNetListener();
        atServer.ConnectionRequestEvent += request => request.Accept();
        atServer.NetworkReceiveEvent += (peer, reader, _, _) =>
        {
            peer.Send(reader.GetRemainingBytes(), DeliveryMethod.ReliableOrdered);
            // Wakes the server's thread, so the reply needn't wait for the next 5 ms cycle. The
            // field is set before Start lets any event come.
            m_server!.TriggerUpdate();
        };
        var atClient = new EventBasedNetListener();
        atClient.NetworkReceiveEvent += (_, reader, _, _) => Returned?.Invoke(reader.GetRemainingBytes());
        // Its quickest settings: events on the network thread, a short cycle.
        m_server = new NetManager(atServer) { UnsyncedEvents = true, UpdateTime = 5 };
        m_client = new NetManager(atClient) { UnsyncedEvents = true, UpdateTime = 5 };
        m_server.Start();
        m_client.Start();
    }

    public int ServerPort => m_server.LocalPort;

    public Action<byte[]>? Returned { get; set; }

    public void Connect(int port)
    {
        m_peer = (NetPeer)m_client.Connect("127.0.0.1", port, "");
        while (m_peer.ConnectionState != ConnectionState.Connected)
            Thread.Sleep(1);
    }

    public void Send(byte[] message)
    {
        m_peer!.Send(message, DeliveryMethod.ReliableOrdered);
        m_client.TriggerUpdate();
    }

    public void Dispose()
    {
        m_client.Stop();
        m_server.Stop();
    }
}
