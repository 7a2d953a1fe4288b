namespace Zorth.Engine;

/// <summary>Clips everything below its object to the object's rectangle, also for pointers. The object itself isn't clipped.</summary>
public sealed class Mask : Behaviour
{
    [Bound] private float m_inset;

    public Mask() => UiPart = UiPart.Mask;

    /// <summary>By how much the clipped area is smaller than the rectangle.</summary>
    public float Inset
    {
        get => m_inset;
        set => m_inset = value;
    }
}
