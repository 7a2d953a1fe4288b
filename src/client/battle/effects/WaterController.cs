using System.Numerics;
using Zorth.Engine;

namespace Zorth.Client.Battle.SeaEffects;

/// <summary>Scrolls the two layers of ripples on a water surface, each in its own direction.</summary>
public sealed class WaterController : Behaviour
{
    private const float ToRadians = MathF.PI / 180;

    /// <summary>The direction in degrees and the speed in tiles a second, for each layer.</summary>
    [Bound] private float m_waveDir1;
    [Bound] private float m_waveSpeed1;
    [Bound] private float m_waveDir2;
    [Bound] private float m_waveSpeed2;
    private Renderer? m_renderer;

    /// <summary>The texture offsets of both layers at a time, without whole tiles.</summary>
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
