/*
 * Sets a group's opacity each frame from a sine wave between two limits, with an optional random
 * phase so that several groups needn't swing in step.
 */
using Zorth.Engine;

namespace Zorth.Client.Ui;

/// <summary>Lets the opacity of a group swing.</summary>
public sealed class SinFader : Behaviour
{
    [Bound] public float PeriodLength = 1;
    [Bound] public float MinAlpha = 0.9f;
    [Bound] public float MaxAlpha = 1.1f;
    [Bound] public bool UseRandomPhase = true;

    /// <summary>The group on the same object unless another is named.</summary>
    [Bound] private ControlGroup? m_groupToFade;
    private float m_randomPhase;

    protected override void OnStart()
    {
        m_randomPhase = SineWave.Phase(UseRandomPhase);
        m_groupToFade ??= Get<ControlGroup>();
    }

    protected override void OnUpdate()
    {
        // A wave value of 0 gives MinAlpha and 1 gives MaxAlpha; with the default limits, 0.5
        // gives 1.
        if (m_groupToFade.IsAlive())
            m_groupToFade.Opacity = MinAlpha + SineWave.At(m_randomPhase, PeriodLength) * (MaxAlpha - MinAlpha);
    }

    protected override void OnDisable()
    {
        // The group becomes fully opaque, whatever opacity it had before the start.
        if (m_groupToFade.IsAlive())
            m_groupToFade.Opacity = 1;
    }
}
