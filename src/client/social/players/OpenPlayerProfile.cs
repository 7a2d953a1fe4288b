/*
 * Passes a click on to People with the id from PlayedMap.
 */
using Zorth.Client.Battle.Sim;
using Zorth.Client.Ui;
using Zorth.Engine;

namespace Zorth.Client.Social.Players;

/// <summary>Opens the player's own profile at a click.</summary>
public sealed class OpenPlayerProfile : Behaviour, IPointerClick
{
    public void OnPointerClick(PointerEvent e)
    {
        // Without a dialog manager the comparison with false fails, so nothing opens.
        if (DialogAssets.Instance?.PlayerInfoDialog is { } template && DialogManager.Instance?.HasDialog(template) == false)
            People.Show(PlayedMap.PlayerID);
    }
}
