using System.Numerics;
using Zorth.Engine;

namespace Zorth.Client.Ui;

/// <summary>Puts an object of the world where a part of a canvas is seen, at a fixed distance from the camera.</summary>
public sealed class UI3DAnchor : Behaviour
{
    /// <summary>The canvas's camera; none for a canvas of the screen.</summary>
    [Bound] private Camera? m_uiCamera;
    [Bound] private Camera m_camera3D = null!;
    [Bound] private RectTransform m_uiTransform = null!;
    [Bound] private Transform m_transform3D = null!;
    [Bound] private float m_normalZPosition = 1.5f;
    [Bound] private float m_smallScreenZPosition = 2;

    private Vector2 m_point;

    private Vector2 Point => CanvasCameras.ToScreen(m_uiTransform.Position, m_uiCamera);

    protected override void OnEnable() => SetTransform();

    // A new canvas gets its size after this was enabled, and the player may change the window's shape.
    protected override void OnLateUpdate()
    {
        if (Point != m_point)
            SetTransform();
    }

    public void SetTransform()
    {
        m_point = Point;
        m_transform3D.Position = m_camera3D.ScreenToWorld(m_point, UIScale.IsSmallScreen ? m_smallScreenZPosition : m_normalZPosition);
    }
}
