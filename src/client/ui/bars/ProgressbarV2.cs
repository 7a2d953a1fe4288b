using System.Collections;
using Zorth.Engine;

namespace Zorth.Client.Ui;

/// <summary>A progress bar with its value as text; <see cref="Animate"/> fills it gradually.</summary>
public sealed class ProgressbarV2 : Behaviour
{
    [Bound] private RectTransform m_mask = null!;
    [Bound] private Label? m_text;

    public float Current { get; set; }

    public float Max { get; set; }

    /// <summary>The text's format: "{0}" stands for the current value, "{1}" for the maximum.</summary>
    public string Format { get; set; } = "{0}/{1}";

    public void Prepare(float current, float max, string format)
    {
        (Current, Max, Format) = (Math.Clamp(current, 0, Math.Max(0, max)), max, format);
        Place();
    }

    /// <summary>Fills the bar gradually up to a value.</summary>
    /// <param name="duration">Seconds that it takes to fill a whole bar.</param>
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
