using Zorth.Engine;

namespace Zorth.Client.Battle.SeaEffects;

/// <summary>Scrolls the textures of all smoke effects below its object, as <see cref="AnimateTrail"/> does for one renderer.</summary>
public sealed class AnimateDistort : Behaviour
{
    [Bound] private float m_distortionSpeed = 1;
    [Bound] private float m_trailSpeed = 1;
    private List<Material> m_materials = [];

    protected override void OnStart() => m_materials = [.. GetAllInChildren<Renderer>(true).Where(HasScrollingTextures).Select(renderer => renderer.Material)];

    private static bool HasScrollingTextures(Renderer renderer) =>
        renderer.SharedMaterial is { Values: var values } && values.Has("_DistortionTex_ST") && values.Has("_MainTex_ST");

    protected override void OnUpdate()
    {
        foreach (var material in m_materials)
            AnimateTrail.Scroll(material, m_distortionSpeed, m_trailSpeed);
    }
}
