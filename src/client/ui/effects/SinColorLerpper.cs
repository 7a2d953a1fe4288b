using Zorth.Engine;

namespace Zorth.UI;

/// <summary>Lets a colour swing between two.</summary>
public sealed class SinColorLerpper : Behaviour
{
    [Bound] public float m_periodLength = 1;
    [Bound] public Colour m_minColor = Colour.White;
    [Bound] public Colour m_maxColor = Colour.White;
    [Bound] public bool m_useRandomPhase = true;
    [Bound] public Graphic? m_objectToScale;
    private float m_randomPhase;
    private Colour? m_originalColor;

    protected override void OnStart()
    {
        m_randomPhase = SineWave.Phase(m_useRandomPhase);
        m_objectToScale ??= Get<Graphic>();
        m_originalColor = m_objectToScale?.Colour;
    }

    protected override void OnUpdate()
    {
        if (m_objectToScale.IsAlive())
            m_objectToScale.Colour = Colour.Mix(m_minColor, m_maxColor, SineWave.At(m_randomPhase, m_periodLength));
    }

    protected override void OnDisable()
    {
        if (m_objectToScale.IsAlive() && m_originalColor is { } colour)
            m_objectToScale.Colour = colour;
    }
}
