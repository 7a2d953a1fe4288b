/*
 * Keeps a position and a size, both from 0 to 1, and draws them by moving the handle's anchors. On
 * a press or drag, ShareAt turns the pointer into a share of the track, and MoveTo turns that into
 * a value and raises Changed. The Value setter raises nothing, so a ScrollView that listens to the
 * bar can write its position back without being called again.
 */
namespace Zorth.Engine;

/// <summary>A scrollbar: shows which part of longer content is visible, and moves it.</summary>
public class Scrollbar : Control, IPotentialDrag, IBeginDrag, IDrag
{
    private const float LeastSize = 0.06f;

    [Bound] private float m_value;
    [Bound] private float m_size = 0.2f;
    [Bound] private SlideDirection m_direction = SlideDirection.Up;
    [Bound] private RectTransform? m_handle;
    [Bound] private UiEvent<float> m_changed = new();
    /// <summary>
    /// The distance from the handle's start to the pointer, as a share of the track. OnPointerPress
    /// sets it for the OnDrag calls that follow.
    /// </summary>
    private float m_grip;

    public UiEvent<float> Changed => m_changed;

    /// <summary>The position of the visible part: 0 at the left or bottom end, 1 at the other.</summary>
    public float Value
    {
        get => m_value;
        set => Set(value, false);
    }

    /// <summary>The size of the visible part, as a share of the content.</summary>
    public float Size
    {
        get => m_size;
        set
        {
            m_size = Math.Clamp(value, 0, 1);
            Show();
        }
    }

    public void Set(float value, bool tell)
    {
        value = Math.Clamp(value, 0, 1);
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

    private int Axis => m_direction is SlideDirection.Left or SlideDirection.Right ? 0 : 1;

    private bool Turned => m_direction is SlideDirection.Left or SlideDirection.Down;

    private float ShownSize => Math.Max(m_size, LeastSize);

    private void Show()
    {
        if (m_handle == null)
            return;
        // The handle travels only over the part of the track that it doesn't cover: with size 0.2
        // and value 0.5 it spans 0.4 to 0.6.
        var from = (Turned ? 1 - m_value : m_value) * (1 - ShownSize);
        m_handle.AnchorMin = m_handle.AnchorMin.With(Axis, from);
        m_handle.AnchorMax = m_handle.AnchorMax.With(Axis, from + ShownSize);
    }

    private bool ShareAt(PointerEvent e, out float share)
    {
        share = 0;
        var track = m_handle?.Parent as RectTransform ?? Object.Rect;
        if (!CanvasCameras.ToLocal(track, e.Position, e.PressCamera, out var local) || track.Size.On(Axis) <= 0)
            return false;
        // This can lie outside 0 to 1 when the pointer has left the track; MoveTo clamps the
        // result.
        share = (local - track.Rect.Min).On(Axis) / track.Size.On(Axis);
        return true;
    }

    private void MoveTo(float start)
    {
        // Reverses the calculation in Show: with size 0.2, a start of 0.4 gives 0.4 / 0.8 = 0.5. A
        // handle that fills the track can't move, and would cause a division by zero.
        var free = 1 - ShownSize;
        if (free <= 0)
            return;
        var value = Math.Clamp(start / free, 0, 1);
        Set(Turned ? 1 - value : value, true);
    }

    private float HandleStart => (Turned ? 1 - m_value : m_value) * (1 - ShownSize);

    public override void OnPointerPress(PointerEvent e)
    {
        base.OnPointerPress(e);
        if (!Works || !ShareAt(e, out var share))
            return;
        // A press beside the handle moves that to the pointer; a press on it keeps the distance between them.
        if (share < HandleStart || share > HandleStart + ShownSize)
            MoveTo(share - ShownSize / 2);
        // Measured after the move, because that changes HandleStart.
        m_grip = share - HandleStart;
    }

    public virtual void OnPotentialDrag(PointerEvent e) => e.NeedsDistance = false;

    public virtual void OnBeginDrag(PointerEvent e) { }

    public virtual void OnDrag(PointerEvent e)
    {
        if (Works && ShareAt(e, out var share))
            MoveTo(share - m_grip);
    }
}
