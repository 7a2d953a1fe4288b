/*
 * Measures children and places them in a line, along one axis that the subclass picks with Along.
 * Along that axis sizes add up and share the room; on the other each child is fitted by itself.
 * SizesOf supplies the sizes for both measuring and placing, so the two agree. PlaceAlong also
 * needs the totals that Measure stored for the same axis, so measuring must come first.
 */
namespace Zorth.Engine;

/// <summary>The base of layouts that arrange children in a row or column.</summary>
public abstract class LineLayout : LayoutGroup
{
    [Bound] private float m_spacing;
    [Bound] private bool m_setsWidth = true;
    [Bound] private bool m_setsHeight = true;
    [Bound] private bool m_expandsWidth;
    [Bound] private bool m_expandsHeight;
    [Bound] private bool m_reversed;

    public float Spacing { get => m_spacing; set => Set(ref m_spacing, value); }

    /// <summary>Whether children get the width that they request; if not, they keep theirs.</summary>
    public bool SetsWidth { get => m_setsWidth; set => Set(ref m_setsWidth, value); }

    public bool SetsHeight { get => m_setsHeight; set => Set(ref m_setsHeight, value); }

    /// <summary>Whether the remaining width is distributed among the children.</summary>
    public bool ExpandsWidth { get => m_expandsWidth; set => Set(ref m_expandsWidth, value); }

    public bool ExpandsHeight { get => m_expandsHeight; set => Set(ref m_expandsHeight, value); }

    /// <summary>Whether the order of the children is reversed.</summary>
    public bool Reversed { get => m_reversed; set => Set(ref m_reversed, value); }

    /// <summary>The axis along which the children are arranged: 0 horizontal, 1 vertical.</summary>
    protected abstract int Along { get; }

    public override void MeasureAcross()
    {
        base.MeasureAcross();
        Measure(0);
    }

    public override void MeasureDown() => Measure(1);

    public override void PlaceAcross() => Place(0);

    public override void PlaceDown() => Place(1);

    private (float Min, float Preferred, float Flexible) SizesOf(SceneObject child, int axis)
    {
        var expands = axis == 0 ? m_expandsWidth : m_expandsHeight;
        // A child that requests no size keeps the one it has.
        if (!(axis == 0 ? m_setsWidth : m_setsHeight) || !expands && !Layout.HasWish(child, axis))
        {
            var size = child.Rect.SizeDelta.On(axis);
            // An expanding child whose size isn't set still claims a share, which widens its slot
            // rather than the child.
            return (size, size, expands ? 1 : 0);
        }
        var flexible = Layout.Flexible(child, axis);
        // Expanding raises the flexible share to at least 1, so a child that asks for 3 still gets
        // three times as much as one that asks for nothing.
        return (Layout.Min(child, axis), Layout.Preferred(child, axis), expands ? Math.Max(flexible, 1) : flexible);
    }

    /// <summary>
    /// With padding 20, spacing 5 and minimums of 30 and 40, the total minimum is 20 + 30 + 5 + 40
    /// = 95 along the line, but 20 + 40 = 60 across it.
    /// </summary>
    private void Measure(int axis)
    {
        var padding = axis == 0 ? Padding.Across : Padding.Down;
        float min = padding, preferred = padding, flexible = 0;
        for (var i = 0; i < Participants.Count; i++)
        {
            var sizes = SizesOf(Participants[i], axis);
            if (axis == Along)
            {
                var gap = i > 0 ? m_spacing : 0;
                min += sizes.Min + gap;
                preferred += sizes.Preferred + gap;
                flexible += sizes.Flexible;
            }
            else
            {
                min = Math.Max(min, sizes.Min + padding);
                preferred = Math.Max(preferred, sizes.Preferred + padding);
                flexible = Math.Max(flexible, sizes.Flexible);
            }
        }
        // Keeps preferred from falling below min, so that PlaceAlong can interpolate between them.
        SetTotals(min, Math.Max(min, preferred), flexible, axis);
    }

    private void Place(int axis)
    {
        if (axis == Along)
            PlaceAlong(axis);
        else
            PlaceBeside(axis);
    }

    private void PlaceBeside(int axis)
    {
        var room = Object.Rect.Size.On(axis) - (axis == 0 ? Padding.Across : Padding.Down);
        var sets = axis == 0 ? m_setsWidth : m_setsHeight;
        for (var i = 0; i < Participants.Count; i++)
        {
            var child = Participants[i];
            if (child.Missing)
                continue;
            var sizes = SizesOf(child, axis);
            // The upper bound is raised to the minimum because Math.Clamp throws if its bounds are
            // reversed. With room 80, minimum 30 and preferred 50 the child gets 50, or 80 if
            // flexible; a minimum of 100 overflows the room.
            var size = Math.Clamp(room, sizes.Min, Math.Max(sizes.Min, sizes.Flexible > 0 ? room : sizes.Preferred));
            PlaceChild(child, axis, StartOf(axis, size), sets ? size : null);
        }
    }

    private void PlaceAlong(int axis)
    {
        var size = Object.Rect.Size.On(axis);
        var (min, preferred, flexible) = (TotalMin(axis), TotalPreferred(axis), TotalFlexible(axis));
        var spare = size - preferred;
        var at = axis == 0 ? Padding.Left : Padding.Top;
        // Alignment matters only if no child takes up the spare room. The stored total includes
        // padding, which StartOf subtracts again, so it is removed here.
        if (spare > 0 && flexible == 0)
            at = StartOf(axis, preferred - (axis == 0 ? Padding.Across : Padding.Down));
        var share = spare > 0 && flexible > 0 ? spare / flexible : 0;
        // Shows how far sizes get from minimum to preferred: 150 of room between totals of 100 and
        // 200 gives 0.5, so a child with 40 and 80 gets 60. Below the minimum it stays 0 and
        // children overflow. Equal totals would divide by zero.
        var towardsPreferred = min == preferred ? 0 : Math.Clamp((size - min) / (preferred - min), 0, 1);
        var sets = axis == 0 ? m_setsWidth : m_setsHeight;
        for (var i = 0; i < Participants.Count; i++)
        {
            var child = Participants[m_reversed ? Participants.Count - 1 - i : i];
            if (child.Missing)
                continue;
            var sizes = SizesOf(child, axis);
            var length = sizes.Min + (sizes.Preferred - sizes.Min) * towardsPreferred + sizes.Flexible * share;
            if (sets)
                PlaceChild(child, axis, at, length);
            else
                PlaceChild(child, axis, at + (length - child.Rect.SizeDelta.On(axis)) * AlignmentOn(axis));
            // Missing children are skipped before this step, so later ones close up instead of
            // leaving a gap.
            at += length + m_spacing;
        }
    }
}
