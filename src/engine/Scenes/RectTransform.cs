using System.Numerics;

namespace Zorth.Engine;

/// <summary>The place of an object on a canvas: anchored to two points of its parent's rectangle.</summary>
public sealed class RectTransform : Transform
{
    [Bound] private Vector2 m_anchorMin = new(0.5f);
    [Bound] private Vector2 m_anchorMax = new(0.5f);
    [Bound] private Vector2 m_pivot = new(0.5f);
    [Bound] private Vector2 m_anchoredPosition;
    [Bound] private Vector2 m_sizeDelta = new(100);
    [Bound] private float m_depth;
    private Vector2 m_contentShift;

    /// <summary>The size that was last told to the object's behaviours; not a number until the first time.</summary>
    internal Vector2 ToldSize = new(float.NaN);

    internal bool ChangeQueued, ChangedBelow, LayoutQueued;

    /// <summary>Anchors as shares of the parent's rectangle, from its lower left corner.</summary>
    public Vector2 AnchorMin
    {
        get => m_anchorMin;
        set => Set(ref m_anchorMin, value);
    }

    public Vector2 AnchorMax
    {
        get => m_anchorMax;
        set => Set(ref m_anchorMax, value);
    }

    /// <summary>The point that is placed, turned and scaled about, as a share of the own size.</summary>
    public Vector2 Pivot
    {
        get => m_pivot;
        set => Set(ref m_pivot, value);
    }

    /// <summary>From the anchors' reference point to the pivot.</summary>
    public Vector2 AnchoredPosition
    {
        get => m_anchoredPosition;
        set
        {
            if (m_anchoredPosition == value)
                return;
            m_anchoredPosition = value;
            Touch();
        }
    }

    /// <summary>How much larger the rectangle is than the space between its anchors.</summary>
    public Vector2 SizeDelta
    {
        get => m_sizeDelta;
        set => Set(ref m_sizeDelta, value);
    }

    /// <summary>From the lower anchor to the lower left corner.</summary>
    public Vector2 OffsetMin
    {
        get => m_anchoredPosition - m_sizeDelta * m_pivot;
        set
        {
            var change = value - OffsetMin;
            SizeDelta -= change;
            AnchoredPosition += change * (Vector2.One - m_pivot);
        }
    }

    /// <summary>From the upper anchor to the upper right corner.</summary>
    public Vector2 OffsetMax
    {
        get => m_anchoredPosition + m_sizeDelta * (Vector2.One - m_pivot);
        set
        {
            var change = value - OffsetMax;
            SizeDelta += change;
            AnchoredPosition += change * m_pivot;
        }
    }

    private void Set(ref Vector2 field, Vector2 value)
    {
        if (field == value)
            return;
        field = value;
        Touch();
        if (HasObject)
            Placing.RectChanged(this);
    }

    private Vector2 ParentSize => HasObject && Object.Parent?.Transform is RectTransform parent ? parent.Size : Vector2.Zero;

    public Vector2 Size => m_anchorMin == m_anchorMax ? m_sizeDelta : (m_anchorMax - m_anchorMin) * ParentSize + m_sizeDelta;

    /// <summary>Moves everything below this object without touching its place: what stands on a button sinks with it.</summary>
    internal Vector2 ContentShift
    {
        get => m_contentShift;
        set
        {
            if (m_contentShift == value)
                return;
            m_contentShift = value;
            Touch();
        }
    }

    public override Matrix4x4 LocalMatrix
    {
        get
        {
            var at = LocalPosition;
            if (HasObject && Object.Parent?.Transform is RectTransform parent)
                at += new Vector3(parent.m_contentShift, 0);
            var scale = LocalScale;
            if (!LocalRotation.IsIdentity)
                return Matrix4x4.CreateScale(scale) * Matrix4x4.CreateFromQuaternion(LocalRotation) * Matrix4x4.CreateTranslation(at);
            return new Matrix4x4(scale.X, 0, 0, 0, 0, scale.Y, 0, 0, 0, 0, scale.Z, 0, at.X, at.Y, at.Z, 1);
        }
    }

    public float Width => Size.X;

    public float Height => Size.Y;

