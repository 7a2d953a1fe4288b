using Zorth.Engine;

namespace Zorth.Client.Meta.Shipyard;

/// <summary>Enlarges the area where an item can be dropped on the ship during a tutorial.</summary>
public sealed class TutorialShipyardDropArea : Behaviour, IDrop
{
    [Bound] private FittingShip m_fittingShip = null!;

    public void OnDrop(PointerEvent e) => m_fittingShip.OnDrop(e);
}
