using System.Collections;
using Zorth.Engine;

namespace Zorth.Client.Ui;

/// <summary>A bar that tells its value, and can fill before one's eyes.</summary>
public sealed class ProgressbarV2 : Behaviour
{
    [Bound] private RectTransform m_mask = null!;
    [Bound] private Label? m_text;

    public float Current { get; set; }

    public float Max { get; set; }

    /// <summary>"{0}" stands for the value, "{1}" for the greatest.</summary>
    public string Format { get; set; } = "{0}/{1}";

    public void Prepare(float current, float max, string format)
    {
        (Current, Max, Format) = (Math.Clamp(current, 0, Math.Max(0, max)), max, format);
        Place();
    }

    /// <summary>Fills up to a value, a whole bar in the given time.</summary>
    public IEnumerator Animate(float to, float duration)
    {
        to = Math.Clamp(to, Current, Math.Max(Current, Max));
        while (Current < to)
        {
            Current = duration > 0 ? Math.Clamp(Current + Max / duration * GameTime.Delta, 0, to) : to;
            Place();
            if (Current < to)
                yield return null;
        }
    }

    private void Place()
    {
        var width = Object.Rect.Width;
        BarMask.Set(m_mask, RectEdge.Left, Max > 0 ? width * Current / Max : 0, width);
        if (m_text != null)
            m_text.Text = TextLocalizer.Fill(Format, [Current, Max]);
    }

    protected override void OnRectChanged() => Place();
}
