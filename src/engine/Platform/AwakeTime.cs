namespace Zorth.Engine;

/// <summary>
/// The system's clock, but for pauses in which the whole process stood still, as on a sleeping machine: its time stamp leaves them out.
/// Two ends of a connection that read the same one miss nothing of each other. The calendar goes on.
/// </summary>
public sealed class AwakeTime(TimeProvider world) : TimeProvider
{
    /// <summary>Whoever is awake asks far more often.</summary>
    private readonly long m_longest = world.TimestampFrequency;

    private readonly Lock m_lock = new();
    private long m_last = world.GetTimestamp();
    private long m_slept;

    public override long TimestampFrequency => world.TimestampFrequency;

    public override TimeZoneInfo LocalTimeZone => world.LocalTimeZone;

    public override long GetTimestamp()
    {
        lock (m_lock)
        {
            var now = world.GetTimestamp();
            if (now - m_last > m_longest)
                m_slept += now - m_last;
            m_last = now;
            return now - m_slept;
        }
    }

    public override DateTimeOffset GetUtcNow() => world.GetUtcNow();
}
