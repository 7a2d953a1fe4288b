namespace Zorth.Engine;

/// <summary>A bar: what was just lost stays pale for a moment and drains after, what would be gained is shown behind the rest.</summary>
public sealed class Gauge : Behaviour
{
    private const float WaitSeconds = 0.35f, DrainPerSecond = 0.7f;

    [Bound] private float m_value;
    [Bound] private float m_gain;
    [Bound] private Image? m_filled;
    [Bound] private Image? m_lost;
    [Bound] private Image? m_gained;
    private float m_pale, m_wait;

    /// <summary>The filled share, from 0 to 1.</summary>
    public float Value
    {
        get => m_value;
        set
        {
            value = Math.Clamp(value, 0, 1);
            if (value < m_value)
                (m_pale, m_wait) = (Math.Max(m_pale, m_value), WaitSeconds);
            m_value = value;
            Show();
        }
    }

    /// <summary>The share that would come on top.</summary>
    public float Gain
    {
        get => m_gain;
        set
        {
            m_gain = Math.Max(0, value);
            Show();
        }
    }

    /// <summary>Sets the value without anything draining.</summary>
    public void Jump(float value)
    {
        m_value = m_pale = Math.Clamp(value, 0, 1);
        Show();
    }

    protected internal override void OnEnable() => Jump(m_value);

    private void Show()
    {
        if (m_filled != null)
            m_filled.Fill = m_value;
        if (m_lost != null)
            m_lost.Fill = m_pale > m_value ? m_pale : 0;
        if (m_gained != null)
            m_gained.Fill = m_gain > 0 ? Math.Min(1, m_value + m_gain) : 0;
    }

    protected internal override void OnUpdate()
    {
        if (m_pale <= m_value)
            return;
        m_wait -= GameTime.Delta;
        if (m_wait > 0)
            return;
        m_pale = Math.Max(m_value, m_pale - DrainPerSecond * GameTime.Delta);
        Show();
    }
}
