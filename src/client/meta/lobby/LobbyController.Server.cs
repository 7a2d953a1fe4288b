/*
 * Applies the server's lobby messages to the shared Lobby object and tells the rest of the client
 * through events. ListenToServer, called from OnStart, binds each message type to its handler.
 * Most handlers first check the lobby id, then change the state, then call Changed, which updates
 * the guests and raises OnChanged. Actions that wait for a confirmation, such as leaving one lobby
 * before accepting another, are stored by the public methods and started here through Run.
 */
using Zorth.Client.Accounts;
using Zorth.Client.Battle.Sim;
using Zorth.Client.Net;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Proto;
using State = Zorth.Proto.LobbyMember.State;

namespace Zorth.Client.Meta.Lobbies;

/// <summary>The part that handles the server's messages about the lobby.</summary>
public sealed partial class LobbyController
{
    private void ListenToServer()
    {
        this.Listen<Lobby>(OnLobby);
        this.Listen<LobbyInvite>(OnInvite);
        this.Listen<LobbyAccept>(OnAccept);
        this.Listen<LobbyLeave>(OnLeave);
        this.Listen<LobbyRemove>(OnRemove);
        this.Listen<LobbyOnline>(OnOnline);
        this.Listen<LobbyReady>(OnReady);
        this.Listen<LobbySelectMap>(OnSelectMap);
        this.Listen<LobbySetPlayerTeam>(OnSetPlayerTeam);
        this.Listen<LobbyDisband>(OnDisbanding);
        this.Listen<LobbyOngoingStatus>(OnOngoing);
        this.Listen<LobbyPlayerState>(message =>
        {
            // The id is checked first, because Find searches only the current lobby. Just the info
            // is replaced; team and ready state belong to the member entry and stay.
            if (IsCurrent(message.lobby_id, message) && Find(message.member.info.id) is { } member)
                member.info = message.member.info;
        });
        this.Listen<LobbyGameMode>(message =>
        {
            if (!IsCurrent(message.lobby_id, message))
                return;
            Lobby!.rules = message.rules;
            OnRulesChanged.Invoke();
        });
    }

    /// <summary>
    /// For messages that make sense only for the joined lobby; a mismatch is logged as an error.
    /// OnInvite, OnLeave and OnRemove compare ids themselves, since for them another id can concern
    /// a waiting invitation.
    /// </summary>
    private bool IsCurrent(ulong id, object message)
    {
        if (Lobby?.lobby_id == id)
            return true;
        Log.Error(message.GetType().FullName + (Lobby == null ? " received without lobby state" : " received with wrong lobby id"));
        return false;
    }

    private static bool IsSelf(uint id) => id == PlayedMap.PlayerID;

    private void OnLobby(Lobby message)
    {
        // Must be set before Changed, which works out the guests from it. The view opens later, as
        // OpenView waits for the map and checks again that a lobby exists.
        Lobby = message;
        m_topBarIndicator.Active = true;
        Changed();
        StartRoutine(OpenView());
        RemoveInvitation(message.lobby_id);
    }

    private void OnInvite(LobbyInvite message)
    {
        // For the joined lobby the invitee becomes a member entry. For another lobby the message
        // matters only if it invites this player.
        if (Lobby?.lobby_id == message.lobby_id)
        {
            AddOrReplace(message.invitee);
            Changed();
        }
        else if (IsSelf(message.invitee.info.id))
        {
            // Added before the event is raised, because the notification reads the number of
            // invitations when it handles OnReceived.
            m_invitations.Add(message.lobby_id);
            LobbyInvites.OnReceived.Invoke(message);
        }
    }

    /// <summary>Adds a member, or replaces their data.</summary>
    private void AddOrReplace(LobbyMember member)
    {
        // InvitePlayer has already added an entry for someone invited from here. Without the
        // removal that player would be listed and counted twice. The new entry goes to the end of
        // the list.
        Lobby!.players.RemoveAll(entry => entry.info.id == member.info.id);
        Lobby.players.Add(member);
    }

    private void OnAccept(LobbyAccept message)
    {
        if (!IsCurrent(message.lobby_id, message))
            return;
        AddOrReplace(message.player);
        if (IsSelf(message.player.info.id))
            m_invitations.Remove(message.lobby_id);
        Changed();
    }

    private void OnLeave(LobbyLeave message)
    {
        if (Lobby?.lobby_id != message.lobby_id)
        {
            // A leave message for another lobby withdraws the player's invitation to it, if there
            // is one.
            if (IsSelf(message.user_id))
                RemoveInvitation(message.lobby_id);
            return;
        }
        Lobby.players.RemoveAll(member => member.info.id == message.user_id);
        if (IsSelf(message.user_id))
        {
            // Checked before Run empties the field. A waiting action means that the player goes on
            // to something else, so listeners are not told of a plain departure.
            if (m_runAfterLeave == null)
                OnSelfLeave.Invoke();
            ClearLobby();
            OnSelfLeft.Invoke();
        }
        else
        {
            Changed();
        }
        Run(ref m_runAfterLeave);
    }

