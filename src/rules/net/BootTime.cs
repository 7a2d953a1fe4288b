namespace Zorth.Rules.Net;

/// <summary>A monotonic clock in microseconds, readable from any thread.</summary>
public sealed class BootTime(TimeProvider provider)
{
    private readonly long m_frequency = provider.TimestampFrequency;
    private long m_previous;

    /// <summary>Raised with the previous and the new time when the device's clock went back.</summary>
    public static event Action<long, long>? Jumped;

    public long Time
    {
        get
        {
            var ticks = provider.GetTimestamp();
            var now = m_frequency % 1_000_000 == 0
                ? ticks / (m_frequency / 1_000_000)
                : (long)((Int128)ticks * 1_000_000 / m_frequency);
            var previous = Interlocked.Exchange(ref m_previous, now);
            // Two threads may pass each other by less than this.
            if (now < previous - 1000)
                Jumped?.Invoke(previous, now);
            return now;
        }
    }
}
