using Zorth.Client.Accounts;
using Zorth.Client.Battle.Sim;
using Zorth.Client.Platform;
using Zorth.Engine;

namespace Zorth.Client.Links;

/// <summary>Copies a link to the recorded battle whose tag the label shows. Who opens it follows the captain who is watched now, or else the local player.</summary>
public sealed class BattleTag : Behaviour
{
    [Bound] private Label m_text = null!;
    [Bound] private SceneObject? m_copySucceededAlert;

    public void CopyIDToClipboard()
    {
        if (m_text.Text.Length < 2)
            return;
        var observed = PlayedMap.PlayerIsObserver ? PlayedMap.GetPlayer(PlayedMap.PreferredPlayerToObserve)?.tag : null;
        ClipboardTool.ExportString(ReplayLink.Make(m_text.Text[1..], string.IsNullOrEmpty(observed) ? PlayerName.Tag : observed), m_copySucceededAlert);
    }
}
