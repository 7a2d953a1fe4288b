/*
 * Sizes an object's rectangle, per axis, to the minimum or preferred size that Layout reports for
 * it. Property changes and enabling only mark the object dirty; the size is written once the
 * layout pass calls PlaceAcross, then PlaceDown.
 */
namespace Zorth.Engine;

/// <summary>Gives its own rectangle the size that its content requests.</summary>
public sealed class FitContent : Behaviour, ILayoutSelfController
{
    [Bound] private FitKind m_width;
    [Bound] private FitKind m_height;

    public FitKind Width
    {
        get => m_width;
        set
        {
            m_width = value;
            Layout.MarkDirty(Object);
        }
    }

    public FitKind Height
    {
        get => m_height;
        set
        {
            m_height = value;
            Layout.MarkDirty(Object);
        }
    }

    protected internal override void OnEnable() => Layout.MarkDirty(Object);

    void ILayoutController.PlaceAcross()
    {
        if (m_width != FitKind.Free)
            Object.Rect.SetWidth(SizeOf(m_width, 0));
    }

    void ILayoutController.PlaceDown()
    {
        if (m_height != FitKind.Free)
            Object.Rect.SetHeight(SizeOf(m_height, 1));
    }

    /// <summary>
    /// Every kind except Min yields the preferred size, so callers must rule out Free first.
    /// </summary>
    private float SizeOf(FitKind kind, int axis) => kind == FitKind.Min ? Layout.Min(Object, axis) : Layout.Preferred(Object, axis);
}
