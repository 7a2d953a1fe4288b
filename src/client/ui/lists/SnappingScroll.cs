using Zorth.Engine;

namespace Zorth.Client.Ui;

/// <summary>Lets a horizontal scroll view stop only at whole pages: after a drag it glides to the nearest one. The mouse wheel turns page by page.</summary>
public sealed class SnappingScroll : Behaviour, IBeginDrag, IEndDrag, IScroll
{
    [Bound] private ScrollView m_scrollRect = null!;
    [Bound] private int m_fakeChildCount;

    /// <summary>A fling goes no further than to the next page, however fast it is.</summary>
    [Bound] private bool m_turnsOne;
    private bool m_scrolling;
    private float m_scrollStartPosition;
    private float m_turned;

    /// <summary>The number of pages; 0 counts the content's children.</summary>
    public int FakeChildCount
    {
        get => m_fakeChildCount;
        set => m_fakeChildCount = value;
    }

    public bool Dragging { get; private set; }

    /// <summary>Game time at which the last glide began; 0 after a jump.</summary>
    public double LastDragTime { get; private set; }

    public float ScrollEndPosition { get; private set; }

    public bool ScrollInitiatedByClicking { get; set; }

    private int Pages => m_fakeChildCount > 0 ? m_fakeChildCount : m_scrollRect.Content?.Object.Children.Count ?? 0;

    protected override void OnEnable() => m_scrollRect.WheelStep = 0;

    public void OnBeginDrag(PointerEvent e)
    {
        Dragging = true;
        m_scrolling = false;
    }

    public void OnEndDrag(PointerEvent e)
    {
        Dragging = false;
        var last = Pages - 1;
        if (last < 1)
        {
            ScrollTo(0, instant: false, wasClick: false);
            return;
        }
        // A fling carries on by a page for every window's width a second.
        var fling = -m_scrollRect.Velocity.X / Math.Max(1, m_scrollRect.Viewport.Width);
        var page = m_scrollRect.HorizontalPosition * last + (m_turnsOne ? Math.Clamp(fling, -0.5f, 0.5f) : fling);
        ScrollTo(MathF.Round(Math.Clamp(page, 0, last)) / last, instant: false, wasClick: false);
    }

    public void OnScroll(PointerEvent e)
    {
        // Fine wheels and touchpads turn by parts of a step.
        m_turned += Math.Abs(e.Wheel.X) > Math.Abs(e.Wheel.Y) ? e.Wheel.X : e.Wheel.Y;
        var (steps, last) = ((int)m_turned, Pages - 1);
        if (steps == 0 || last < 1 || Dragging)
            return;
        m_turned = 0;
        var page = MathF.Round((m_scrolling ? ScrollEndPosition : m_scrollRect.HorizontalPosition) * last) - steps;
        ScrollTo(Math.Clamp(page, 0, last) / last, instant: false, wasClick: false);
    }

    /// <summary>Goes to a normalized position: page i of n is i / (n - 1).</summary>
    public void ScrollTo(float pos, bool instant, bool wasClick)
    {
        ScrollInitiatedByClicking = wasClick;
        m_scrolling = !instant;
        if (instant)
        {
            Dragging = false;
            LastDragTime = 0;
            m_scrollRect.HorizontalPosition = pos;
            return;
        }
        LastDragTime = GameTime.Time;
        m_scrollStartPosition = m_scrollRect.HorizontalPosition;
        ScrollEndPosition = pos;
    }

    protected override void OnUpdate()
    {
        if (!m_scrolling)
            return;
        var done = 1 - MathF.Pow(m_scrollRect.DecelerationRate, (float)(GameTime.Time - LastDragTime));
        m_scrollRect.HorizontalPosition = m_scrollStartPosition + Math.Clamp(done, 0, 1) * (ScrollEndPosition - m_scrollStartPosition);
    }
}
