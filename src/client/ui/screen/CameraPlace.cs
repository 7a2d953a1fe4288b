using System.Numerics;
using Zorth.Engine;

namespace Zorth.Client.Ui;

/// <summary>Moves a camera to another position and rotation while this object is active, and back afterwards.</summary>
public sealed class CameraPlace : Behaviour
{
    [Bound] private Transform m_eye = null!;
    [Bound] private Vector3 m_from;
    [Bound] private Vector3 m_turn;
    private Vector3 m_placeBefore, m_turnBefore;

    protected override void OnEnable()
    {
        (m_placeBefore, m_turnBefore) = (m_eye.LocalPosition, m_eye.LocalAngles);
        (m_eye.LocalPosition, m_eye.LocalAngles) = (m_from, m_turn);
    }

    protected override void OnDisable()
    {
        if (m_eye.Object.IsAlive())
            (m_eye.LocalPosition, m_eye.LocalAngles) = (m_placeBefore, m_turnBefore);
    }
}
