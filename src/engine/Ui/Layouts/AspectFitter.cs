/*
 * Sizes its own rectangle during the layout passes, from one of its sides or from its parent's
 * size. The setters and callbacks only mark the layout as dirty; Layout then calls PlaceAcross and
 * later PlaceDown.
 */
using System.Numerics;

namespace Zorth.Engine;

/// <summary>Keeps the width and height of its rectangle in a fixed proportion.</summary>
public sealed class AspectFitter : Behaviour, ILayoutSelfController
{
    public enum AspectMode
    {
        /// <summary>
        /// Leaves the rectangle alone, with whatever another mode has set before.
        /// </summary>
        None,
        WidthLeads,
        HeightLeads,
        FitInParent,
        CoverParent,
    }

    [Bound] private AspectMode m_mode = AspectMode.FitInParent;
    [Bound] private float m_ratio = 1;

    public AspectMode Mode
    {
        get => m_mode;
        set
        {
            m_mode = value;
            Layout.MarkDirty(Object);
        }
    }

    /// <summary>Width by height.</summary>
    public float Ratio
    {
        get => m_ratio;
        set
        {
            // Keeps the ratio above zero, since it is also used as a divisor.
            m_ratio = Math.Clamp(value, 0.001f, 1000);
            Layout.MarkDirty(Object);
        }
    }

    protected internal override void OnEnable() => Layout.MarkDirty(Object);

    /// <summary>
    /// Needed when the leading side changes after the other was derived from it.
    /// </summary>
    protected internal override void OnRectChanged() => Layout.MarkDirty(Object);

    void ILayoutController.PlaceAcross()
    {
        var rect = Object.Rect;
        if (m_mode == AspectMode.HeightLeads)
            rect.SetWidth(rect.Height * m_ratio);
        if (m_mode is not (AspectMode.FitInParent or AspectMode.CoverParent) || Object.Parent?.Transform is not RectTransform parent)
            return;
        var room = parent.Size;
        var wide = room.X > room.Y * m_ratio;
        // In a room of 200 by 100 with ratio 1, wide is true: fitting gives 100 by 100, covering
        // 200 by 200.
        var size = wide == (m_mode == AspectMode.FitInParent) ? new Vector2(room.Y * m_ratio, room.Y) : new Vector2(room.X, room.X / m_ratio);
        (rect.AnchorMin, rect.AnchorMax, rect.AnchoredPosition) = (Vector2.Zero, Vector2.One, Vector2.Zero);
        // Between stretched anchors this is the difference from the parent's size, -100 by 0 in
        // the fitting case.
        rect.SizeDelta = size - room;
        // Between stretched anchors the place is that of the pivot: the rest is shared out on both sides by it.
        rect.AnchoredPosition = (rect.Pivot - new Vector2(0.5f)) * (size - room);
    }

    void ILayoutController.PlaceDown()
    {
        // Done in the height pass, when the width is already set.
        if (m_mode == AspectMode.WidthLeads)
            Object.Rect.SetHeight(Object.Rect.Width / m_ratio);
    }
}
