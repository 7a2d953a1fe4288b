using System.Numerics;

namespace Zorth.Engine;

/// <summary>The position and size of an object on a canvas, relative to two anchor points in its parent's rectangle.</summary>
public sealed class RectTransform : Transform
{
    [Bound] private Vector2 m_anchorMin = new(0.5f);
    [Bound] private Vector2 m_anchorMax = new(0.5f);
    [Bound] private Vector2 m_pivot = new(0.5f);
    [Bound] private Vector2 m_anchoredPosition;
    [Bound] private Vector2 m_sizeDelta = new(100);
    [Bound] private float m_depth;
    private Vector2 m_contentShift;

    /// <summary>The size for which OnRectChanged was last called; NaN before the first call.</summary>
    internal Vector2 NotifiedSize = new(float.NaN);

    internal bool ChangeQueued, ChangedBelow, LayoutQueued;

    /// <summary>The lower left anchor, as a share of the parent's rectangle from its lower left corner.</summary>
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

    /// <summary>The point that the position refers to, and about which the object is rotated and scaled; as a share of its own size.</summary>
    public Vector2 Pivot
    {
        get => m_pivot;
        set => Set(ref m_pivot, value);
    }

    /// <summary>The position of the pivot relative to the anchors' reference point.</summary>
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

    /// <summary>By how much the rectangle is larger than the area between its anchors.</summary>
    public Vector2 SizeDelta
    {
        get => m_sizeDelta;
        set => Set(ref m_sizeDelta, value);
    }

    /// <summary>The vector from the lower left anchor to the lower left corner.</summary>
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

    /// <summary>The vector from the upper right anchor to the upper right corner.</summary>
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

    /// <summary>Shifts all objects below this one without changing their positions, such as the label on a pressed button.</summary>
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

    /// <summary>The rectangle in the object's own coordinates, whose origin is the pivot.</summary>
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

    /// <summary>The anchors' reference point in the parent's coordinates.</summary>
    private Vector2 Reference(RectTransform parent)
    {
        var rect = parent.Rect;
        return rect.Min + rect.Size * (m_anchorMin + (m_anchorMax - m_anchorMin) * m_pivot);
    }

    /// <summary>Stretches the rectangle over the whole parent, except for the given margin.</summary>
    public void Fill(float inset = 0)
    {
        AnchorMin = Vector2.Zero;
        AnchorMax = Vector2.One;
        OffsetMin = new Vector2(inset);
        OffsetMax = new Vector2(-inset);
    }

    /// <summary>Anchors the rectangle to one edge of the parent, at a distance inside it, and sets its size on that axis.</summary>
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

    /// <summary>Sets the width, whatever the anchors are.</summary>
    public void SetWidth(float width) => SizeDelta = m_sizeDelta with { X = width - (m_anchorMax.X - m_anchorMin.X) * ParentSize.X };

    public void SetHeight(float height) => SizeDelta = m_sizeDelta with { Y = height - (m_anchorMax.Y - m_anchorMin.Y) * ParentSize.Y };

    /// <summary>Moves the rectangle so that one edge is at a distance inside the same edge of the parent; anchors and size stay the same.</summary>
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

    /// <summary>Writes the world positions of the corners: lower left, upper left, upper right, lower right.</summary>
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
