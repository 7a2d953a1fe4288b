using System.Net;
using Zorth.Engine;
using Zorth.Rules.Net;
using ChannelId = Zorth.Proto.Channel.Semantic;

namespace Zorth.Client.Net;

/// <summary>Called when the connection is lost.</summary>
/// <param name="hasReceivedUdpPackets">False if the server never answered at all.</param>
public delegate void ConnectionTimeoutDelegate(bool hasReceivedUdpPackets);

/// <summary>The object through which the game sends and receives the realtime server's messages. Received ones are delivered before any other behaviour updates.</summary>
[UpdateOrder(UpdateOrders.Connection)]
public sealed class RealtimeConnection : SingletonPersistentBehaviour<RealtimeConnection>, IConnectionClock, Trace.IListener
{
    /// <summary>A login without an answer after this time is given up when the player returns to the window.</summary>
    private static readonly TimeSpan s_loginPatience = TimeSpan.FromSeconds(15);

    /// <summary>Taken while the game is paused: the network thread waits for it.</summary>
    private readonly SemaphoreSlim m_gate = new(1, 1);
    private Thread? m_networkThread;
    private volatile bool m_closing;
    private bool m_holdsGate;
    private bool m_disablePausing;
    private bool m_noTimeout;
    private long m_connectionTimeoutEvents;
    private long m_connectionFailedEvents;
    private Frame m_currentUpdateFrame;
    private long m_frameFixedNow;

    /// <summary>Whether the network has a thread of its own. Headless sessions switch it off, so that each run is the same.</summary>
    public static bool IsMultiThreaded { get; set; } = true;

    /// <summary>Opens the port of the next connection, for tests; null means a socket.</summary>
    public static OpenPort? OpenPort { get; set; }

    /// <summary>Raised when the player returns to the window and the connection was lost meanwhile.</summary>
    public static event Action? RebootWanted;

    /// <summary>Raised when the connection's object was made.</summary>
    public static event Action? OnSetup;
    /// <summary>Raised when the connection's object was destroyed.</summary>
    public static event Action? OnTeardown;

    /// <summary>Raised on the main thread, at most once a frame.</summary>
    public event ConnectionTimeoutDelegate? ConnectionTimeout;

    public RTC RTC { get; private set; } = null!;

    /// <summary>When the current login request was sent; null if none is waiting for its answer.</summary>
    public DateTime? LoginStarted { get; set; }

    public static bool IsTimeSyncReady => Instance is { RTC: { } rtc } && rtc.TimeSync.IsReady;

    public uint SessionID => RTC.SessionID;

    public bool AreChannelsOpen => RTC.AreChannelsOpen;

    public bool IsConnectionEstablished => RTC.State == ConnState.Established;

    /// <summary>While true, messages are kept back, such as during the load of a map; afterwards they are delivered in order.</summary>
    public bool DeferMessages
    {
        get => RTC.DeferMessages;
        set => RTC.DeferMessages = value;
    }

    /// <summary>The server's frame at the start of the current update.</summary>
    public Frame Frame => m_currentUpdateFrame;

    /// <summary>Microseconds since the connection began, at the start of the current update.</summary>
    public long FrameFixedConnectionLocalClock => m_frameFixedNow;

    long IConnectionClock.ConnectionLocalClock => RTC.ConnectionLocalClock;

    long IConnectionClock.LocalToRemote(long microseconds) => RTC.TimeSync.LocalToRemote(microseconds);

    long IConnectionClock.ConnectionClockToInstanceClock(long microseconds) => RTC.ConnectionClockToInstanceClock(microseconds);

    public Frame MakeFrame(uint frame) => RTC.MakeFrame(frame);

    /// <summary>Seconds from now to a frame of the server; negative if it has passed.</summary>
    public float SecondsTo(uint frame) => Frame.FramesToSeconds(frame - m_currentUpdateFrame.Id);

    /// <summary>Waits until a frame of the server, or until so many seconds before it.</summary>
    public static Wait WaitFor(uint frame, float secondsBefore = 0) => Wait.Until(() => !(Instance?.SecondsTo(frame) > secondsBefore));

    /// <summary>Sends a message at once; null sends one without any field set. Does nothing if there is no connection.</summary>
    public static void Send<T>(T? message, ChannelId channel = ChannelId.Control) where T : class
    {
        if (Instance is not { RTC: { } rtc })
            return;
        if (!MayUse<T>())
        {
            Log.Warning($"{typeof(T).Name} is for developers: the game must be started with --developer");
            return;
        }
        if (rtc.IsMultiThreaded)
            rtc.Enqueue(message, channel);
        else
            rtc.Send(message, channel);
        if (channel == ChannelId.Control)
            Presses.Await(rtc.MakeReceipt(channel));
    }

    private static bool MayUse<T>() => DeveloperMode.IsOn || !MessageTypes.IsForDevelopers(typeof(T));

    public static void AddListener<T>(OnMessageDelegate<T> listener)
    {
        if (MayUse<T>())
            Instance?.RTC.AddListener(listener);
    }

