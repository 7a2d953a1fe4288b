using System.Numerics;
using Zorth.Engine;

namespace Zorth.Client.Battle.Hud;

/// <summary>Arranges its children on an arc, such as the skills round the fire button.</summary>
public sealed class SkillArc : Behaviour
{
    /// <summary>The radius of the arc round the object's middle.</summary>
    [Bound] private float m_radius = 330;

    /// <summary>The angle of the first child and the angle between two children, in degrees counterclockwise from the right.</summary>
    [Bound] private float m_from = 196;
    [Bound] private float m_step = -27;

    /// <summary>Arranges the children at once. Otherwise they would all be on the fire button for a frame, and a click on it would use a skill.</summary>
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
