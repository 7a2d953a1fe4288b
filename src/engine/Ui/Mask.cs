namespace Zorth.Engine;

/// <summary>Cuts everything below its object at the object's rectangle; the object itself stays whole. Nothing outside takes pointers.</summary>
public sealed class Mask : Behaviour
{
    [Bound] private float m_inset;

    public Mask() => UiPart = UiPart.Mask;

    /// <summary>How far inside the rectangle it cuts.</summary>
    public float Inset
    {
        get => m_inset;
        set => m_inset = value;
    }
}