    private static void Run(ref Action? waiting)
    {
        // The field is emptied before the call, so the action runs once, and a new action that it
        // stores in the same field is not wiped out afterwards.
        var action = waiting;
        waiting = null;
        action?.Invoke();
    }

    private void OnRemove(LobbyRemove message)
    {
        if (Lobby?.lobby_id != message.lobby_id)
        {
            if (IsSelf(message.user_id))
                RemoveInvitation(message.lobby_id);
            return;
        }
        // After RemovePlayer the entry is gone already; RemoveAll then simply finds nothing.
        Lobby.players.RemoveAll(member => member.info.id == message.user_id);
        if (!IsSelf(message.user_id))
        {
            Changed();
            return;
        }
        OnSelfRemove.Invoke();
        ClearLobby();
        OnSelfRemoved.Invoke();
    }

    private void OnOnline(LobbyOnline message)
    {
        if (!IsCurrent(message.lobby_id, message) || Find(message.user_id) is not { } member)
            return;
        // A member who comes back online starts as not ready, whatever the state was before.
        member.state = message.is_online ? State.NotReady : State.Offline;
        (member.map_id, member.map_idSpecified) = (message.map_id, message.map_idSpecified);
        // A frame in the message is stored whoever it is about. Without one, only the creator
        // coming online clears the expiry; news of other members leaves it alone.
        if (message.lobby_expire_frameSpecified)
            Lobby!.expire_frame = message.lobby_expire_frame;
        else if (message.is_online && message.user_id == Lobby!.creator.id)
            Lobby.expire_frameSpecified = false;
        Changed();
    }

    private void OnReady(LobbyReady message)
    {
        if (!IsCurrent(message.lobby_id, message) || Find(message.user_id) is not { } member)
            return;
        var before = member.state;
        member.state = message.is_ready ? State.Ready : State.NotReady;
        if (IsSelf(message.user_id))
        {
            LockBackButton(message.is_ready);
            // A waiting action replaces the notification. When a ready player accepts another
            // invitation, this is where leaving or disbanding the old lobby begins.
            if (m_runAfterReady != null)
            {
                Run(ref m_runAfterReady);
                return;
            }
        }
        // SetReady has usually set the player's own state already, so its confirmation raises no
        // second event.
        if (member.state != before)
            Changed();
    }

    private void OnSelectMap(LobbySelectMap message)
    {
        // The host's choice was stored by SelectMap before it was sent; a late message could
        // otherwise put back an older one.
        if (!IsCurrent(message.lobby_id, message) || IsHost)
            return;
        (Lobby!.map_id, Lobby.map_idSpecified) = (message.map_id, message.map_idSpecified);
        Changed();
    }

    private void OnSetPlayerTeam(LobbySetPlayerTeam message)
    {
        if (!IsCurrent(message.lobby_id, message) || IsHost)
            return;
        // A second user means a swap, otherwise a single move. With false as the last argument, a
        // player already in the given team is left in place: moving someone from team 1 to team 1
        // returns false and raises nothing.
        if (message.user_id_2Specified ? Swap(message.user_id, message.team, message.user_id_2, message.team_2, false) : Move(message.user_id, message.team, false))
            Changed();
    }

    private void OnDisbanding(LobbyDisband message)
    {
        if (!IsCurrent(message.lobby_id, message))
            return;
        if (m_runAfterDisband == null)
            OnDisband.Invoke();
        ClearLobby();
        OnDisbanded.Invoke();
        Run(ref m_runAfterDisband);
    }

    private void OnOngoing(LobbyOngoingStatus message)
    {
        if (!IsCurrent(message.lobby_id, message))
            return;
        if (Lobby!.is_game_ongoing != message.is_game_ongoing)
        {
            Lobby.is_game_ongoing = message.is_game_ongoing;
            Changed();
            OnBattleStatusChanged.Invoke();
        }
        // Tested outside the change check, so a repeated message can still bring up the offer once
        // the view is hidden. The field keeps a second dialog from being opened.
        if (message.is_game_ongoing && !m_view.Active && m_spectateDialog == null)
            OfferToSpectate();
        else if (!message.is_game_ongoing && m_spectateDialog != null)
            CloseOffer();
    }

    private void OfferToSpectate()
    {
        var dialog = m_spectateDialog = ConfirmationDialog.Create();
        dialog.SetTitle("MT_CUSTOM_STARTED");
        dialog.SetText("MI_CUSTOM_STARTED", Lobby!.creator.name);
        dialog.SetButtonText("MB_CUSTOM_JOIN");
        dialog.SetOk(() =>
        {
            CloseOffer();
            ObserveOngoing();
        });
        dialog.SetClose(CloseOffer);
        dialog.ShowInTurn();
    }

    private void CloseOffer()
    {
        var dialog = m_spectateDialog;
        // Emptied before Pop, so a nested call finds null and does nothing.
        m_spectateDialog = null;
        dialog?.Pop();
    }
}
