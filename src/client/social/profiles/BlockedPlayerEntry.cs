/*
 * Shows one blocked player in the list of a PlayerInfoDialogBlocksTab, which it keeps so that it
 * can report an unblocking.
 */
using Zorth.Client.Social.Players;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Proto;

namespace Zorth.Client.Social.Profiles;

/// <summary>A row for a player who is blocked, with a button that unblocks them.</summary>
public sealed class BlockedPlayerEntry : Behaviour
{
    [Bound] private PlayerLabel m_playerLabel = null!;
    private PlayerInfoDialogBlocksTab? m_blocksTab;
    private uint m_userID;

    public void Prepare(Friend blocked, PlayerInfoDialogBlocksTab blocksTab)
    {
        (m_blocksTab, m_userID) = (blocksTab, blocked.info.id);
        m_playerLabel.Prepare(blocked.info);
    }

    public void Clicked() => People.Show(m_userID);

    public void OnUnblockClicked()
    {
        // The id goes to the server and then straight to the tab, without waiting for a reply.
        PlayerInfoDialog.UnblockPlayer(m_userID);
        m_blocksTab?.BlockRemoved(m_userID);
    }
}
