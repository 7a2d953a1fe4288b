using System.Numerics;
using Zorth.Engine;

namespace Zorth.Client.Ui;

/// <summary>Lets an object throb.</summary>
public sealed class SinScaler : Behaviour
{
    [Bound] public float m_periodLength = 1;
    [Bound] public float m_minScale = 0.9f;
    [Bound] public float m_maxScale = 1.1f;
    [Bound] public bool m_useRandomPhase = true;
    private Transform? m_objectToScale;
    [Bound] public bool m_resetOnDisable = true;
    [Bound] public bool m_resetOnEnable;
    private float m_randomPhase;

    protected override void OnStart()
    {
        if (!m_resetOnEnable)
            m_randomPhase = SineWave.Phase(m_useRandomPhase);
        m_objectToScale ??= Transform;
    }

    protected override void OnEnable()
    {
        // The wave begins anew in its middle, rising.
        if (m_resetOnEnable)
            m_randomPhase = -GameTime.SinceSceneLoad * MathF.PI;
    }

    protected override void OnUpdate()
    {
        var scale = m_minScale + (m_maxScale - m_minScale) * SineWave.At(m_randomPhase, m_periodLength);
        if (m_objectToScale.IsAlive())
            m_objectToScale.LocalScale = new Vector3(scale, scale, 1);
    }

    protected override void OnDisable()
    {
        if (m_resetOnDisable && m_objectToScale.IsAlive())
            m_objectToScale.LocalScale = Vector3.One;
    }
}
