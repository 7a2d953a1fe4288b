/*
 * Scales an object each frame by a sine wave; the phase comes either from OnStart, once, or from
 * OnEnable, each time it is enabled.
 */
using System.Numerics;
using Zorth.Engine;

namespace Zorth.Client.Ui;

/// <summary>Lets an object grow and shrink again and again.</summary>
public sealed class SinScaler : Behaviour
{
    [Bound] public float PeriodLength = 1;
    [Bound] public float MinScale = 0.9f;
    [Bound] public float MaxScale = 1.1f;
    [Bound] public bool UseRandomPhase = true;
    [Bound] public bool ResetOnDisable = true;
    [Bound] public bool ResetOnEnable;

    /// <summary>Its own object unless another is named.</summary>
    [Bound] private Transform? m_objectToScale;
    private float m_randomPhase;

    protected override void OnStart()
    {
        // With ResetOnEnable the phase belongs to OnEnable, and setting it here would overwrite
        // that.
        if (!ResetOnEnable)
            m_randomPhase = SineWave.Phase(UseRandomPhase);
        m_objectToScale ??= Transform;
    }

    protected override void OnEnable()
    {
        // The wave begins anew in its middle, rising.
        if (ResetOnEnable)
            m_randomPhase = -GameTime.SinceSceneLoad * MathF.PI;
    }

    protected override void OnUpdate()
    {
        // With the default limits, a wave value of 0.5 gives the scale 1.
        var scale = MinScale + (MaxScale - MinScale) * SineWave.At(m_randomPhase, PeriodLength);
        if (m_objectToScale.IsAlive())
            m_objectToScale.LocalScale = new Vector3(scale, scale, 1);
    }

    protected override void OnDisable()
    {
        // This sets the scale to 1 and not to what it was before, so an object with another
        // resting scale needs ResetOnDisable off.
        if (ResetOnDisable && m_objectToScale.IsAlive())
            m_objectToScale.LocalScale = Vector3.One;
    }
}
