namespace Zorth.Engine;

/// <summary>Makes its own rectangle as large as what is in it wants.</summary>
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
            Object.Rect.SetWidth(m_width == FitKind.Min ? Layout.Min(Object, 0) : Layout.Preferred(Object, 0));
    }

    void ILayoutController.PlaceDown()
    {
        if (m_height != FitKind.Free)
            Object.Rect.SetHeight(m_height == FitKind.Min ? Layout.Min(Object, 1) : Layout.Preferred(Object, 1));
    }
}
