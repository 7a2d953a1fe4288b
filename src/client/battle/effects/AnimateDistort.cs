using Zorth.Engine;

namespace Zorth.Battle;

/// <summary>The same as <see cref="AnimateTrail"/> for all that smokes below its object.</summary>
public sealed class AnimateDistort : Behaviour
{
    [Bound] private float distortion_speed = 1;
    [Bound] private float trail_speed = 1;
    private List<Material> m_materials = [];

    protected override void OnStart() =>
        m_materials = [.. GetAllInChildren<Renderer>(true).Select(r => r.SharedMaterial).OfType<Material>().Where(m => m.Values.Has("_DistortionTex_ST") && m.Values.Has("_MainTex_ST"))];

    protected override void OnUpdate()
    {
        foreach (var material in m_materials)
            AnimateTrail.Scroll(material, distortion_speed, trail_speed);
    }
}
