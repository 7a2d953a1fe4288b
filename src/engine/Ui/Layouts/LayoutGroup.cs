using System.Numerics;

namespace Zorth.Engine;

/// <summary>
/// The base of components that arrange the children of their object. Classes measure these in <see cref="ILayoutElement.MeasureAcross"/> and MeasureDown, and report the
/// totals by <see cref="SetTotals"/>. While it is disabled it measures 0 and moves nothing.
/// </summary>
public abstract class LayoutGroup : Behaviour, ILayoutElement, ILayoutController
{
    [Bound] private Edges m_padding;
    [Bound] private Alignment m_alignment;
    private readonly List<SceneObject> m_participants = [];
    private Vector2 m_min, m_preferred, m_flexible;

    public Edges Padding
    {
        get => m_padding;
        set => Set(ref m_padding, value);
    }

    /// <summary>The alignment of the children, if there is more room than they need.</summary>
    public Alignment Alignment
    {
        get => m_alignment;
        set => Set(ref m_alignment, value);
    }

    /// <summary>The active children that belong to the layout, in order; updated when widths are measured.</summary>
    protected IReadOnlyList<SceneObject> Participants => m_participants;

    protected void Set<T>(ref T field, T value)
    {
        if (EqualityComparer<T>.Default.Equals(field, value))
            return;
        field = value;
        if (HasObject)
            Layout.MarkDirty(Object);
    }

    protected internal override void OnEnable() => Layout.MarkDirty(Object);

    protected internal override void OnDisable()
    {
        if (Object.Parent != null)
            Layout.MarkDirty(Object.Parent);
    }

    public virtual void MeasureAcross()
    {
        m_participants.Clear();
        for (var i = 0; i < Object.ChildList.Count; i++)
        {
            var child = Object.ChildList[i];
            if (child.Active && child.Transform is RectTransform && !Layout.IsIgnored(child))
                m_participants.Add(child);
        }
    }

    public abstract void MeasureDown();

    public abstract void PlaceAcross();

    public abstract void PlaceDown();

    public virtual float MinWidth => m_min.X;
    public virtual float PreferredWidth => m_preferred.X;
    public virtual float FlexibleWidth => m_flexible.X;
    public virtual float MinHeight => m_min.Y;
    public virtual float PreferredHeight => m_preferred.Y;
    public virtual float FlexibleHeight => m_flexible.Y;
    public virtual int LayoutPriority => 0;

    protected void SetTotals(float min, float preferred, float flexible, int axis)
    {
        m_min = m_min.With(axis, min);
        m_preferred = m_preferred.With(axis, preferred);
        m_flexible = m_flexible.With(axis, flexible);
    }

    protected float TotalMin(int axis) => m_min.On(axis);
    protected float TotalPreferred(int axis) => m_preferred.On(axis);
    protected float TotalFlexible(int axis) => m_flexible.On(axis);

    /// <summary>The alignment on an axis: 0 left or top, 0.5 middle, 1 right or bottom.</summary>
    protected float AlignmentOn(int axis) => (axis == 0 ? (int)m_alignment % 3 : (int)m_alignment / 3) * 0.5f;

    /// <summary>The distance from the left or top edge at which content of a size begins, with padding and alignment.</summary>
    protected float StartOf(int axis, float size)
    {
        var (before, all) = axis == 0 ? (m_padding.Left, m_padding.Across) : (m_padding.Top, m_padding.Down);
        return before + (Object.Rect.Size.On(axis) - size - all) * AlignmentOn(axis);
    }

    /// <summary>Moves a child to a distance from the left edge (axis 0) or top edge (axis 1), and sets its size if one is given.</summary>
    protected static void PlaceChild(SceneObject child, int axis, float from, float? size = null)
    {
        var rect = child.Rect;
        var length = size ?? rect.SizeDelta.On(axis);
        var anchor = axis == 0 ? 0f : 1f;
        var pivot = rect.Pivot.On(axis);
        var scale = axis == 0 ? rect.LocalScale.X : rect.LocalScale.Y;
        rect.AnchorMin = rect.AnchorMin.With(axis, anchor);
        rect.AnchorMax = rect.AnchorMax.With(axis, anchor);
        rect.SizeDelta = rect.SizeDelta.With(axis, length);
        rect.AnchoredPosition = rect.AnchoredPosition.With(axis, axis == 0 ? from + length * pivot * scale : -from - length * (1 - pivot) * scale);
    }
}
