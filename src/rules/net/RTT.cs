namespace Zorth.Rules.Net;

/// <summary>The clock of a connection, which starts at 0, and the estimated round trip time, all in microseconds.</summary>
public sealed class RTT
{
    public const double Gain = 0.125;
    public const double DeviationGain = 0.25;

    private readonly BootTime m_clock;
    private readonly long m_t0;
    private long m_approx;
    private long m_dev = 2_000_000;

    public RTT(BootTime clock)
    {
        m_clock = clock;
        m_t0 = clock.Time;
    }

    public long Now => m_clock.Time - m_t0;

    public long Roundtrip => Interlocked.Read(ref m_approx);

    public long Timeout => m_approx + 4 * m_dev;

    public void Update(long sample)
    {
        var err = sample - m_approx;
        Interlocked.Exchange(ref m_approx, (long)(m_approx + err * Gain));
        m_dev = (long)(m_dev + (Math.Abs(err) - m_dev) * DeviationGain);
    }
}
