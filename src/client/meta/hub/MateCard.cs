/*
 * Follows the fleet's status and hides the card while there is no peer. The buttons read the peer
 * anew at each click, so they do nothing once it is gone.
 */
using Zorth.Client.Social.Fleets;
using Zorth.Client.Ui;
using Zorth.Engine;

namespace Zorth.Client.Meta.Hub;

/// <summary>Shows the other player in the fleet, with buttons for a private chat and to leave the fleet.</summary>
public sealed class MateCard : Behaviour
{
    [Bound] private SceneObject m_card = null!;
    [Bound] private CaptainIcon m_portrait = null!;

    protected override void OnEnable()
    {
        this.Listen(FleetController.OnFleetStatusChanged, (_, _, _) => Refresh());
        // The event only reports changes, so the present state has to be read once here.
        Refresh();
    }

    private void Refresh()
    {
        var mate = FleetController.Instance?.FleetPeer;
        m_card.Active = mate != null;
        if (mate != null)
            m_portrait.Prepare(mate.badge);
    }

    public void Talk()
    {
        if (FleetController.Instance?.FleetPeer is { } mate)
            Doors.Open("talk", mate);
    }

    public void Part()
    {
        if (FleetController.Instance?.FleetPeer is { } mate)
            FleetController.RemoveFleet(mate.id);
    }
}
