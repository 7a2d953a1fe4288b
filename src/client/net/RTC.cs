using System.Net;
using System.Net.Sockets;
using Zorth.Engine;
using Zorth.Rules.Net;
using ChannelId = Zorth.Proto.Channel.Semantic;

namespace Zorth.Client.Net;

public delegate void StateChangedEvent(RTC rtc, ConnState from, ConnState to, ConnEvent cause);

/// <summary>
/// The client's one connection to the realtime server. With several threads the network thread calls <see cref="Update"/> under
/// this object's lock, others send under the same lock, and the main thread takes the messages with <see cref="RunDispatch"/>.
/// </summary>
public sealed partial class RTC : Link
{
    /// <summary>Microseconds of silence after which the connection is lost.</summary>
    private const long ConnectionTimeout = 15_000_000;
    /// <summary>Microseconds: if <see cref="Update"/> wasn't called for longer than this, the machine was too busy.</summary>
    private const long LongestPause = 1_000_000;

    private const int UDPIPHeaders = 28;
    private const int ZorthReliableHeaders = 20;
    private const int ZorthUnreliableHeaders = 12;

    private sealed record ConnectParams(uint SessionID, byte[] ClientSecret, byte[] ServerSecret, IPEndPoint Server, int ProtocolVersion, bool SendHello);

    private readonly OpenPort m_open;
    private readonly Lock m_stateLock = new();
    private readonly byte[] m_buf = new byte[DatagramLayout.LongestDatagram];
    private IDatagramPort? m_port;
    private ConnectParams? m_connectParams;
    private long m_receiveByteCounter;
    private long m_receivePayloadByteCounter;
    private long m_lastReceived;
    private long m_lastUpdate;
    private long m_instanceCreatedAt;
    private int m_state;

    public RTC(bool multiThreaded, TimeProvider? clock = null, OpenPort? open = null)
        : base(false, clock ?? GameTime.Provider)
    {
        IsMultiThreaded = multiThreaded;
        m_open = open ?? (server => new UdpPort(server));
        TimeSync = new TimeSync(this);
        Trace.TraceInformation("Running networking in {0} thread", multiThreaded ? "background" : "main");
    }

    /// <summary>Raised on the thread that made the change, normally the network's.</summary>
    public event StateChangedEvent? StateChanged;

    public bool IsMultiThreaded { get; }

    /// <summary>Whether the connection stays open, however long the server is silent.</summary>
    public bool NoTimeout { get; set; }

    public TimeSync TimeSync { get; private set; }

    public IPEndPoint? EndPoint { get; private set; }

    public ConnState State => (ConnState)Volatile.Read(ref m_state);

    public bool AreChannelsOpen => State is ConnState.Connecting or ConnState.Established;

    /// <summary>When the last datagram came, by <see cref="ConnectionLocalClock"/>.</summary>
    public long LastReceived => Interlocked.Read(ref m_lastReceived);

    public bool ConnectionHasTimedOut => ConnectionLocalClock - LastReceived > ConnectionTimeout;

    /// <summary>In seconds.</summary>
    public float TimeSinceLastPacket => (ConnectionLocalClock - LastReceived) * 0.000001f;

    /// <summary>Microseconds since this connection began.</summary>
    public long ConnectionLocalClock => RTT.Now;

    /// <summary>Microseconds since the map instance began.</summary>
    public long InstanceLocalClock => ConnectionClockToInstanceClock(ConnectionLocalClock);

    public long ConnectionClockToInstanceClock(long t) => t - Interlocked.Read(ref m_instanceCreatedAt);

    public long InstanceClockToConnectionClock(long t) => t + Interlocked.Read(ref m_instanceCreatedAt);

    public override uint CurrentFrame => FrameId();

    /// <summary>The number of the server's frame at a time of the instance clock, or now.</summary>
    public uint FrameId(long? instanceClock = null) =>
        unchecked((uint)(TimeSync.LocalToRemote(instanceClock ?? InstanceLocalClock) * Frames.PerSecond / 1_000_000));

