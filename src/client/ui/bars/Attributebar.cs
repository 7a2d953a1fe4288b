using Zorth.Engine;

namespace Zorth.Client.Ui;

/// <summary>A bar for an attribute: one part shows its current value, another the value that it can reach.</summary>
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
        var fullLength = m_vertical ? m_background.Height : m_background.Width;
        var baseValue = m_baseValue ?? 0;
        var length = m_maximumValue == 0 || m_maximumValue == baseValue ? fullLength : fullLength * (value - baseValue) / (m_maximumValue - baseValue);
        // A value below the base leaves the bar empty.
        BarMask.Set(part, m_vertical ? RectEdge.Bottom : RectEdge.Left, Math.Max(length, 0), fullLength);
    }

    /// <summary>Writes the label. In the format "{0}" stands for the current value, "{1}" for the potential one and "{2}" for the maximum.</summary>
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
