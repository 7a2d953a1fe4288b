/*
 * Other code sets Value, and each update moves the shown value towards it and lays out the mask
 * again.
 */
using Zorth.Engine;

namespace Zorth.Client.Startup;

/// <summary>A bar that follows its value smoothly upwards. The mask cuts the fill, so that its picture isn't squeezed.</summary>
public sealed class Progressbar : Behaviour
{
    private const float SmoothTime = 0.25f;

    [Bound] private Label m_text = null!;
    [Bound] private RectTransform m_mask = null!;
    private float m_valueAnim;
    private float m_valueAnimVel;

    public float Value { get; set; }

    public string Status
    {
        get => m_text.Text;
        set => m_text.Text = value;
    }

    protected override void OnStart() => Show();

    protected override void OnUpdate()
    {
        // Only rises are smoothed. A fall jumps at once and clears the velocity, so the next rise
        // starts from rest.
        if (Value > m_valueAnim)
            m_valueAnim = SmoothDamp.Step(m_valueAnim, Value, ref m_valueAnimVel, SmoothTime, GameTime.Delta);
        else
            (m_valueAnim, m_valueAnimVel) = (Value, 0);
        Show();
    }

    private void Show()
    {
        var width = Object.Rect.Width;
        m_mask.SetInset(RectEdge.Left, 0, width * Math.Clamp(m_valueAnim, 0, 1));
        // The fill keeps the full width: at 200 wide and 0.25, the mask is 50 but the fill stays
        // 200.
        if (m_mask.Object.Children is [var fill, ..])
            fill.Rect.SetInset(RectEdge.Left, 0, width);
    }
}
