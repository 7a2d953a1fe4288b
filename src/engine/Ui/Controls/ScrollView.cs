using System.Numerics;

namespace Zorth.Engine;

/// <summary>Shows a part of larger content, which can be scrolled by dragging, the wheel, scrollbars or code.</summary>
public class ScrollView : Behaviour, IPotentialDrag, IBeginDrag, IDrag, IEndDrag, IScroll, ILayoutElement, ILayoutController
{
    public enum MovementKind
    {
        Unrestricted,
        Elastic,
        Clamped,
    }

    /// <summary>When a scrollbar is shown.</summary>
    public enum BarVisibility
    {
        /// <summary>Always, if its axis can be scrolled.</summary>
        Permanent,

        /// <summary>While the content is larger than the viewport.</summary>
        AutoHide,

        /// <summary>Like <see cref="AutoHide"/>; while it is hidden, the viewport takes its room. Viewport and bars must be direct children.</summary>
        AutoHideAndExpandViewport,
    }

    private const float Same = 1e-5f;

    [Bound] private RectTransform? m_content;
    [Bound] private bool m_horizontal = true;
    [Bound] private bool m_vertical = true;
    [Bound] private MovementKind m_movement = MovementKind.Elastic;
    [Bound] private float m_elasticity = 0.1f;
    [Bound] private bool m_inertia = true;
    [Bound] private float m_decelerationRate = 0.135f;
    [Bound] private float m_wheelStep = 120;
    [Bound] private RectTransform? m_viewport;
    [Bound] private Scrollbar? m_horizontalBar;
    [Bound] private Scrollbar? m_verticalBar;
    [Bound] private BarVisibility m_horizontalBarVisibility;
    [Bound] private BarVisibility m_verticalBarVisibility;
    [Bound] private float m_horizontalBarSpacing;
    [Bound] private float m_verticalBarSpacing;
    [Bound] private UiEvent<Vector2> m_scrolled = new();

    private Vector2 m_velocity, m_pointerStart, m_contentStart, m_lastPosition;
    private Rect m_lastContent, m_lastView;
    private bool m_placedOnce;
    private Action<float>? m_fromHorizontalBar, m_fromVerticalBar;

    public RectTransform? Content { get => m_content; set => m_content = value; }

    public bool Horizontal { get => m_horizontal; set => m_horizontal = value; }

    public bool Vertical { get => m_vertical; set => m_vertical = value; }

    public MovementKind Movement { get => m_movement; set => m_movement = value; }

    /// <summary>The time, in seconds, in which content springs back that was dragged beyond its end.</summary>
    public float Elasticity { get => m_elasticity; set => m_elasticity = value; }

    /// <summary>Whether the content goes on moving after a drag.</summary>
    public bool Inertia { get => m_inertia; set => m_inertia = value; }

    /// <summary>The share of its speed that content keeps after one second, when it goes on moving after a drag.</summary>
    public float DecelerationRate { get => m_decelerationRate; set => m_decelerationRate = value; }

    /// <summary>How many canvas units it scrolls for one step of the wheel.</summary>
    public float WheelStep { get => m_wheelStep; set => m_wheelStep = value; }

    /// <summary>The visible area; the object's own rectangle unless another one is set.</summary>
    public RectTransform Viewport
    {
        get => m_viewport ?? Object.Rect;
        set
        {
            m_viewport = value;
            Layout.MarkDirty(Object);
        }
    }

    public Scrollbar? HorizontalBar { get => m_horizontalBar; set => SetBar(ref m_horizontalBar, value); }

    public Scrollbar? VerticalBar { get => m_verticalBar; set => SetBar(ref m_verticalBar, value); }

    public BarVisibility HorizontalBarVisibility { get => m_horizontalBarVisibility; set => Set(ref m_horizontalBarVisibility, value); }

    public BarVisibility VerticalBarVisibility { get => m_verticalBarVisibility; set => Set(ref m_verticalBarVisibility, value); }

    /// <summary>The gap between the viewport and the bar below it, for <see cref="BarVisibility.AutoHideAndExpandViewport"/>.</summary>
    public float HorizontalBarSpacing { get => m_horizontalBarSpacing; set => Set(ref m_horizontalBarSpacing, value); }

    /// <summary>The gap between the viewport and the bar on its right, for <see cref="BarVisibility.AutoHideAndExpandViewport"/>.</summary>
    public float VerticalBarSpacing { get => m_verticalBarSpacing; set => Set(ref m_verticalBarSpacing, value); }

    /// <summary>Raised after each change of the position, with <see cref="NormalizedPosition"/>.</summary>
    public UiEvent<Vector2> Scrolled => m_scrolled;

    /// <summary>The speed of the content, in canvas units a second.</summary>
    public Vector2 Velocity { get => m_velocity; set => m_velocity = value; }

