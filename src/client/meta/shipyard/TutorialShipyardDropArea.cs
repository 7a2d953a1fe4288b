using Zorth.Engine;

namespace Zorth.Client.Meta.Shipyard;

/// <summary>While a tutorial shows how a thing is fitted, all of the ship's part of the screen takes it.</summary>
public sealed class TutorialShipyardDropArea : Behaviour, IDrop
{
    [Bound] private FittingShip m_fittingShip = null!;

    public void OnDrop(PointerEvent e) => m_fittingShip.OnDrop(e);
}
