using Zorth.Battle;
using Zorth.Engine;
using Zorth.UI;

namespace Zorth.Social;

/// <summary>A tap on it shows the player's own card.</summary>
public sealed class OpenPlayerProfile : Behaviour, IPointerClick
{
    public void OnPointerClick(PointerEvent e)
    {
        if (DialogAssets.Instance?.PlayerInfoDialog is { } template && DialogManager.Instance?.HasDialog(template) == false)
            People.Show(PlayedMap.PlayerID);
    }
}
