using Zorth.Engine;

namespace Zorth.Client.Ui;

/// <summary>How good something is and how good it can become.</summary>
public sealed class Attributebar : Behaviour
{
    private const float ShortenFrom = 1_000_000;

    [Bound] private RectTransform m_background = null!;
    [Bound] private RectTransform? m_current;
    [Bound] private RectTransform? m_potential;
    [Bound] private Label? m_text;
    [Bound] private bool m_vertical;
    [Bound] private bool m_shortenLargeNumbers;
    [Bound] private bool m_truncateToInt;
    private float m_currentValue, m_potentialValue, m_maximumValue;
    private float? m_baseValue;

    public void SetValues(float current, float potential, float maximum, string format)
    {
        (m_currentValue, m_potentialValue, m_maximumValue) = (current, potential, maximum);
        Refresh();
        SetText(format, current, potential, maximum);
    }

    /// <param name="baseValue">The value that an empty bar stands for.</param>
    public void SetValues(float current, float potential, float maximum, float? baseValue, string format)
    {
        m_baseValue = baseValue;
        SetValues(current, potential, maximum, format);
    }

    public void Refresh()
    {
        Place(m_current, m_currentValue);
        Place(m_potential, m_potentialValue);
    }

    private void Place(RectTransform? part, float value)
    {
        var all = m_vertical ? m_background.Height : m_background.Width;
        var from = m_baseValue ?? 0;
        var length = m_maximumValue == 0 || m_maximumValue == from ? all : all * (value - from) / (m_maximumValue - from);
        // What lies below the base isn't seen.
        BarMask.Set(part, m_vertical ? RectEdge.Bottom : RectEdge.Left, Math.Max(length, 0), all);
    }

    /// <summary>"{0}" stands for the value, "{1}" for what it can become, "{2}" for the greatest of all.</summary>
    public void SetText(string format, float current, float potential, float maximum)
    {
        if (m_text == null)
            return;
        object Shown(float value) => maximum >= ShortenFrom && m_shortenLargeNumbers ? MathF.Floor(value / 1000) + " k" : m_truncateToInt ? MathF.Floor(value) : value;
        m_text.Text = TextLocalizer.Fill(format, [Shown(current), Shown(potential), Shown(maximum)]);
    }

    protected override void OnEnable() => Refresh();

    protected override void OnRectChanged() => Refresh();
}