    public bool IsDragging { get; private set; }

    /// <summary>The scroll position: 0 at the left or bottom end of the content, 1 at the right or top end.</summary>
    public Vector2 NormalizedPosition
    {
        get => new(HorizontalPosition, VerticalPosition);
        set
        {
            SetNormalizedPosition(value.X, 0);
            SetNormalizedPosition(value.Y, 1);
        }
    }

    public float HorizontalPosition { get => NormalizedOn(0); set => SetNormalizedPosition(value, 0); }

    public float VerticalPosition { get => NormalizedOn(1); set => SetNormalizedPosition(value, 1); }

    public bool NeedsHorizontal => ContentBounds().Width > Viewport.Width + 0.01f;

    public bool NeedsVertical => ContentBounds().Height > Viewport.Height + 0.01f;

    private bool IsActive => IsOn && m_content is { Missing: false };

    protected internal override void OnEnable()
    {
        ListenToBars();
        Layout.MarkDirty(Object);
    }

    protected internal override void OnDisable()
    {
        IgnoreBars();
        m_velocity = Vector2.Zero;
        m_placedOnce = false;
    }

    private void ListenToBars()
    {
        m_horizontalBar?.Changed.Add(m_fromHorizontalBar ??= value => SetNormalizedPosition(value, 0));
        m_verticalBar?.Changed.Add(m_fromVerticalBar ??= value => SetNormalizedPosition(value, 1));
    }

    private void IgnoreBars()
    {
        if (m_fromHorizontalBar != null)
            m_horizontalBar?.Changed.Remove(m_fromHorizontalBar);
        if (m_fromVerticalBar != null)
            m_verticalBar?.Changed.Remove(m_fromVerticalBar);
    }

    private void SetBar(ref Scrollbar? field, Scrollbar? bar)
    {
        IgnoreBars();
        field = bar;
        if (OnEnableCalled)
            ListenToBars();
        Layout.MarkDirty(Object);
    }

    private void Set<T>(ref T field, T value)
    {
        field = value;
        Layout.MarkDirty(Object);
    }

    /// <summary>The rectangle of the content, in the coordinates of the viewport.</summary>
    protected Rect ContentBounds()
    {
        if (m_content is not { Missing: false } || !Matrix4x4.Invert(Viewport.WorldMatrix, out var toView))
            return default;
        Span<Vector3> corners = stackalloc Vector3[4];
        m_content.WorldCorners(corners);
        var (min, max) = (new Vector2(float.MaxValue), new Vector2(float.MinValue));
        foreach (var corner in corners)
        {
            var point = Vector3.Transform(corner, toView);
            min = Vector2.Min(min, new Vector2(point.X, point.Y));
            max = Vector2.Max(max, new Vector2(point.X, point.Y));
        }
        return new Rect(min, max - min);
    }

    /// <summary>Enlarges the rectangle of small content to the size of the viewport. The content's pivot decides on which side it lies.</summary>
    public static Rect Widen(Rect content, Rect view, Vector2 pivot)
    {
        var excess = Vector2.Max(view.Size - content.Size, Vector2.Zero);
        return new Rect(content.Min - excess * pivot, content.Size + excess);
    }

    private Rect WideBounds() => m_content == null ? default : Widen(ContentBounds(), Viewport.Rect, m_content.Pivot);

    /// <summary>The movement that brings the content back into its range after the given one.</summary>
    protected Vector2 OffsetIntoRange(Vector2 moved)
    {
        if (m_movement == MovementKind.Unrestricted)
            return Vector2.Zero;
        var (view, content) = (Viewport.Rect, WideBounds());
        var (min, max) = (content.Min + moved, content.Max + moved);
        var offset = Vector2.Zero;
        if (m_horizontal)
            offset.X = min.X > view.Min.X + Same ? view.Min.X - min.X : max.X < view.Max.X - Same ? view.Max.X - max.X : 0;
        if (m_vertical)
            offset.Y = max.Y < view.Max.Y - Same ? view.Max.Y - max.Y : min.Y > view.Min.Y + Same ? view.Min.Y - min.Y : 0;
        return offset;
    }

    /// <summary>How far content moves when it is dragged beyond its end: less and less, and never further than the size of the viewport.</summary>
    public static float Rubber(float pulled, float viewSize) =>
        viewSize <= 0 ? 0 : (1 - 1 / (Math.Abs(pulled) * 0.55f / viewSize + 1)) * viewSize * Math.Sign(pulled);

    public void StopMovement() => m_velocity = Vector2.Zero;

    /// <summary>Moves the content, only on the axes that can be scrolled.</summary>
    protected virtual void SetContentPosition(Vector2 position)
    {
        if (m_content == null)
            return;
        var now = m_content.AnchoredPosition;
        if (!m_horizontal)
            position.X = now.X;
        if (!m_vertical)
            position.Y = now.Y;
        if ((position - now).LengthSquared() > Same * Same)
            m_content.AnchoredPosition = position;
    }

