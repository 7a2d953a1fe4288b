/*
 * Adds a single shake to the camera's shaker when the object starts, centred on the position it
 * has then; without a SimpleCamera nothing is added.
 */
using Zorth.Client.Battle.Combat;
using Zorth.Engine;

namespace Zorth.Client.Battle.SeaEffects;

/// <summary>Shakes the camera when its object appears, for effects such as explosions.</summary>
public sealed class ApplyShake : Behaviour
{
    [Bound] private float m_shakeFrequency = 10;
    [Bound] private float m_shakeAmplitude = 0.1f;
    [Bound] private float m_shakeDecay = -7;
    [Bound] private float m_minRadius = 10;
    [Bound] private float m_maxRadius = 100;

    protected override void OnStart() =>
        SimpleCamera.Instance?.Shaker.Add(new ShakeEffect(Transform.Position, m_shakeFrequency, m_shakeAmplitude, m_shakeDecay, m_minRadius, m_maxRadius));
}
