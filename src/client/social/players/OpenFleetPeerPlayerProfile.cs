using Zorth.Client.Social.Fleets;
using Zorth.Client.Ui;
using Zorth.Engine;

namespace Zorth.Client.Social.Players;

/// <summary>Opens the profile of the other player in the fleet at a click.</summary>
public sealed class OpenFleetPeerPlayerProfile : Behaviour, IPointerClick
{
    public void OnPointerClick(PointerEvent e)
    {
        if (FleetController.Instance?.FleetPeer is { } peer && DialogAssets.Instance?.PlayerInfoDialog is { } template && DialogManager.Instance?.HasDialog(template) == false)
            People.Show(peer.id);
    }
}
