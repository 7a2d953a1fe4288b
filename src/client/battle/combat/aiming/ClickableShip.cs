/*
 * Gives a ship's object an invisible child that receives clicks, and raises OnShipClicked with the
 * ship when NotifyShipClicked is called. Without a Boat on the same object, neither happens.
 */
using Zorth.Client.Battle.Sim;
using Zorth.Engine;

namespace Zorth.Client.Battle.Combat;

/// <summary>Lets a ship be clicked, and raises an event for it.</summary>
public sealed class ClickableShip : Behaviour
{
    private SceneObject? m_clickArea;

    public event Action<Boat>? OnShipClicked;

    protected override void OnStart()
    {
        if (Get<Boat>() is not { } boat)
            return;
        m_clickArea = new SceneObject("Click area") { Layer = Layers.Input };
        m_clickArea.AddComponent<ClickableShipPart>();
        // The extents are half sizes, hence the doubling.
        m_clickArea.AddComponent<BoxCollider>(box => (box.Centre, box.Size, box.IsTrigger) = (boat.HitBox.Centre, boat.HitBox.Extents * 2, true));
        m_clickArea.AddComponent<HullFollower>(follower => follower.Boat = boat);
        // ClickableShipPart searches its parents for this component, so the area must be below it.
        m_clickArea.SetParent(Object);
    }

    public void NotifyShipClicked()
    {
        if (Get<Boat>() is { } boat)
            OnShipClicked?.Invoke(boat);
    }
}
