/*
 * Fills one line of the feed from a player, a flag's team and an action, which Init receives once
 * the line exists. The prefab decides the layout: with m_action, name and action are separate
 * texts; without it, both go into the name's label.
 */
using Zorth.Client.Audio;
using Zorth.Client.Battle.Sim;
using Zorth.Client.Ui;
using Zorth.Engine;

namespace Zorth.Client.Battle.Hud;

/// <summary>A line that tells what a player did with a flag.</summary>
public sealed class FlagMessage : HUDMessage
{
    public enum Action
    {
        CAPTURED,
        RETURNED,
        PICKED,
        DROPPED,
    }

    [Bound] private Label m_player = null!;
    [Bound] private Image? m_base;
    [Bound] private TextLocalizer? m_action;
    [Bound] private string? m_wonEvent;
    [Bound] private string? m_lostEvent;

    public static string GetTextID(Action action) => action switch
    {
        Action.CAPTURED => "MT_CAPTURED_FLAG",
        Action.RETURNED => "MT_RETURNED_FLAG",
        Action.PICKED => "MT_TOOK_FLAG",
        Action.DROPPED => "MT_DROPPED_FLAG",
        _ => "",
    };

    public void Init(InstanceController.Player player, uint flagTeam, Action action)
    {
        // The sound depends on the team of the player who captured, not on who that player is.
        if (action == Action.CAPTURED)
            AudioPlayerWrapper.PostEvent(player.Team == PlayedMap.PlayerTeam ? m_wonEvent : m_lostEvent);
        var side = player.Team == PlayedMap.PlayerTeam ? FriendColor : EnemyColor;
        // The preferred player stands out in a colour of their own, whichever side they are on.
        m_player.Colour = player.ID == PlayedMap.PreferredPlayerToObserve ? PlayerColor : side;
        if (m_action == null)
        {
            // In a label with markup the name is escaped, so that characters in it aren't read as
            // tags.
            m_player.SetText(() => (m_player.Rich ? Markup.Escape(player.Name) : player.Name) + " " + Localization.Instance.Get(GetTextID(action)).ToUpperInvariant());
            return;
        }
        m_player.Text = player.Name;
        m_action.TextID = GetTextID(action);
        m_action.Text.Colour = m_player.Colour;
        // The base keeps the side's colour even for the preferred player.
        if (m_base != null)
            m_base.Colour = side;
    }
}
