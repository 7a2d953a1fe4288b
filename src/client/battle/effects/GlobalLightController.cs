/*
 * Copies its colour and density to the global Fog at the start and whenever they differ, so that
 * animated values take effect and other changes to Fog are overwritten.
 */
using Zorth.Engine;

namespace Zorth.Battle;

/// <summary>A map's haze; animations may change it.</summary>
public sealed class GlobalLightController : Behaviour
{
    [Bound] private Colour ws_fog_colour = Colour.White;
    [Bound] private float ws_fog_density;

    protected override void OnStart() => Apply();

    protected override void OnUpdate()
    {
        if (Fog.Colour != ws_fog_colour || Fog.Density != ws_fog_density)
            Apply();
    }

    private void Apply() => (Fog.Colour, Fog.Density) = (ws_fog_colour, ws_fog_density);
}
