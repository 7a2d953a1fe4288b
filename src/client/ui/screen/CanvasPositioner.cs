using System.Numerics;
using Zorth.Engine;

namespace Zorth.UI;

/// <summary>Keeps something on the screen's canvas over its own place in the world.</summary>
public sealed class CanvasPositioner : Behaviour
{
    [Bound] private RectTransform m_object = null!;
    [Bound] private Camera m_camera = null!;
    private Vector3 m_originalPosition;

    protected override void OnEnable()
    {
        m_originalPosition = m_object.Position;
        OnUpdate();
    }

    protected override void OnUpdate() => m_object.Position = m_camera.WorldToScreen(Transform.Position) with { Z = 0 };

    protected override void OnDisable()
    {
        if (m_object.IsAlive())
            m_object.Position = m_originalPosition;
    }
}