    public static void AddListener<T>(OnMessageFrameDelegate<T> listener)
    {
        if (MayUse<T>())
            Instance?.RTC.AddListener(listener);
    }

    public static void RemoveListener<T>(OnMessageDelegate<T> listener) => Instance?.RTC.RemoveListener(listener);

    public static void RemoveListener<T>(OnMessageFrameDelegate<T> listener) => Instance?.RTC.RemoveListener(listener);

    public static void RemoveListenersForTarget(object target) => Instance?.RTC.RemoveListenersForTarget(target);

    /// <summary>For developers: switches whether the connection stays open, however long the server is silent.</summary>
    public static void ToggleNoTimeout()
    {
        if (Instance is { } me)
            me.RTC.NoTimeout = me.m_noTimeout = !me.m_noTimeout;
    }

    public void Connect(uint sessionId, byte[] clientSecret, byte[] serverSecret, IPEndPoint endpoint, int protocolVersion, bool sendHello) =>
        RTC.BeginConnect(sessionId, clientSecret, serverSecret, endpoint, protocolVersion, sendHello);

    /// <summary>Keeps the connection alive through the next pause, such as one for a purchase or a login elsewhere.</summary>
    public void DisableThreadPausingUntilNextResume() => m_disablePausing = true;

    public void EnableThreadPausing() => m_disablePausing = false;

    protected override void OnCreate()
    {
        if (!AwakeBase())
            return;
        Trace.Listener = IsMultiThreaded ? this : new Trace.EngineLogListener();
        RTC = new RTC(IsMultiThreaded, open: OpenPort);
        RTC.StateChanged += RTC_StateChanged;
        SyncedTime.Connection = this;
        OnSetup?.Invoke();
        if (!IsMultiThreaded)
            return;
        m_networkThread = new Thread(RunNetwork) { Name = "Network", IsBackground = true };
        m_networkThread.Start();
    }

    private void RTC_StateChanged(RTC rtc, ConnState from, ConnState to, ConnEvent cause)
    {
        if (to == ConnState.TimedOut)
            Interlocked.Increment(ref from == ConnState.Established ? ref m_connectionTimeoutEvents : ref m_connectionFailedEvents);
    }

    protected override void OnUpdate()
    {
        RTC.UpdateTime(ref m_currentUpdateFrame, ref m_frameFixedNow);
        if (Interlocked.Exchange(ref m_connectionTimeoutEvents, 0) > 0)
        {
            Log.Warning($"The connection is lost, {RTC.TimeSinceLastPacket:0.0} s after the last packet");
            ConnectionTimeout?.Invoke(true);
        }
        else if (Interlocked.Exchange(ref m_connectionFailedEvents, 0) > 0)
            ConnectionTimeout?.Invoke(false);
        if (!RTC.IsMultiThreaded)
            RTC.Update();
        RTC.RunDispatch();
    }

    private void RunNetwork()
    {
        try
        {
            while (!m_closing)
            {
                if (!m_gate.Wait(0))
                {
                    m_gate.Wait();
                    RTC.EndWantedPause();
                }
                m_gate.Release();
                lock (RTC)
                    RTC.Update();
                RTC.WaitForDatagram();
            }
        }
        catch (Exception e)
        {
            Log.Exception(e, "NetworkThread");
        }
        finally
        {
            if (!m_closing)
                Interlocked.Increment(ref m_connectionTimeoutEvents);
        }
    }

    protected override void OnPause(bool paused)
    {
        if (paused)
        {
            if (m_disablePausing || m_holdsGate)
                return;
            m_gate.Wait();
            m_holdsGate = true;
            return;
        }
        OpenGate();
        m_disablePausing = false;
    }

    private void OpenGate()
    {
        if (m_holdsGate)
            m_gate.Release();
        m_holdsGate = false;
    }

    protected override void OnFocus(bool focused)
    {
        if (!focused || RTC == null!)
            return;
        RTC.UpdateConnectionStatus();
        var isLoginStuck = RTC.State == ConnState.Created && LoginStarted is { } started && GameTime.UtcNow.UtcDateTime - started > s_loginPatience;
        if (RTC.State != ConnState.TimedOut && !isLoginStuck)
            return;
        Log.Info("Connection timed out while in background, fast reboot.");
        RebootWanted?.Invoke();
    }

    protected override void OnDestroy()
    {
        var isMe = ReferenceEquals(Instance, this);
        base.OnDestroy();
        if (!isMe)
            return;
        m_closing = true;
        OpenGate();
        m_networkThread?.Join();
        RTC.Close();
        if (ReferenceEquals(SyncedTime.Connection, this))
            SyncedTime.Connection = null;
        OnTeardown?.Invoke();
    }

    // With a network thread the transport's traces are left out: there would be many a second.
    void Trace.IListener.LogFormat(string format, params object?[] args) { }
    void Trace.IListener.LogWarningFormat(string format, params object?[] args) { }
    void Trace.IListener.LogErrorFormat(string format, params object?[] args) { }
}
