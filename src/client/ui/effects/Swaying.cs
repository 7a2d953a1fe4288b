using Zorth.Engine;
using Vector2 = System.Numerics.Vector2;
using Vector3 = System.Numerics.Vector3;

namespace Zorth.Client.Ui;

/// <summary>Lets an object rock and drift about its place, like a boat on the water or a paper on its pin. It turns about its pivot.</summary>
public sealed class Swaying : Behaviour
{
    [Bound] private float m_degrees;
    [Bound] private float m_seconds = 4;

    /// <summary>How far it drifts to each side.</summary>
    [Bound] private Vector2 m_drift;
    private float m_phase, m_originalTurn, m_angle;
    private Vector2 m_moved;

    protected override void OnCreate()
    {
        m_phase = Chance.Dice.NextSingle() * MathF.Tau;
        m_originalTurn = Transform.LocalAngles.Z;
    }

    protected override void OnDisable()
    {
        Transform.LocalAngles = new Vector3(0, 0, m_originalTurn);
        Object.Rect.AnchoredPosition -= m_moved;
        m_moved = default;
    }

    protected override void OnUpdate()
    {
        m_angle += GameTime.Delta * MathF.Tau / m_seconds;
        Transform.LocalAngles = new Vector3(0, 0, m_originalTurn + m_degrees * MathF.Sin(m_angle + m_phase));
        // Only the difference is added, so that other code can move the object meanwhile.
        var moved = m_drift * MathF.Sin(m_angle * 0.8f + m_phase);
        Object.Rect.AnchoredPosition += moved - m_moved;
        m_moved = moved;
    }
}
