/*
 * Shows one lobby member's state and lets the host swap it with another by dragging. Prepare
 * stores the member and derives the icons from it and the current lobby, so it has to run again
 * after a change. OnDrop changes nothing here itself; it only asks the controller to swap the
 * teams.
 */
using Zorth.Client.Battle.Sim;
using Zorth.Client.Social.Players;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Proto;

namespace Zorth.Client.Meta.Lobbies;

/// <summary>A player in the lobby of a custom battle. The host can drag one player onto another to swap them.</summary>
public sealed class LobbyPlayer : Behaviour, IDrop
{
    private const float OpacityOfInvited = 0.4f;

    /// <summary>How many different pictures there are for other players.</summary>
    private const int OtherFigures = 7;

    [Bound] private PlayerLabel m_playerLabel = null!;
    [Bound] private OnlineIndicator m_onlineIndicator = null!;
    [Bound] private SceneObject m_notReady = null!;
    [Bound] private SceneObject m_ready = null!;
    [Bound] private SceneObject m_hostIcon = null!;
    [Bound] private Draggable m_draggable = null!;
    [Bound] private Image? m_figure;
    [Bound] private Label? m_guildTag;
    private LobbyMember? m_info;

    public uint ID => m_info?.info.id ?? 0;

    public void Prepare(LobbyMember member)
    {
        m_info = member;
        m_playerLabel.Prepare(member.info);
        m_guildTag?.Text = member.info.guild_tagSpecified ? member.info.guild_tag : "";
        // The player's own picture is number 0. Others get 1 to 7 from their id, so a player looks
        // the same each time. Id 10, for example, gives 10 % 7 + 1 = 4.
        m_figure?.Sprite = Content.Load<Sprite>($"lobby/captain_{(ID == PlayedMap.PlayerID ? 0 : ID % OtherFigures + 1)}");
        var isHere = member.state is not (LobbyMember.State.Offline or LobbyMember.State.InvitePending);
        m_onlineIndicator.SetOnline(isHere, member.map_idSpecified ? member.map_id : null);
        var (isHost, isInvited) = (LobbyController.Instance?.Lobby?.creator.id == ID, member.state == LobbyMember.State.InvitePending);
        // A spectator in the ready state is shown as not ready, unless it is the host.
        m_ready.Active = member.state == LobbyMember.State.Ready && (member.team is 1 or 2 || isHost);
        m_notReady.Active = !m_ready.Active;
        m_hostIcon.Active = isHost;
        m_draggable.Enabled = LobbyController.Instance?.IsHost == true;
        // This figure may be the dragged one, if players have just been swapped.
        m_draggable.SetOpacity(isInvited ? OpacityOfInvited : 1);
    }

    public void OnClick() => People.Show(ID);

    public void OnDrop(PointerEvent e)
    {
        // Dropping a figure on itself does nothing, and neither does one without a member.
        if (Draggable.GetDragged<LobbyPlayer>(e) is { m_info: { } dragged } && m_info is { } here && dragged != here)
            LobbyController.Instance?.SwapPlayerTeams(ID, dragged.team, dragged.info.id, here.team);
    }
}
