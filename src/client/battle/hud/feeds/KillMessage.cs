/*
 * Fills in one line of the kill list. KillMessages adds a copy through HUDMessage.Add and calls
 * Init once; the base class then fades and destroys it.
 */
using Zorth.Client.Audio;
using Zorth.Client.Battle.SeaEffects;
using Zorth.Client.Battle.Sim;
using Zorth.Engine;
using Zorth.Rules.Tables;

namespace Zorth.Client.Battle.Hud;

/// <summary>A line that tells which player sank which, and with what weapon.</summary>
public sealed class KillMessage : HUDMessage
{
    [Bound] private Label m_killer = null!;
    [Bound] private Label m_killed = null!;
    [Bound] private ItemIconHUD m_item = null!;
    [Bound] private SceneObject m_icon = null!;
    [Bound] private string? m_ownKillEvent;

    public void Init(InstanceController.Player killed, InstanceController.Player killer, uint? weapon)
    {
        m_killer.Text = killer.Name;
        m_killed.Text = killed.Name;
        // Both names get the same colour, which stands for the killer's side: yellow for the
        // observed player, otherwise the opposite of the victim's side.
        m_killer.Colour = m_killed.Colour = killer.ID == PlayedMap.PreferredPlayerToObserve ? PlayerColor
            : killed.Team == PlayedMap.PlayerTeam ? EnemyColor : FriendColor;
        var row = weapon is { } id ? BaseItemRow.GetRow<ItemRow>(id) : null;
        m_item.Object.Active = row != null;
        m_icon.Active = row == null;
        if (row != null)
            m_item.Prepare(row.ID);
        // Goes by the player's own ID and not by the observed one, and sinking oneself stays
        // silent.
        if (killer.ID == PlayedMap.PlayerID && killed.ID != killer.ID)
            AudioPlayerWrapper.PostEvent(m_ownKillEvent);
    }
}