    /// <summary>Changes the starting positions of the current drag, so that the content can be moved during it without gaining speed.</summary>
    protected void ShiftDrag(Vector2 content, Vector2 pointer)
    {
        m_contentStart += content;
        m_lastPosition += content;
        m_pointerStart += pointer;
    }

    private float NormalizedOn(int axis)
    {
        var (view, content) = (Viewport.Rect, WideBounds());
        var (hidden, before) = ((content.Size - view.Size).On(axis), (view.Min - content.Min).On(axis));
        return hidden <= Same ? before > Same ? 1 : 0 : before / hidden;
    }

    /// <summary>Sets the scroll position on one axis (0 horizontal, 1 vertical). Values beyond 0 and 1 aren't clamped.</summary>
    public void SetNormalizedPosition(float value, int axis)
    {
        if (m_content is not { Missing: false })
            return;
        EnsurePlaced();
        var (view, content) = (Viewport.Rect, WideBounds());
        var hidden = (content.Size - view.Size).On(axis);
        var moved = view.Min.On(axis) - value * hidden - content.Min.On(axis);
        if (Math.Abs(moved) <= 0.0001f)
            return;
        m_content.AnchoredPosition += Vector2.Zero.With(axis, moved);
        m_velocity = m_velocity.With(axis, 0);
    }

    private void EnsurePlaced()
    {
        if (m_placedOnce || Layout.IsPlacing || !IsOn)
            return;
        m_placedOnce = true;
        Layout.RebuildAll();
    }

    public virtual void OnPotentialDrag(PointerEvent e) => m_velocity = Vector2.Zero;

    public virtual void OnBeginDrag(PointerEvent e)
    {
        if (!IsActive)
            return;
        m_pointerStart = CanvasCameras.ToLocal(Viewport, e.Position, e.PressCamera, out var local) ? local : Vector2.Zero;
        m_contentStart = m_content!.AnchoredPosition;
        IsDragging = true;
    }

    public virtual void OnDrag(PointerEvent e)
    {
        if (!IsActive || !IsDragging || !CanvasCameras.ToLocal(Viewport, e.Position, e.PressCamera, out var local))
            return;
        var position = m_contentStart + local - m_pointerStart;
        var offset = OffsetIntoRange(position - m_content!.AnchoredPosition);
        position += offset;
        if (m_movement == MovementKind.Elastic)
            position -= new Vector2(Rubber(offset.X, Viewport.Width), Rubber(offset.Y, Viewport.Height));
        SetContentPosition(position);
    }

    public virtual void OnEndDrag(PointerEvent e) => IsDragging = false;

    public virtual void OnScroll(PointerEvent e)
    {
        if (!IsActive)
            return;
        EnsurePlaced();
        var turn = new Vector2(e.Wheel.X, -e.Wheel.Y);
        if (m_vertical && !m_horizontal)
            turn = new Vector2(0, Math.Abs(turn.X) > Math.Abs(turn.Y) ? turn.X : turn.Y);
        else if (m_horizontal && !m_vertical)
            turn = new Vector2(Math.Abs(turn.Y) > Math.Abs(turn.X) ? turn.Y : turn.X, 0);
        var moved = turn * m_wheelStep;
        if (m_movement == MovementKind.Clamped)
            moved += OffsetIntoRange(moved);
        SetContentPosition(m_content!.AnchoredPosition + moved);
    }

    protected internal override void OnLateUpdate()
    {
        if (m_content is not { Missing: false })
            return;
        EnsurePlaced();
        ShowBar(m_verticalBar, m_verticalBarVisibility == BarVisibility.Permanent ? m_vertical : NeedsVertical);
        ShowBar(m_horizontalBar, m_horizontalBarVisibility == BarVisibility.Permanent ? m_horizontal : NeedsHorizontal);
        var seconds = GameTime.RealDelta;
        var offset = OffsetIntoRange(Vector2.Zero);
        if (!IsDragging && (offset != Vector2.Zero || m_velocity != Vector2.Zero))
            offset = Glide(offset, seconds);
        if (IsDragging && m_inertia && seconds > 0)
            m_velocity = Vector2.Lerp(m_velocity, (m_content.AnchoredPosition - m_lastPosition) / seconds, Math.Clamp(seconds * 10, 0, 1));
        var (view, content) = (Viewport.Rect, WideBounds());
        if (view == m_lastView && content == m_lastContent && (m_content.AnchoredPosition - m_lastPosition).LengthSquared() < Same * Same)
            return;
        UpdateBars(offset);
        Remember();
        m_scrolled.Invoke(NormalizedPosition);
    }

