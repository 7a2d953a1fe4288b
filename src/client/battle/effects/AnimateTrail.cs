/*
 * Sets the texture offsets of its renderer's material each frame from the time since the scene
 * loaded; AnimateDistort calls the same Scroll for its many materials.
 */
using Zorth.Engine;

namespace Zorth.Client.Battle.SeaEffects;

/// <summary>Scrolls both textures of a trail along it.</summary>
public sealed class AnimateTrail : Behaviour
{
    [Bound] private float m_distortionSpeed = 1;
    [Bound] private float m_trailSpeed = 1;
    private Material? m_material;

    protected override void OnUpdate()
    {
        m_material ??= Get<Renderer>()?.Material;
        if (m_material != null)
            Scroll(m_material, m_distortionSpeed, m_trailSpeed);
    }

    internal static void Scroll(Material material, float distortionSpeed, float trailSpeed)
    {
        var time = (float)GameTime.SinceSceneLoad;
        // The remainder keeps the offset within one repeat of the texture: 2.5 seconds at speed 1
        // give 0.5.
        var drift = time * distortionSpeed % 1;
        material.Set("_DistortionTex_ST", material.GetVector("_DistortionTex_ST") with { Z = drift, W = drift });
        material.Set("_MainTex_ST", material.GetVector("_MainTex_ST") with { W = time * trailSpeed % 1 });
    }
}
