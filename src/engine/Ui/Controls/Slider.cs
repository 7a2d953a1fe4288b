/*
 * Holds a value between two limits and shows it through the anchors of a knob and a filled part,
 * either of which may be absent. Changes of the value go through Set, which snaps, clamps, redraws
 * and, if asked, raises Changed. Presses and drags reach it through Follow and ask for the event;
 * the property setters don't.
 */
namespace Zorth.Engine;

/// <summary>A control that sets a value between two limits by moving a knob. Setting the value from code raises no event, except by <see cref="Set"/>.</summary>
public class Slider : Control, IPotentialDrag, IDrag
{
    [Bound] private float m_min;
    [Bound] private float m_max = 1;
    [Bound] private float m_value;
    [Bound] private float m_step;
    [Bound] private SlideDirection m_direction;
    [Bound] private RectTransform? m_filled;
    [Bound] private RectTransform? m_knob;
    [Bound] private UiEvent<float> m_changed = new();

    public UiEvent<float> Changed => m_changed;

    public float Min
    {
        get => m_min;
        set
        {
            m_min = value;
            Set(m_value, false);
            Show();
        }
    }

    public float Max
    {
        get => m_max;
        set
        {
            m_max = value;
            Set(m_value, false);
            // Set returns early if the value still fits, though its share has changed: 5 lies at
            // 0.5 between 0 and 10, but at 0.25 once the maximum is 20.
            Show();
        }
    }

    /// <summary>The distance between allowed values; 0 allows any.</summary>
    public float Step
    {
        get => m_step;
        set
        {
            m_step = value;
            Set(m_value, false);
        }
    }

    public float Value
    {
        get => m_value;
        set => Set(value, false);
    }

    /// <summary>The value as a share between the minimum and the maximum.</summary>
    public float Share
    {
        // Equal limits would divide by zero, so they count as the start.
        get => m_max == m_min ? 0 : Math.Clamp((m_value - m_min) / (m_max - m_min), 0, 1);
        set => Set(m_min + (m_max - m_min) * value, false);
    }

    public void Set(float value, bool tell)
    {
        // Steps count from the minimum. Clamping comes after rounding, which can overshoot:
        // between 0 and 10 with step 6, 10 rounds to 12 and ends at 10, which is off the steps.
        if (m_step > 0)
            value = m_min + MathF.Round((value - m_min) / m_step) * m_step;
        // The limits may be swapped; Math.Clamp would throw if it got them in the wrong order.
        value = Math.Clamp(value, Math.Min(m_min, m_max), Math.Max(m_min, m_max));
        if (value == m_value)
            return;
        m_value = value;
        Show();
        if (tell)
            m_changed.Invoke(value);
    }

    protected internal override void OnEnable()
    {
        base.OnEnable();
        Show();
    }

    private void Show()
    {
        var share = Share;
        var axis = m_direction is SlideDirection.Left or SlideDirection.Right ? 0 : 1;
        // The knob's place from the left or bottom end. For Left with a share of 0.3 it is 0.7,
        // and the filled part spans 0.7 to 1.
        var high = m_direction is SlideDirection.Left or SlideDirection.Down ? 1 - share : share;
        if (m_filled != null)
        {
            var turned = m_direction is SlideDirection.Left or SlideDirection.Down;
            m_filled.AnchorMin = m_filled.AnchorMin.With(axis, turned ? high : 0);
            m_filled.AnchorMax = m_filled.AnchorMax.With(axis, turned ? 1 : high);
        }
        if (m_knob != null)
        {
            m_knob.AnchorMin = m_knob.AnchorMin.With(axis, high);
            m_knob.AnchorMax = m_knob.AnchorMax.With(axis, high);
        }
    }

    /// <summary>The rectangle in which the knob moves.</summary>
    private RectTransform Track => (m_knob ?? m_filled)?.Parent as RectTransform ?? Object.Rect;

    private void Follow(PointerEvent e)
    {
        if (!Works || !CanvasCameras.ToLocal(Track, e.Position, e.PressCamera, out var local))
            return;
        var rect = Track.Rect;
        var axis = m_direction is SlideDirection.Left or SlideDirection.Right ? 0 : 1;
        var length = rect.Size.On(axis);
        if (length <= 0)
            return;
        // A pointer beyond the track gives the nearest limit. Unlike a scrollbar's handle, the
        // knob keeps no distance to the pointer but jumps to it.
        var share = Math.Clamp((local - rect.Min).On(axis) / length, 0, 1);
        Set(m_min + (m_max - m_min) * (m_direction is SlideDirection.Left or SlideDirection.Down ? 1 - share : share), true);
    }

    public override void OnPointerPress(PointerEvent e)
    {
        base.OnPointerPress(e);
        Follow(e);
    }

    public virtual void OnPotentialDrag(PointerEvent e) => e.NeedsDistance = false;

    public virtual void OnDrag(PointerEvent e) => Follow(e);
}
