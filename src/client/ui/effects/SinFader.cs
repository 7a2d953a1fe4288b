using Zorth.Engine;

namespace Zorth.Client.Ui;

/// <summary>Lets the opacity of a group swing.</summary>
public sealed class SinFader : Behaviour
{
    [Bound] public float m_periodLength = 1;
    [Bound] public float m_minAlpha = 0.9f;
    [Bound] public float m_maxAlpha = 1.1f;
    [Bound] public bool m_useRandomPhase = true;
    private ControlGroup? m_groupToFade;
    private float m_randomPhase;

    protected override void OnStart()
    {
        m_randomPhase = SineWave.Phase(m_useRandomPhase);
        m_groupToFade ??= Get<ControlGroup>();
    }

    protected override void OnUpdate()
    {
        if (m_groupToFade.IsAlive())
            m_groupToFade.Opacity = m_minAlpha + SineWave.At(m_randomPhase, m_periodLength) * (m_maxAlpha - m_minAlpha);
    }

    protected override void OnDisable()
    {
        if (m_groupToFade.IsAlive())
            m_groupToFade.Opacity = 1;
    }
}
