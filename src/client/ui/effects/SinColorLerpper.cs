/*
 * Mixes the two colours anew each frame by a sine wave and puts the graphic's first colour back
 * when disabled.
 */
using Zorth.Engine;

namespace Zorth.Client.Ui;

/// <summary>Lets the colour of a graphic swing between two colours.</summary>
public sealed class SinColorLerpper : Behaviour
{
    [Bound] public float PeriodLength = 1;
    [Bound] public Colour MinColor = Colour.White;
    [Bound] public Colour MaxColor = Colour.White;
    [Bound] public bool UseRandomPhase = true;

    /// <summary>The graphic on the same object unless another is named.</summary>
    [Bound] private Graphic? m_objectToScale;
    private float m_randomPhase;
    private Colour? m_originalColor;

    protected override void OnStart()
    {
        m_randomPhase = SineWave.Phase(UseRandomPhase);
        m_objectToScale ??= Get<Graphic>();
        // Stays null if there is no graphic, and OnDisable then restores nothing.
        m_originalColor = m_objectToScale?.Colour;
    }

    protected override void OnUpdate()
    {
        // The graphic may belong to another object and be destroyed before this component.
        if (m_objectToScale.IsAlive())
            m_objectToScale.Colour = Colour.Mix(MinColor, MaxColor, SineWave.At(m_randomPhase, PeriodLength));
    }

    protected override void OnDisable()
    {
        if (m_objectToScale.IsAlive() && m_originalColor is { } colour)
            m_objectToScale.Colour = colour;
    }
}
