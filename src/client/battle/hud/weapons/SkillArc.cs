using System.Numerics;
using Zorth.Engine;

namespace Zorth.Battle;

/// <summary>Stands its children around a point, as the skills stand around the trigger. The chosen one of each comes no closer than its neighbours allow.</summary>
public sealed class SkillArc : Behaviour
{
    /// <summary>From the object's own middle.</summary>
    [Bound] private float m_radius = 330;

    /// <summary>Degrees from the right, counterclockwise, at the first child and between two.</summary>
    [Bound] private float m_from = 196;
    [Bound] private float m_step = -27;
    private int m_placed = -1;

    protected override void OnLateUpdate()
    {
        if (m_placed == Object.Children.Count)
            return;
        m_placed = Object.Children.Count;
        for (var i = 0; i < m_placed; i++)
        {
            var (sin, cos) = MathF.SinCos((m_from + m_step * i) * MathF.PI / 180);
            Object.Children[i].Rect.AnchoredPosition = new Vector2(cos, sin) * m_radius;
        }
    }
}
