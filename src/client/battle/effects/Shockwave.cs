using Zorth.Engine;

namespace Zorth.Client.Battle.SeaEffects;

/// <summary>A ring on the water. An animation lets its radius grow.</summary>
public sealed class Shockwave : Behaviour
{
    [Bound] private float m_radius = 1;
    private Decal m_decal = null!;

    protected override void OnCreate()
    {
        m_decal = Object.GetOrAdd<Decal>();
        m_decal.SetRadius(m_radius);
    }

    protected override void OnUpdate() => m_decal.SetRadius(m_radius);
}
