namespace Zorth.Rules.Net;

/// <summary>Sums samples in windows of time and tells their rate.</summary>
public sealed class StatSampler(long samplingWindow, float ratio, int windowCount, long t0)
{
    private readonly Lock m_lock = new();
    private readonly Queue<float> m_samples = new();
    private long m_base = t0;
    private float m_acc;
    private float m_latest;

    public void Push(float sample, long t)
    {
        lock (m_lock)
        {
            m_acc += sample;
            if (t - m_base <= samplingWindow)
                return;
            m_samples.Enqueue(m_latest = m_acc);
            if (m_samples.Count > windowCount)
                m_samples.Dequeue();
            m_base = t;
            m_acc = 0;
        }
    }

    /// <summary>Over the windows kept; 0 before the first has closed.</summary>
    public float Mean
    {
        get
        {
            lock (m_lock)
            {
                var sum = 0f;
                foreach (var sample in m_samples)
                    sum += sample;
                return m_samples.Count == 0 ? 0 : sum / m_samples.Count * ratio / samplingWindow;
            }
        }
    }

    /// <summary>Of the newest closed window.</summary>
    public float Latest
    {
        get
        {
            lock (m_lock)
                return m_latest * ratio / samplingWindow;
        }
    }
}
