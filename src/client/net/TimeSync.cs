using Zorth.Engine;

namespace Zorth.Client.Net;

/// <summary>Measures how far the server's clock is ahead of ours, and moves the offset in use towards that in small steps.</summary>
public sealed class TimeSync(RTC rtc)
{
    /// <summary>Microseconds between the first requests.</summary>
    public const long InitInterval = 50_000;
    /// <summary>Microseconds between requests later on.</summary>
    public const long Interval = 3_000_000;
    public const int InitSamples = 20;

    /// <summary>Milliseconds: if a measurement differs by more than this and half the round trip, one of the clocks has jumped.</summary>
    private const double LargestDeviation = 250;

    /// <summary>Microseconds: a larger difference is made up for at once instead of in steps.</summary>
    private const long LargestGradualChange = 1_000_000;

    /// <summary>The last measured offsets, in milliseconds.</summary>
    private readonly double[] m_delta = new double[40];
    private readonly Proto.TimeSync m_request = new();
    private long m_lastTimeSync = rtc.ConnectionLocalClock;
    private long m_deltaMean;
    private long m_deltaMeanTarget;
    private long m_count;
    private int m_index;

    /// <summary>The offset in use, in microseconds.</summary>
    public long Delta => Interlocked.Read(ref m_deltaMean);

    public bool IsReady => Interlocked.Read(ref m_count) > InitSamples;

    public long LocalToRemote(long t) => t + Delta;

    public long RemoteToLocal(long t) => t - Delta;

    /// <summary>Sends a request for the server's time when one is due.</summary>
    public void Update()
    {
        var now = rtc.ConnectionLocalClock;
        if (now - m_lastTimeSync <= (m_count < InitSamples ? InitInterval : Interval))
            return;
        m_lastTimeSync = now;
        m_request.sent_at = now;
        rtc.SendInternal(m_request, Proto.Channel.Semantic.Physics);
    }

    /// <summary>Measures the offset by the server's reply, or replies to its own request.</summary>
    public void Handle(Proto.TimeSync message)
    {
        if (message.reply_atSpecified)
        {
            var rtt = rtc.ConnectionLocalClock - message.sent_at;
            if (rtt < 0)
            {
                Log.Error("timesync arrived before sent; clock changed?");
                return;
            }
            rtc.RTT.Update(rtt);
            var offset = (message.reply_at - message.sent_at - rtt / 2) * 0.001;
            // One of the machines slept, and its clock with it: earlier measurements no longer hold.
            if (m_count > 0 && Math.Abs(offset - m_deltaMeanTarget * 0.001) > LargestDeviation + rtt * 0.0005)
                (m_count, m_index) = (0, 0);
            m_delta[m_index] = offset;
            m_index = (m_index + 1) % m_delta.Length;
            var count = Math.Min(m_count + 1, m_delta.Length);
            var mean = 0.0;
            for (var i = 0; i < count; i++)
                mean += (m_delta[i] - mean) / (i + 1);
            Interlocked.Exchange(ref m_deltaMeanTarget, (long)(mean * 1000));
            Interlocked.Exchange(ref m_count, count);
        }
        else
        {
            message.reply_at = rtc.ConnectionLocalClock;
        }
        rtc.SendInternal(message, Proto.Channel.Semantic.Physics);
    }

    /// <summary>Moves the offset in use towards the measured one; dt is the time since the last call in microseconds.</summary>
    public void UpdateDelta(long dt)
    {
        var diff = Interlocked.Read(ref m_deltaMeanTarget) - Delta;
        if (diff == 0)
            return;
        if (diff > LargestGradualChange)
        {
            Interlocked.Add(ref m_deltaMean, diff);
            return;
        }
        var rate = Math.Clamp(dt == 0 ? 0 : 1_000_000 / dt, 10, 120);
        var step = diff / rate;
        if (Math.Abs(step) < dt / 10)
        {
            step = step < 0 ? -(dt / 10) : dt / 10;
            if (Math.Abs(step) > Math.Abs(diff))
                step = diff;
        }
        // The server's clock as we see it never runs backwards.
        step = Math.Max(step, -dt);
        Interlocked.Add(ref m_deltaMean, step);
    }
}
