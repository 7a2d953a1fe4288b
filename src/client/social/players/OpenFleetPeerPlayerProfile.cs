using Zorth.Client.Social.Fleets;
using Zorth.Client.Ui;
using Zorth.Engine;

namespace Zorth.Client.Social.Players;

/// <summary>A tap on it shows the card of the mate whom the player sails with.</summary>
public sealed class OpenFleetPeerPlayerProfile : Behaviour, IPointerClick
{
    public void OnPointerClick(PointerEvent e)
    {
        if (FleetController.Instance?.FleetPeer is { } peer && DialogAssets.Instance?.PlayerInfoDialog is { } template && DialogManager.Instance?.HasDialog(template) == false)
            People.Show(peer.id);
    }
}
