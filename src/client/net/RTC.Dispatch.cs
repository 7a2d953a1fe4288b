using System.Collections.Concurrent;
using Zorth.Rules.Net;

namespace Zorth.Client.Net;

public delegate void OnMessageDelegate<in T>(T message);

public delegate void OnMessageFrameDelegate<in T>(T message, Frame? frame);

public delegate void OnTypelessMessageDelegate(object message, Frame? frame);

// From the decoded message to its listeners, on the main thread.
public sealed partial class RTC
{
    private const int QueueLength = 1024;

    private readonly ConcurrentQueue<DispatchJob> m_recvQueue = new();
    private readonly Queue<DispatchJob> m_deferred = new();
    private readonly Dictionary<Type, List<KeyValuePair<Delegate, OnTypelessMessageDelegate>>> m_listeners =
        MessageTypes.Opcodes.Keys.ToDictionary(type => type, _ => new List<KeyValuePair<Delegate, OnTypelessMessageDelegate>>());

    private List<KeyValuePair<Delegate, OnTypelessMessageDelegate>>? m_dispIter;
    private int m_dispIx;
    private int m_dispMax;

    /// <summary>Raised for every message, before its listeners are called.</summary>
    public event Action<object, Frame?>? OnMessage;

    /// <summary>While true, messages are kept back; afterwards they are delivered in order.</summary>
    public bool DeferMessages { get; set; }

    private bool IsQueueFull => m_recvQueue.Count >= QueueLength;

    private void DispatchMessage(Channel channel, Type type, object message, uint fullSequence)
    {
        Frame? frame = null;
        if (!channel.IsReliable)
            frame = MakeFrame(message is Proto.PhysUpdate { timestampSpecified: true } update ? update.timestamp : fullSequence);
        m_recvQueue.Enqueue(new DispatchJob(frame, message, type));
    }

    /// <summary>Queues a message for delivery as if it had been received.</summary>
    internal void Hear(object message, Frame? frame = null) => m_recvQueue.Enqueue(new DispatchJob(frame, message, message.GetType()));

    /// <summary>Delivers the messages received since the last call; called by the main thread once a frame.</summary>
    public void RunDispatch()
    {
        // A job leaves the queue before its listeners run: if one throws, it isn't delivered again; if one sets DeferMessages, the rest stays in order.
        while (!DeferMessages && m_deferred.TryDequeue(out var job))
            Deliver(job);
        while (m_recvQueue.TryDequeue(out var job))
        {
            if (job.Message is Proto.Self)
            {
                // It restarts the frame clock, which must be updated before the messages that follow are delivered.
                m_deferred.Enqueue(job);
                return;
            }
            if (DeferMessages || m_deferred.Count > 0)
                m_deferred.Enqueue(job);
            else
                Deliver(job);
        }
    }

    private void Deliver(DispatchJob job)
    {
        OnMessage?.Invoke(job.Message, job.Frame);
        if (!m_listeners.TryGetValue(job.Type, out m_dispIter))
            return;
        m_dispIx = 0;
        m_dispMax = m_dispIter.Count;
        try
        {
            for (; m_dispIx < m_dispMax; m_dispIx++)
                m_dispIter[m_dispIx].Value(job.Message, job.Frame);
        }
        finally
        {
            m_dispIter = null;
        }
    }

    public void AddListener<T>(OnMessageDelegate<T> listener) => AddListener(listener, (message, _) => listener((T)message), typeof(T));

    public void AddListener<T>(OnMessageFrameDelegate<T> listener) => AddListener(listener, (message, frame) => listener((T)message, frame), typeof(T));

    public void AddListener(Delegate key, OnTypelessMessageDelegate listener, Type type)
    {
        var list = m_listeners[type];
        list.Add(new(key, listener));
        if (list == m_dispIter)
            m_dispMax++;
    }

    public void RemoveListener<T>(OnMessageDelegate<T> listener) => RemoveListener(listener, typeof(T));

    public void RemoveListener<T>(OnMessageFrameDelegate<T> listener) => RemoveListener(listener, typeof(T));

    public void RemoveListener(Delegate listener, Type type) => Remove(m_listeners[type], listener, null);

    /// <summary>The number of all listeners, for tests: if it grows with each map, some are never removed.</summary>
    internal int CountListeners() => m_listeners.Values.Sum(list => list.Count);

    /// <summary>Removes every listener that is a method of this object, or a static one of its class.</summary>
    public void RemoveListenersForTarget(object target)
    {
        foreach (var list in m_listeners.Values)
            Remove(list, null, target);
    }

    private static bool BelongsTo(Delegate listener, object target)
    {
        if (ReferenceEquals(listener.Target, target))
            return true;
        var (home, type) = (listener.Method.DeclaringType, target.GetType());
        // The compiler puts a lambda that captures nothing into a nested class of this name.
        return listener.Target == null && home == type || home is { IsNested: true, Name: "<>c" } && home.DeclaringType == type;
    }

    private void Remove(List<KeyValuePair<Delegate, OnTypelessMessageDelegate>> list, Delegate? listener, object? target)
    {
        for (var i = list.Count - 1; i >= 0; i--)
        {
            var key = list[i].Key;
            if (listener != null ? !key.Equals(listener) : !BelongsTo(key, target!))
                continue;
            list.RemoveAt(i);
            if (list != m_dispIter)
                continue;
            m_dispMax--;
            if (i <= m_dispIx)
                m_dispIx--;
        }
    }
}