    /// <summary>The rectangle in the object's own space, in which the pivot is the origin.</summary>
    public Rect Rect
    {
        get
        {
            var size = Size;
            return new Rect(-m_pivot * size, size);
        }
    }

    public override Vector3 LocalPosition
    {
        get
        {
            var parent = HasObject ? Object.Parent?.Transform as RectTransform : null;
            var reference = parent == null ? Vector2.Zero : Reference(parent);
            return new Vector3(reference + m_anchoredPosition, m_depth);
        }
        set
        {
            var parent = HasObject ? Object.Parent?.Transform as RectTransform : null;
            var reference = parent == null ? Vector2.Zero : Reference(parent);
            if (m_depth != value.Z)
            {
                m_depth = value.Z;
                Touch();
            }
            AnchoredPosition = new Vector2(value.X, value.Y) - reference;
        }
    }

    /// <summary>The anchors' reference point in the parent's space.</summary>
    private Vector2 Reference(RectTransform parent)
    {
        var rect = parent.Rect;
        return rect.Min + rect.Size * (m_anchorMin + (m_anchorMax - m_anchorMin) * m_pivot);
    }

    /// <summary>Stretches over the whole parent.</summary>
    public void Fill(float inset = 0)
    {
        AnchorMin = Vector2.Zero;
        AnchorMax = Vector2.One;
        OffsetMin = new Vector2(inset);
        OffsetMax = new Vector2(-inset);
    }

    /// <summary>Pins one edge at a distance from the parent's same edge, with the given size.</summary>
    public void SetInset(RectEdge edge, float inset, float size)
    {
        var across = edge is RectEdge.Left or RectEdge.Right;
        var high = edge is RectEdge.Right or RectEdge.Top;
        var anchor = high ? 1f : 0f;
        var pivot = across ? m_pivot.X : m_pivot.Y;
        var at = high ? -inset - size * (1 - pivot) : inset + size * pivot;
        if (across)
        {
            AnchorMin = m_anchorMin with { X = anchor };
            AnchorMax = m_anchorMax with { X = anchor };
            SizeDelta = m_sizeDelta with { X = size };
            AnchoredPosition = m_anchoredPosition with { X = at };
        }
        else
        {
            AnchorMin = m_anchorMin with { Y = anchor };
            AnchorMax = m_anchorMax with { Y = anchor };
            SizeDelta = m_sizeDelta with { Y = size };
            AnchoredPosition = m_anchoredPosition with { Y = at };
        }
    }

    /// <summary>Sets the width, whatever the anchors.</summary>
    public void SetWidth(float width) => SizeDelta = m_sizeDelta with { X = width - (m_anchorMax.X - m_anchorMin.X) * ParentSize.X };

    public void SetHeight(float height) => SizeDelta = m_sizeDelta with { Y = height - (m_anchorMax.Y - m_anchorMin.Y) * ParentSize.Y };

    /// <summary>Moves one edge to a distance inside the parent's same edge; anchors and size stay.</summary>
    public void MoveToInset(RectEdge edge, float inset)
    {
        if (Object.Parent?.Transform is not RectTransform parent)
            return;
        var (own, around) = (Rect, parent.Rect);
        var at = LocalPosition;
        switch (edge)
        {
            case RectEdge.Left: at.X = around.Min.X + inset - own.Min.X; break;
            case RectEdge.Right: at.X = around.Max.X - inset - own.Max.X; break;
            case RectEdge.Bottom: at.Y = around.Min.Y + inset - own.Min.Y; break;
            case RectEdge.Top: at.Y = around.Max.Y - inset - own.Max.Y; break;
        }
        LocalPosition = at;
    }

    /// <summary>The corners in the world: lower left, upper left, upper right, lower right.</summary>
    public void WorldCorners(Span<Vector3> corners)
    {
        var rect = Rect;
        var world = WorldMatrix;
        corners[0] = Vector3.Transform(new Vector3(rect.Min, 0), world);
        corners[1] = Vector3.Transform(new Vector3(rect.Min.X, rect.Max.Y, 0), world);
        corners[2] = Vector3.Transform(new Vector3(rect.Max, 0), world);
        corners[3] = Vector3.Transform(new Vector3(rect.Max.X, rect.Min.Y, 0), world);
    }
}
