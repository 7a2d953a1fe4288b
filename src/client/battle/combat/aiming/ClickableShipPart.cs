using System.Numerics;
using Zorth.Client.Ui;
using Zorth.Engine;

namespace Zorth.Client.Battle.Combat;

/// <summary>
/// Handles clicks on a ship, or on its mark on the screen. Drags are passed on to the screen's background, so that the camera can be
/// turned there too.
/// </summary>
public sealed class ClickableShipPart : Behaviour, IPointerClick, IDrag, IEndDrag
{
    /// <summary>Pixels on a usual screen.</summary>
    private const float DragDistance = 5;

    private SceneObject? m_backdrop;
    private bool m_ignore;

    private SceneObject? Backdrop => m_backdrop.IsAlive() ? m_backdrop : m_backdrop = Scenes.FindTagged("Backplane");

    public void OnDrag(PointerEvent e)
    {
        if (Backdrop is not { } backdrop)
            return;
        if (!m_ignore)
        {
            if (Vector2.Distance(e.Position, e.PressPosition) <= DragDistance * Math.Max(DragThresholdManager.Multiplier, 1))
                return;
            m_ignore = true;
            foreach (var part in backdrop.GetAll<IBeginDrag>())
                part.OnBeginDrag(e);
        }
        foreach (var part in backdrop.GetAll<IDrag>())
            part.OnDrag(e);
    }

    public void OnEndDrag(PointerEvent e)
    {
        if (!m_ignore)
            return;
        m_ignore = false;
        foreach (var part in Backdrop?.GetAll<IEndDrag>() ?? [])
            part.OnEndDrag(e);
    }

    public void OnPointerClick(PointerEvent e)
    {
        if (!m_ignore)
        {
            (GetInParents<ClickableShip>() ?? GetInParents<IShipMark>()?.Boat.Get<ClickableShip>())?.NotifyShipClicked();
            return;
        }
        foreach (var part in Backdrop?.GetAll<IPointerClick>() ?? [])
            part.OnPointerClick(e);
    }
}
