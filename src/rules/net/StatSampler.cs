namespace Zorth.Rules.Net;

/// <summary>Measures a rate, such as bytes a second, by summing samples in time windows.</summary>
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

    /// <summary>The mean rate over the last windows; 0 before the first one has ended.</summary>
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

    /// <summary>The rate in the last window that has ended.</summary>
    public float Latest
    {
        get
        {
            lock (m_lock)
                return m_latest * ratio / samplingWindow;
        }
    }
}
