using System.Numerics;

namespace Zorth.Engine;

/// <summary>A window through which a larger rectangle is moved: dragged, flung, turned by the wheel, by scrollbars or by code.</summary>
public class ScrollView : Behaviour, IPotentialDrag, IBeginDrag, IDrag, IEndDrag, IScroll, ILayoutElement, ILayoutController
{
    public enum MovementKind
    {
        Unrestricted,
        Elastic,
        Clamped,
    }

    private const float Same = 1e-5f;

    /// <summary>Seconds that the spring back into range takes.</summary>
    private const float Elasticity = 0.1f;

    [Bound] private RectTransform? m_content;
    [Bound] private bool m_horizontal = true;
    [Bound] private bool m_vertical = true;
    [Bound] private MovementKind m_movement = MovementKind.Elastic;
    [Bound] private float m_decelerationRate = 0.135f;
    [Bound] private float m_wheelStep = 120;
    [Bound] private RectTransform? m_viewport;
    [Bound] private Scrollbar? m_verticalBar;
    [Bound] private UiEvent<Vector2> m_scrolled = new();

    private Vector2 m_velocity, m_pointerStart, m_contentStart, m_lastPosition;
    private Rect m_lastContent, m_lastView;
    private bool m_placedOnce;
    private Action<float>? m_fromBar;

    public RectTransform? Content { get => m_content; set => m_content = value; }

    public bool Horizontal { get => m_horizontal; set => m_horizontal = value; }

    public bool Vertical { get => m_vertical; set => m_vertical = value; }

    public MovementKind Movement { get => m_movement; set => m_movement = value; }

    /// <summary>The share of its speed that a fling keeps after a second.</summary>
    public float DecelerationRate { get => m_decelerationRate; set => m_decelerationRate = value; }

    /// <summary>Canvas units a turn of the wheel.</summary>
    public float WheelStep { get => m_wheelStep; set => m_wheelStep = value; }

    /// <summary>The window; its own rectangle unless one is set.</summary>
    public RectTransform Viewport
    {
        get => m_viewport ?? Object.Rect;
        set
        {
            m_viewport = value;
            Layout.MarkDirty(Object);
        }
    }

    /// <summary>Raised after every change of place, with the normalized position.</summary>
    public UiEvent<Vector2> Scrolled => m_scrolled;

    /// <summary>Canvas units a second.</summary>
    public Vector2 Velocity { get => m_velocity; set => m_velocity = value; }

    public bool IsDragging { get; private set; }

    /// <summary>Where the window is on the content: 0 at the left or bottom end, 1 at the right or top end.</summary>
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
        m_verticalBar?.Changed.Add(m_fromBar ??= value => SetNormalizedPosition(value, 1));
        Layout.MarkDirty(Object);
    }

    protected internal override void OnDisable()
    {
        if (m_fromBar != null)
            m_verticalBar?.Changed.Remove(m_fromBar);
        m_velocity = Vector2.Zero;
        m_placedOnce = false;
    }

    /// <summary>The rectangle round the content in the window's own space.</summary>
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

    /// <summary>Content smaller than the window counts as filling it, lying at the side that its pivot names.</summary>
    public static Rect Widen(Rect content, Rect view, Vector2 pivot)
    {
        var excess = Vector2.Max(view.Size - content.Size, Vector2.Zero);
        return new Rect(content.Min - excess * pivot, content.Size + excess);
    }

    private Rect WideBounds() => m_content == null ? default : Widen(ContentBounds(), Viewport.Rect, m_content.Pivot);

    /// <summary>What brings the content back into range after it was moved.</summary>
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

    /// <summary>How far something gives when pulled beyond its end: less and less, never a whole window.</summary>
    public static float Rubber(float pulled, float viewSize) =>
        viewSize <= 0 ? 0 : (1 - 1 / (Math.Abs(pulled) * 0.55f / viewSize + 1)) * viewSize * Math.Sign(pulled);

    public void StopMovement() => m_velocity = Vector2.Zero;

    /// <summary>Moves the content, on the axes that scroll.</summary>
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

    /// <summary>Moves content and pointer of a drag under way as if it had begun there; no speed comes of it.</summary>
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

    /// <summary>Goes to a place on an axis (0 across, 1 down); what is beyond 0 and 1 isn't held back.</summary>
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
        if (m_verticalBar is { Missing: false })
            m_verticalBar.Object.Active = NeedsVertical;
        var seconds = GameTime.RealDelta;
        var offset = OffsetIntoRange(Vector2.Zero);
        if (!IsDragging && (offset != Vector2.Zero || m_velocity != Vector2.Zero))
            offset = Glide(offset, seconds);
        if (IsDragging && seconds > 0)
            m_velocity = Vector2.Lerp(m_velocity, (m_content.AnchoredPosition - m_lastPosition) / seconds, Math.Clamp(seconds * 10, 0, 1));
        var (view, content) = (Viewport.Rect, WideBounds());
        if (view == m_lastView && content == m_lastContent && (m_content.AnchoredPosition - m_lastPosition).LengthSquared() < Same * Same)
            return;
        UpdateBar(offset);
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
                at = SmoothDamp.Step(at, at + offset.On(axis), ref speed, Elasticity, seconds);
                if (Math.Abs(speed) < 1)
                    speed = 0;
            }
            else
            {
                speed *= MathF.Pow(m_decelerationRate, seconds);
                if (Math.Abs(speed) < 1)
                    speed = 0;
                at += speed * seconds;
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

    private void UpdateBar(Vector2 offset)
    {
        if (m_verticalBar == null)
            return;
        var content = WideBounds().Size.Y;
        m_verticalBar.Size = content > 0 ? (Viewport.Size.Y - Math.Abs(offset.Y)) / content : 1;
        m_verticalBar.Value = VerticalPosition;
    }

    void ILayoutController.PlaceAcross()
    {
    }

    void ILayoutController.PlaceDown()
    {
        if (m_content != null)
            UpdateBar(Vector2.Zero);
        m_placedOnce = true;
    }

    int ILayoutElement.LayoutPriority => -1;
}