    public Frame MakeFrame(uint frame) =>
        new(frame, SyncedTime.FromRemoteClock(Interlocked.Read(ref m_instanceCreatedAt) + (long)(frame * 1_000_000UL / Frames.PerSecond)));

    /// <summary>Advances the frame clock; called by the main thread at the start of each of its frames.</summary>
    public void UpdateTime(ref Frame frame, ref long frameFixedNow)
    {
        var now = ConnectionLocalClock;
        // A new connection starts its clock again.
        TimeSync.UpdateDelta(Math.Max(0, now - frameFixedNow));
        frame = MakeFrame(FrameId(ConnectionClockToInstanceClock(now)));
        frameFixedNow = now;
    }

    /// <summary>Restarts the frame clock for a new map instance. The message says how long after the last instance's frame 0 the new one's is.</summary>
    public void SetInstanceCreatedAt(Proto.Self self)
    {
        Interlocked.Add(ref m_instanceCreatedAt, self.clock_offset);
        RestartFrames();
    }

    /// <summary>Connects to a server: at once, or with several threads in the network thread's next pass.</summary>
    public void BeginConnect(uint sessionId, byte[] clientSecret, byte[] serverSecret, IPEndPoint endpoint, int protocolVersion, bool sendHello)
    {
        if (IsMultiThreaded)
            Interlocked.Exchange(ref m_connectParams, new ConnectParams(sessionId, clientSecret, serverSecret, endpoint, protocolVersion, sendHello));
        else
            Connect(sessionId, clientSecret, serverSecret, endpoint, protocolVersion, sendHello);
    }

    private void Connect(uint sessionId, byte[] clientSecret, byte[] serverSecret, IPEndPoint endpoint, int protocolVersion, bool sendHello)
    {
        Trace.TraceInformation("RTC: Connecting to {0}", endpoint);
        EndPoint = endpoint;
        ResetSocket();
        Restart(sessionId, clientSecret, serverSecret, protocolVersion);
        Interlocked.Exchange(ref m_lastReceived, ConnectionLocalClock);
        Interlocked.Exchange(ref m_instanceCreatedAt, 0);
        TimeSync = new TimeSync(this);
        Transition(ConnEvent.Connect);
        if (sendHello)
            SendInternal<Proto.Hello>(null, ChannelId.Control);
    }

    /// <summary>Replaces the socket by a new one. False if no server has been named yet.</summary>
    public bool ResetSocket()
    {
        m_port?.Dispose();
        m_port = null;
        if (EndPoint == null)
            return false;
        m_port = m_open(EndPoint);
        return true;
    }

    /// <summary>Receives, acknowledges and resends what is due. Called again and again, by the network thread if there is one.</summary>
    public void Update()
    {
        IgnoreOwnPause();
        UpdateConnectionStatus();
        if (Interlocked.Exchange(ref m_connectParams, null) is { } p)
            Connect(p.SessionID, p.ClientSecret, p.ServerSecret, p.Server, p.ProtocolVersion, p.SendHello);
        if (!AreChannelsOpen)
            return;
        // While the main thread is behind, datagrams stay in the socket. That isn't the server's silence.
        if (IsQueueFull)
            Interlocked.Exchange(ref m_lastReceived, ConnectionLocalClock);
        while (!IsQueueFull && ReceiveMessage())
        {
        }
        UpdateChannels();
        TimeSync.Update();
    }

    /// <summary>Doesn't count the time in which this thread didn't run as silence of the server.</summary>
    private void IgnoreOwnPause()
    {
        var now = ConnectionLocalClock;
        if (now - m_lastUpdate > LongestPause)
            Interlocked.Add(ref m_lastReceived, now - Math.Max(m_lastUpdate, LastReceived));
        m_lastUpdate = now;
    }

    /// <summary>Called after a pause that the game itself made: it does count as silence, since the server has heard nothing either.</summary>
    internal void EndWantedPause() => m_lastUpdate = ConnectionLocalClock;

