namespace Zorth.Engine;

/// <summary>A bar that shows a value. A loss stays visible in a pale colour for a moment before it shrinks, and a possible gain is shown behind the bar.</summary>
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

    /// <summary>The possible gain, as a share of the bar.</summary>
    public float Gain
    {
        get => m_gain;
        set
        {
            m_gain = Math.Max(0, value);
            Show();
        }
    }

    /// <summary>Sets the value at once, without showing a loss.</summary>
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
