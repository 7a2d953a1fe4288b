using System.Numerics;
using Zorth.Engine;

namespace Zorth.Client.Battle.Hud;

/// <summary>Stands its children around a point, as the skills stand around the trigger. The chosen one of each comes no closer than its neighbours allow.</summary>
public sealed class SkillArc : Behaviour
{
    /// <summary>From the object's own middle.</summary>
    [Bound] private float m_radius = 330;

    /// <summary>Degrees from the right, counterclockwise, at the first child and between two.</summary>
    [Bound] private float m_from = 196;
    [Bound] private float m_step = -27;

    /// <summary>At once: for a frame they would all lie on the trigger, and a click on it would use the topmost.</summary>
    protected override void OnEnable() => Place();

    protected override void OnChildrenChanged() => Place();

    private void Place()
    {
        for (var i = 0; i < Object.Children.Count; i++)
        {
            var (sin, cos) = MathF.SinCos((m_from + m_step * i) * MathF.PI / 180);
            Object.Children[i].Rect.AnchoredPosition = new Vector2(cos, sin) * m_radius;
        }
    }
}