    /// <summary>Waits for the next datagram, at most 10 ms.</summary>
    internal void WaitForDatagram()
    {
        if (m_port is not { } port || !AreChannelsOpen || IsQueueFull)
        {
            Thread.Sleep(10);
            return;
        }
        try
        {
            port.Wait(TimeToWait(10_000));
        }
        catch (Exception e) when (e is SocketException or ObjectDisposedException)
        {
            Thread.Sleep(10);
        }
    }

    private bool ReceiveMessage()
    {
        int length;
        try
        {
            length = m_port?.Receive(m_buf) ?? 0;
        }
        catch (SocketException e)
        {
            Trace.TraceWarning("recvfrom(): {0}", e.SocketErrorCode);
            if (e.SocketErrorCode is SocketError.Shutdown or SocketError.NotConnected)
                ResetSocket();
            return false;
        }
        if (length <= 0)
            return false;
        if (State == ConnState.Connecting)
            Transition(ConnEvent.ReceiveFirst);
        HandleMessage(length);
        return true;
    }

    private void HandleMessage(int length)
    {
        if (length < RecvLayout.Smallest)
            return;
        var now = ConnectionLocalClock;
        Interlocked.Exchange(ref m_lastReceived, now);
        RXBps.Push(length + UDPIPHeaders, now);
        var isReliable = new Sequence(ClientUtil.ReadUInt32(m_buf, RecvLayout.Word)).Id is 0 or 1 or 3;
        Interlocked.Add(ref m_receiveByteCounter, length + UDPIPHeaders);
        Interlocked.Add(ref m_receivePayloadByteCounter, length - (isReliable ? ZorthReliableHeaders : ZorthUnreliableHeaders));
        HandleDatagram(m_buf, length);
    }

    public long GetReceivedBytes() => Interlocked.Read(ref m_receiveByteCounter);

    public long GetReceivedPayloadBytes() => Interlocked.Read(ref m_receivePayloadByteCounter);

    public void ResetReceivedBytes()
    {
        Interlocked.Exchange(ref m_receiveByteCounter, 0);
        Interlocked.Exchange(ref m_receivePayloadByteCounter, 0);
    }

    /// <summary>Ends the connection if it is silent or broken; true if it is open.</summary>
    public bool UpdateConnectionStatus()
    {
        if (AreChannelsOpen && (IsBroken || (ConnectionHasTimedOut && !NoTimeout)))
            Transition(ConnEvent.Timeout);
        return AreChannelsOpen;
    }

    /// <summary>Acknowledges on every reliable channel.</summary>
    public void Acknowledge()
    {
        foreach (var channel in Channels)
        {
            if (channel is { IsReliable: true })
                channel.SendAck();
        }
    }

    private void Transition(ConnEvent cause)
    {
        lock (m_stateLock)
        {
            switch (State, cause)
            {
                case (ConnState.Created or ConnState.TimedOut or ConnState.SessionEnded, ConnEvent.Connect):
                    SetState(ConnState.Connecting, cause);
                    break;
                case (ConnState.Established, ConnEvent.Connect):
                    Acknowledge();
                    break;
                case (ConnState.Connecting or ConnState.Established, ConnEvent.Timeout):
                    Trace.TraceWarning("Connection timed out.");
                    SetState(ConnState.TimedOut, cause);
                    break;
                case (ConnState.Connecting, ConnEvent.ReceiveFirst):
                    SetState(ConnState.Established, cause);
                    break;
                case (ConnState.TimedOut, ConnEvent.ReceiveFirst):
                    Trace.TraceWarning("Received first packet for connection but already timed out.");
                    break;
                case (ConnState.Established, ConnEvent.SessionEnded):
                    Trace.TraceInformation("Session ended.");
                    SetState(ConnState.SessionEnded, cause);
                    break;
                default:
                    Trace.TraceWarning("RTC: Ignored event {0} in state {1}.", cause, State);
                    break;
            }
        }
    }

