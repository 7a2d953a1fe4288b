using Zorth.Engine;

namespace Zorth;

/// <summary>Switches its children on as soon as it wakes, if need be in another light.</summary>
public sealed class EnableChildrenOnAwake : Behaviour
{
    [Bound] private bool m_overrideAmbientSkyColor;
    [Bound] private Colour m_ambientSkyColor = Colour.White;

    protected override void OnCreate()
    {
        if (m_overrideAmbientSkyColor && Light.Main is { } sun)
            sun.Above = m_ambientSkyColor;
        foreach (var child in Object.Children.ToArray())
            child.Active = true;
    }
}
