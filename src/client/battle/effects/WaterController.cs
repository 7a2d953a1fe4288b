using System.Numerics;
using Zorth.Engine;

namespace Zorth.Client.Battle.SeaEffects;

/// <summary>Lets the two layers of a water's ripples drift, each its own way.</summary>
public sealed class WaterController : Behaviour
{
    private const float ToRadians = MathF.PI / 180;

    /// <summary>Degrees, and tiles of the ripples a second.</summary>
    [Bound] private float m_waveDir1;
    [Bound] private float m_waveSpeed1;
    [Bound] private float m_waveDir2;
    [Bound] private float m_waveSpeed2;
    private Renderer? m_renderer;

    /// <summary>Both layers' places in their tile; whole tiles don't show.</summary>
    internal Vector4 Offset(float time)
    {
        var (sin1, cos1) = MathF.SinCos(m_waveDir1 * ToRadians);
        var (sin2, cos2) = MathF.SinCos(m_waveDir2 * ToRadians);
        return new Vector4(time * m_waveSpeed1 * cos1 % 1, time * m_waveSpeed1 * sin1 % 1, time * m_waveSpeed2 * cos2 % 1, time * m_waveSpeed2 * sin2 % 1);
    }

    protected override void OnUpdate()
    {
        if (!m_renderer.IsAlive())
            m_renderer = Get<Renderer>() ?? GetInChildren<SeaSurface>();
        m_renderer?.Values.Set("_BumpOffset", Offset((float)GameTime.SinceSceneLoad));
    }
}
