using System.Numerics;
using Zorth.Engine;

namespace Zorth.Client.Ui;

/// <summary>Moves a rectangle along a path of two curves, one for x and one for y; an animation changes how far along it is.</summary>
public sealed class AnimatePosition : Behaviour
{
    /// <summary>How far along the path it is, from 0 to 1: animations change it.</summary>
    [Bound] public float AnimationParameter;
    [Bound] private AnimationCurve m_xAnimationCurve = new();
    [Bound] private AnimationCurve m_yAnimationCurve = new();
    private float m_previousParameter = -1;

    /// <summary>Sets a straight path from one point to another.</summary>
    public void Prepare(float startX, float startY, float endX, float endY)
    {
        static AnimationCurve Line(float from, float to) => AnimationCurve.Parse(FormattableString.Invariant($"0:{from} 1:{to} linear"));
        (m_xAnimationCurve, m_yAnimationCurve) = (Line(startX, endX), Line(startY, endY));
    }

    // After animations and routines have changed the parameter.
    protected override void OnLateUpdate()
    {
        if (AnimationParameter == m_previousParameter)
            return;
        m_previousParameter = AnimationParameter;
        Object.Rect.AnchoredPosition = new Vector2(m_xAnimationCurve.At(AnimationParameter).X, m_yAnimationCurve.At(AnimationParameter).X);
    }
}
