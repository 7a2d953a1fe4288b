/*
 * Holds size requests set by hand and reports them to the layout through ILayoutElement. Each
 * setter goes through Set, which marks the object dirty only on a real change; enabling and
 * disabling mark it too, since the requests then start or cease to matter.
 */
namespace Zorth.Engine;

/// <summary>Requests a size for its object, instead of what other components request. Negative values request nothing.</summary>
public sealed class LayoutElement : Behaviour, ILayoutElement, ILayoutIgnorer
{
    /// <summary>
    /// Starting at -1 lets a new component request nothing on an axis until a value is assigned.
    /// </summary>
    [Bound] private float m_minWidth = -1;
    [Bound] private float m_preferredWidth = -1;
    [Bound] private float m_flexibleWidth = -1;
    [Bound] private float m_minHeight = -1;
    [Bound] private float m_preferredHeight = -1;
    [Bound] private float m_flexibleHeight = -1;
    [Bound] private bool m_ignoresLayout;
    /// <summary>
    /// One above the default priority of 0 that layout groups report, so these values win over
    /// theirs on the same object.
    /// </summary>
    [Bound] private int m_layoutPriority = 1;

    public float MinWidth { get => m_minWidth; set => Set(ref m_minWidth, value); }
    public float PreferredWidth { get => m_preferredWidth; set => Set(ref m_preferredWidth, value); }
    public float FlexibleWidth { get => m_flexibleWidth; set => Set(ref m_flexibleWidth, value); }
    public float MinHeight { get => m_minHeight; set => Set(ref m_minHeight, value); }
    public float PreferredHeight { get => m_preferredHeight; set => Set(ref m_preferredHeight, value); }
    public float FlexibleHeight { get => m_flexibleHeight; set => Set(ref m_flexibleHeight, value); }
    public bool IgnoresLayout { get => m_ignoresLayout; set => Set(ref m_ignoresLayout, value); }
    public int LayoutPriority { get => m_layoutPriority; set => Set(ref m_layoutPriority, value); }

    private void Set<T>(ref T field, T value)
    {
        if (EqualityComparer<T>.Default.Equals(field, value))
            return;
        field = value;
        // Values may be assigned before the component has an object; OnEnable marks it dirty
        // later.
        if (HasObject)
            Layout.MarkDirty(Object);
    }

    protected internal override void OnEnable() => Layout.MarkDirty(Object);

    protected internal override void OnDisable() => Layout.MarkDirty(Object);
}
