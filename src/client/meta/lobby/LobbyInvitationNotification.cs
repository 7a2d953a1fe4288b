/*
 * Keeps one bubble for the invitation received last and a separate count of those waiting.
 * LobbyController owns the list and raises the events; this class remembers only the lobby now
 * shown. Accept and Reject pass that id back to the controller and hide the bubble.
 */
using Zorth.Client.Accounts;
using Zorth.Client.Social.Chats;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Proto;

namespace Zorth.Client.Meta.Lobbies;

/// <summary>Shows an invitation to a custom battle above the chat's newest message, and the number of all invitations.</summary>
public sealed class LobbyInvitationNotification : Behaviour
{
    [Bound] private CountBubble m_lobbyInvitationCount = null!;
    [Bound] private SceneObject m_lobbyInvitationBubble = null!;
    [Bound] private TextLocalizer m_text = null!;
    [Bound] private CaptainIcon m_portrait = null!;
    private ulong? m_currentShowingLobby;

    protected override void OnStart()
    {
        this.Listen(LobbyInvites.OnReceived, Show);
        this.Listen(LobbyInvites.OnRemoved, lobby =>
        {
            Count();
            // Another invitation may have been removed, in which case the bubble stays.
            if (m_currentShowingLobby == lobby)
                Hide();
        });
        this.Listen(ChatUI.OnOpenChat, Hide);
        Count();
    }

    /// <summary>
    /// A single invitation gives 0, since the bubble already shows it; three give 3.
    /// </summary>
    private void Count() => m_lobbyInvitationCount.Count = LobbyController.Instance is { CountWaitingInvitations: > 1 and var count } ? count : 0;

    private void Show(LobbyInvite invite)
    {
        Count();
        // With a chat tab selected the invitation is only counted.
        if (ChatUI.Instance is { SelectedTab: not null })
            return;
        m_text.SetArguments(invite.sender.name);
        m_portrait.Prepare(invite.sender.badge);
        m_currentShowingLobby = invite.lobby_id;
        m_lobbyInvitationBubble.Active = true;
    }

    private void Hide()
    {
        m_currentShowingLobby = null;
        m_lobbyInvitationBubble.Active = false;
    }

    public void Accept()
    {
        if (m_currentShowingLobby is { } lobby)
            LobbyController.Instance?.AcceptInvite(lobby);
        Hide();
    }

    public void Reject()
    {
        // RejectInvite removes the invitation at once, so the OnRemoved listener may already have
        // hidden the bubble; hiding it again changes nothing.
        if (m_currentShowingLobby is { } lobby)
            LobbyController.Instance?.RejectInvite(lobby);
        Hide();
    }
}
