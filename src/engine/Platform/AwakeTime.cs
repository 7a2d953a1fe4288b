namespace Zorth.Engine;

/// <summary>
/// The system's clock, whose time stamp leaves out the pauses in which the whole process stood still, as on a sleeping machine. So a connection within
/// the process doesn't time out after such a pause. Date and time of day go on as usual.
/// </summary>
public sealed class AwakeTime(TimeProvider source) : TimeProvider
{
    /// <summary>A longer time between two calls counts as a pause: while the process runs, it asks far more often.</summary>
    private readonly long m_minPause = source.TimestampFrequency;

    private readonly Lock m_lock = new();
    private long m_last = source.GetTimestamp();
    private long m_paused;

    public override long TimestampFrequency => source.TimestampFrequency;

    public override TimeZoneInfo LocalTimeZone => source.LocalTimeZone;

    public override long GetTimestamp()
    {
        lock (m_lock)
        {
            var now = source.GetTimestamp();
            if (now - m_last > m_minPause)
                m_paused += now - m_last;
            m_last = now;
            return now - m_paused;
        }
    }

    public override DateTimeOffset GetUtcNow() => source.GetUtcNow();
}