    private void SetState(ConnState to, ConnEvent cause)
    {
        var from = (ConnState)Interlocked.Exchange(ref m_state, (int)to);
        if (from == to)
            return;
        StateChanged?.Invoke(this, from, to, cause);
        Trace.TraceInformation("RTC State: {0} -> {1} ({2})", from, to, cause);
    }

    /// <summary>Returns a function that tells whether the server has received all that was sent on a channel until now. Its answers have come by then, too.</summary>
    public Func<bool> MakeReceipt(ChannelId id)
    {
        lock (this)
        {
            if (GetChannel(id) is not { } channel)
                return () => true;
            var number = channel.Newest;
            return () =>
            {
                lock (this)
                    return channel.IsConfirmed(number);
            };
        }
    }

    /// <summary>Sends a message if there is no network thread.</summary>
    public void Send<T>(T? message, ChannelId channel) where T : class
    {
        if (IsMultiThreaded)
            throw new InvalidOperationException("Can't use RTC.Send with multi-threaded networking.");
        SendInternal(message, channel);
    }

    /// <summary>Sends a message at once, on the caller's thread, if there is a network thread.</summary>
    public void Enqueue<T>(T? message, ChannelId channel) where T : class
    {
        if (!IsMultiThreaded)
            throw new InvalidOperationException("Can't use RTC.Enqueue with single-threaded networking.");
        lock (this)
            SendInternal(message, channel);
    }

    internal void SendInternal<T>(T? message, ChannelId channel) where T : class
    {
        if (!AreChannelsOpen)
            return;
        if (!MessageTypes.Opcodes.TryGetValue(typeof(T), out var opcode))
        {
            Trace.TraceError("Trying to send message of type {0} but opcode not found", typeof(T).Name);
            return;
        }
        if (message is Proto.Hello || typeof(T) == typeof(Proto.Hello))
            Log.Info("transmit Proto.Hello");
        SendMessage(opcode, message, channel);
    }

    internal override void SendSequenceUpdate(ChannelId channel) => SendInternal(new Proto.SequenceUpdate(), channel);

    protected override void Transmit(ReadOnlySpan<byte> datagram)
    {
        for (var attempt = 0; attempt < 5 && m_port != null; attempt++)
        {
            try
            {
                m_port.Send(datagram);
                return;
            }
            catch (SocketException e)
            {
                Trace.TraceWarning("sendto(): {0}", e.SocketErrorCode);
                if (e.SocketErrorCode is not (SocketError.Shutdown or SocketError.NotConnected or SocketError.HostUnreachable or SocketError.NetworkUnreachable))
                    return;
                ResetSocket();
                if (e.SocketErrorCode == SocketError.NetworkUnreachable)
                    return;
            }
        }
    }

    protected override void Received(Channel channel, ushort opcode, Type type, object message, uint fullSequence)
    {
        switch (message)
        {
            case Proto.TimeSync timeSync:
                TimeSync.Handle(timeSync);
                return;
            case Proto.LargePacket segment:
                channel.HandleLargePacket(segment, fullSequence);
                return;
            case Proto.MessageBundle bundle:
                HandleMessageBundle(bundle, channel, fullSequence);
                return;
            case Proto.Self self:
                SetInstanceCreatedAt(self);
                break;
            case Proto.SessionEnded:
                // Nothing is sent any more after this.
                channel.SendAck();
                Transition(ConnEvent.SessionEnded);
                break;
        }
        DispatchMessage(channel, type, message, fullSequence);
    }

    private void HandleMessageBundle(Proto.MessageBundle bundle, Channel channel, uint fullSequence)
    {
        foreach (var inner in bundle.messages)
        {
            try
            {
                var data = inner.Data ?? [];
                DispatchReceived(channel, (ushort)inner.opcode, data, 0, data.Length, fullSequence);
            }
            catch (Exception e)
            {
                // The other messages of the bundle are still good.
                Drops.Add("undecodable", e);
            }
        }
    }

    internal void Close()
    {
        lock (this)
        {
            m_port?.Dispose();
            m_port = null;
        }
    }
}
