using System.Numerics;
using Zorth.Engine;

namespace Zorth.Client.Ui;

/// <summary>Keeps a part of the screen's canvas in front of its own object, which stands in the world.</summary>
public sealed class CanvasPositioner : Behaviour
{
    [Bound] private RectTransform m_object = null!;
    [Bound] private Camera m_camera = null!;
    private Vector3 m_originalPosition;

    protected override void OnEnable()
    {
        m_originalPosition = m_object.Position;
        Place();
    }

    // After the camera has moved.
    protected override void OnLateUpdate() => Place();

    private void Place() => m_object.Position = m_camera.WorldToScreen(Transform.Position) with { Z = 0 };

    protected override void OnDisable()
    {
        if (m_object.IsAlive())
            m_object.Position = m_originalPosition;
    }
}
