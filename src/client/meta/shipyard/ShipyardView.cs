using System.Numerics;
using Zorth.Engine;

namespace Zorth.Meta;

/// <summary>The shipyard's berth in the harbour. While it is shown, the harbour's camera looks at it from its own place.</summary>
public sealed class ShipyardView : Behaviour
{
    [Bound] private Transform m_eye = null!;
    [Bound] private Transform m_berth = null!;
    [Bound] private Vector3 m_from;
    [Bound] private Vector3 m_turn;
    private Vector3 m_placeBefore;
    private Vector3 m_turnBefore;

    /// <summary>What the ship is put under.</summary>
    public Transform Berth => m_berth;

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
