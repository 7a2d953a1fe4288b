/*
 * Derives the ring's size and strength from the time since it was enabled, whenever SeaFoam asks
 * for its area or foam. Enabling it again restarts the ring.
 */
using System.Numerics;

namespace Zorth.Engine;

/// <summary>Draws a ring of foam that spreads on the water, as around a splash.</summary>
public sealed class SeaRing : Behaviour, ISeaMark
{
    [Bound] private float m_life = 1.8f;
    [Bound] private float m_from = 0.25f;
    [Bound] private float m_to = 1.1f;
    [Bound] private float m_width = 0.3f;
    [Bound] private float m_strength = 0.95f;
    private double m_start;

    private float Age => Math.Clamp((float)(GameTime.Time - m_start) / m_life, 0, 1);

    /// <summary>
    /// The root makes it spread fast at first: with the default values, a quarter of the life gives
    /// 0.675, half the way.
    /// </summary>
    private float Radius => m_from + (m_to - m_from) * MathF.Sqrt(Age);

    protected internal override void OnEnable()
    {
        m_start = GameTime.Time;
        SeaFoam.Add(this);
    }

    protected internal override void OnDisable() => SeaFoam.Remove(this);

    public Rect SeaArea
    {
        get
        {
            // The foam fades out as far as m_width beyond the radius, so the area includes it.
            var reach = new Vector2(Radius + m_width);
            var at = new Vector2(Transform.Position.X, Transform.Position.Z);
            return Age >= 1 ? default : new Rect(at - reach, reach * 2);
        }
    }

    void ISeaMark.PaintShadow(SeaFoam foam) { }

    void ISeaMark.PaintFoam(SeaFoam foam)
    {
        var at = new Vector2(Transform.Position.X, Transform.Position.Z);
        // Fades slowly at first and quickly at the end: at age 0.75 half the strength is left.
        foam.DrawRing(at, Radius, m_width, m_strength * MathF.Sqrt(1 - Age));
    }
}
