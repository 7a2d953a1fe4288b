using Zorth.Engine;

namespace Zorth;

/// <summary>Activates the children of its object as soon as that is created, and may change the light that comes from the sky.</summary>
public sealed class EnableChildrenOnAwake : Behaviour
{
    [Bound] private bool m_overrideAmbientSkyColor;
    [Bound] private Colour m_ambientSkyColor = Colour.White;

    protected override void OnCreate()
    {
        if (m_overrideAmbientSkyColor)
        {
            // None is on yet if it is created together with this.
            foreach (var light in Scenes.FindAll<Light>())
                light.Above = m_ambientSkyColor;
        }
        foreach (var child in Object.Children.ToArray())
            child.Active = true;
    }
}