    private Vector2 Glide(Vector2 offset, float seconds)
    {
        var now = m_content!.AnchoredPosition;
        var position = now;
        for (var axis = 0; axis < 2; axis++)
        {
            var speed = m_velocity.On(axis);
            var at = now.On(axis);
            if (m_movement == MovementKind.Elastic && offset.On(axis) != 0)
            {
                at = SmoothDamp.Step(at, at + offset.On(axis), ref speed, m_elasticity, seconds);
                if (Math.Abs(speed) < 1)
                    speed = 0;
            }
            else if (m_inertia)
            {
                speed *= MathF.Pow(m_decelerationRate, seconds);
                if (Math.Abs(speed) < 1)
                    speed = 0;
                at += speed * seconds;
            }
            else
            {
                speed = 0;
            }
            m_velocity = m_velocity.With(axis, speed);
            position = position.With(axis, at);
        }
        if (m_velocity == Vector2.Zero)
            return offset;
        if (m_movement == MovementKind.Clamped)
        {
            offset = OffsetIntoRange(position - now);
            position += offset;
        }
        SetContentPosition(position);
        return offset;
    }

    private void Remember()
    {
        m_lastPosition = m_content?.AnchoredPosition ?? Vector2.Zero;
        m_lastView = Viewport.Rect;
        m_lastContent = WideBounds();
    }

    private void ShowBar(Scrollbar? bar, bool isShown)
    {
        if (bar is not { Missing: false } || bar.Object.Active == isShown)
            return;
        bar.Object.Active = isShown;
        // The viewport may have to change its size.
        Layout.MarkDirty(Object);
    }

    private void UpdateBars(Vector2 offset)
    {
        UpdateBar(m_horizontalBar, 0, offset);
        UpdateBar(m_verticalBar, 1, offset);
    }

    private void UpdateBar(Scrollbar? bar, int axis, Vector2 offset)
    {
        if (bar is not { Missing: false })
            return;
        var content = WideBounds().Size.On(axis);
        bar.Size = content > 0 ? (Viewport.Size.On(axis) - Math.Abs(offset.On(axis))) / content : 1;
        bar.Value = NormalizedOn(axis);
    }

    /// <summary>Whether the viewport uses the space of a bar that is hidden.</summary>
    private bool Expands(Scrollbar? bar, BarVisibility visibility) =>
        visibility == BarVisibility.AutoHideAndExpandViewport && bar is { Missing: false }
        && IsChild(m_viewport) && (m_horizontalBar == null || IsChild(m_horizontalBar)) && (m_verticalBar == null || IsChild(m_verticalBar));

    private bool IsChild(Component? part) => part is { Missing: false } && part.Object.Parent == Object;

    void ILayoutController.PlaceAcross()
    {
        var (below, beside) = (Expands(m_horizontalBar, m_horizontalBarVisibility), Expands(m_verticalBar, m_verticalBarVisibility));
        if (!below && !beside || m_content is not { Missing: false })
            return;
        var width = beside ? m_verticalBar!.Object.Rect.Width + m_verticalBarSpacing : 0;
        var height = below ? m_horizontalBar!.Object.Rect.Height + m_horizontalBarSpacing : 0;
        m_viewport!.Fill();
        Layout.RebuildNow(m_content);
        if (beside && NeedsVertical)
        {
            m_viewport.OffsetMax = new Vector2(-width, 0);
            Layout.RebuildNow(m_content);
        }
        if (below && NeedsHorizontal)
            m_viewport.OffsetMin = new Vector2(0, height);
        // The bar at the bottom has reduced the height, so the vertical one may be needed now.
        if (beside && NeedsVertical)
            m_viewport.OffsetMax = new Vector2(-width, 0);
        if (beside && m_horizontalBar != null)
            Stretch(m_horizontalBar.Object.Rect, 0, Vector2.Zero, new Vector2(NeedsVertical ? -width : 0, 0));
        if (below && m_verticalBar != null)
            Stretch(m_verticalBar.Object.Rect, 1, new Vector2(0, NeedsHorizontal ? height : 0), Vector2.Zero);
    }

    /// <summary>Stretches a bar along its axis, except for the space of the other bar.</summary>
    private static void Stretch(RectTransform bar, int axis, Vector2 min, Vector2 max)
    {
        bar.AnchorMin = bar.AnchorMin.With(axis, 0);
        bar.AnchorMax = bar.AnchorMax.With(axis, 1);
        bar.OffsetMin = bar.OffsetMin.With(axis, min.On(axis));
        bar.OffsetMax = bar.OffsetMax.With(axis, max.On(axis));
    }

    void ILayoutController.PlaceDown()
    {
        if (m_content != null)
            UpdateBars(Vector2.Zero);
        m_placedOnce = true;
    }

    int ILayoutElement.LayoutPriority => -1;
}
