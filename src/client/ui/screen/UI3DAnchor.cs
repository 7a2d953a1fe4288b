using System.Numerics;
using Zorth.Engine;

namespace Zorth.UI;

/// <summary>Puts something of the world under a place on a canvas, at a fixed distance before its camera.</summary>
public sealed class UI3DAnchor : Behaviour
{
    [Bound] private Camera? m_uiCamera;
    [Bound] private Camera m_3dcamera = null!;
    [Bound] private RectTransform m_uiTransform = null!;
    [Bound] private Transform m_3dTransform = null!;
    [Bound] private float m_normalZPosition = 1.5f;
    [Bound] private float m_smallScreenZPosition = 2;

    protected override void OnEnable() => SetTransform();

    public void SetTransform()
    {
        var point = CanvasCameras.ToScreen(m_uiTransform.Position, m_uiCamera);
        m_3dTransform.Position = m_3dcamera.ScreenToWorld(point, UIScale.IsSmallScreen ? m_smallScreenZPosition : m_normalZPosition);
    }
}
