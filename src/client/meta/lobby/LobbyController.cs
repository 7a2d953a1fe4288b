using System.Collections;
using Zorth.Client.Accounts;
using Zorth.Client.Battle.Sim;
using Zorth.Client.Net;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Tables;
using State = Zorth.Proto.LobbyMember.State;

namespace Zorth.Client.Meta.Lobbies;

/// <summary>Keeps the lobby of the custom battle that the player has joined, and invitations to others. The player's own changes are applied at once; the server's messages may correct them.</summary>
public sealed partial class LobbyController : SingletonBehaviour<LobbyController>
{
    /// <summary>The most players in a team.</summary>
    public const int TeamSize = 5;

    /// <summary>Raised when players, their states or teams, the map or the state of the battle have changed.</summary>
    public static readonly ZorthEvent OnChanged = new();

    /// <summary>Raised when the player leaves, is removed, or the lobby is disbanded. <see cref="Lobby"/> still exists then. Not raised if the player leaves to accept another invitation.</summary>
    public static readonly ZorthEvent OnSelfLeave = new(), OnSelfRemove = new(), OnDisband = new();

    /// <summary>As the three events above, but raised when <see cref="Lobby"/> is null already.</summary>
    public static readonly ZorthEvent OnSelfLeft = new(), OnSelfRemoved = new(), OnDisbanded = new();

    public static readonly ZorthEvent OnBattleStatusChanged = new();
    public static readonly ZorthEvent OnRulesChanged = new();

    [Bound] private SceneObject m_view = null!;
    [Bound] private ControlGroup m_backButton = null!;
    [Bound] private SceneObject m_topBarIndicator = null!;
    private readonly List<ulong> m_invitations = [];
    private Action? m_runAfterReady, m_runAfterLeave, m_runAfterDisband;
    private ConfirmationDialog? m_spectateDialog;

    /// <summary>Null if the player is in no lobby.</summary>
    public Lobby? Lobby { get; private set; }

    /// <summary>Whether the lobby was opened from the battle menu. Closing it then leads back there.</summary>
    public bool LobbyOpenedFromBattleMenu { get; private set; }

    public bool IsHost => Lobby?.creator.id == PlayedMap.PlayerID;

    public bool IsFull => Lobby is { } lobby && lobby.players.Count >= lobby.capacity;

    public bool IsReady => Self?.state == State.Ready;

    /// <summary>The player's own entry.</summary>
    public LobbyMember? Self => Lobby?.players.Find(member => member.info.id == PlayedMap.PlayerID);

    public int CountWaitingInvitations => m_invitations.Count;

    public bool HasPlayer(uint id) => Lobby?.players.Exists(member => member.info.id == id) == true;

    [Door("lobby")]
    private static void Open() => Instance?.ShowUI(true, false);

    [Door("lobby-accept")]
    private static void Accept(ulong lobby) => Instance?.AcceptInvite(lobby);

    [Door("lobby-reject")]
    private static void Reject(ulong lobby) => Instance?.RejectInvite(lobby);

    [Door("lobby-invite")]
    private static void Invite(uint player) => Instance?.InvitePlayer(player);

    [Door("lobby-remove")]
    private static void Remove(uint player) => Instance?.RemovePlayer(player);

    protected override void OnStart()
    {
        ListenToServer();
        m_topBarIndicator.Active = Lobby != null;
    }

    protected override void OnDestroy()
    {
        LobbyInvites.ClearGuests();
        base.OnDestroy();
    }

    public void ShowUI(bool show, bool fromBattleMenu)
    {
        var wasFromMenu = LobbyOpenedFromBattleMenu;
        LobbyOpenedFromBattleMenu = fromBattleMenu;
        m_view.Active = show;
        if (show)
            return;
        LockBackButton(false);
        if (wasFromMenu)
            Doors.Open("battle-menu");
    }

    /// <summary>Disables the back button while the player is ready for the battle.</summary>
    private void LockBackButton(bool locked) => m_backButton.Interactable = !locked;

    /// <summary>Opens the lobby's screen as soon as the harbour is shown.</summary>
    private IEnumerator OpenView()
    {
        yield return Wait.Until(() => Account.Current.IsMapShown);
        if (Lobby != null)
            ShowUI(true, LobbyOpenedFromBattleMenu);
    }

    private void ClearLobby()
    {
        Lobby = null;
        m_topBarIndicator.Active = false;
        UpdateGuests();
    }

    private void Changed()
    {
        UpdateGuests();
        OnChanged.Invoke();
    }

    /// <summary>Tells other screens who is in the lobby, so that they can offer to invite or remove a player.</summary>
    private void UpdateGuests() => LobbyInvites.SetGuests(IsHost ? Lobby!.players.Select(member => member.info.id).ToHashSet() : null, IsFull);

    public static void CreateLobby() => RealtimeConnection.Send<LobbyCreate>(null);

    /// <param name="notify">Whether <see cref="OnChanged"/> is raised at once.</param>
    /// <param name="runAfter">Called once the server has confirmed it.</param>
    public void SetReady(bool ready, bool notify, Action? runAfter = null)
    {
        if (Lobby is not { } lobby)
            return;
        LockBackButton(ready);
        m_runAfterReady = runAfter;
        if (Self is { } me)
            me.state = ready ? State.Ready : State.NotReady;
        RealtimeConnection.Send(new LobbyReady { lobby_id = lobby.lobby_id, is_ready = ready });
        if (notify)
            Changed();
    }

    public void LeaveLobby(Action? runAfter = null)
    {
        if (Lobby is not { } lobby)
            return;
        m_runAfterLeave = runAfter;
        RealtimeConnection.Send(new LobbyLeave { lobby_id = lobby.lobby_id });
    }

    public void DisbandLobby(Action? runAfter = null)
    {
        if (Lobby is not { } lobby)
            return;
        m_runAfterDisband = runAfter;
        RealtimeConnection.Send(new LobbyDisband { lobby_id = lobby.lobby_id });
    }

    /// <param name="team">The player's team; 0 for a spectator. Null for the smaller team, or a spectator if both are full.</param>
    public void InvitePlayer(uint userId, uint? team = null)
    {
        if (Lobby is not { } lobby)
            return;
        int Size(uint side) => lobby.players.Count(member => member.team == side);
        var side = team ?? (Size(1) >= TeamSize && Size(2) >= TeamSize ? 0u : Size(1) > Size(2) ? 2u : 1u);
        lobby.players.Add(new LobbyMember { info = KnownPlayers.KnownMemberInfos.GetValueOrDefault(userId) ?? new MemberInfo { id = userId }, team = side });
        RealtimeConnection.Send(new LobbySendInvite { lobby_id = lobby.lobby_id, user_id = userId, team = side });
        UpdateGuests();
    }

    /// <summary>Joins another lobby. The player leaves the current one first, and each step waits for the server's confirmation.</summary>
    public void AcceptInvite(ulong lobbyId)
    {
        void Send() => RealtimeConnection.Send(new LobbyAccept { lobby_id = lobbyId });
        void Part()
        {
            if (IsHost)
                DisbandLobby(Send);
            else
                LeaveLobby(Send);
        }
        if (Lobby == null || Lobby.lobby_id == lobbyId)
            Send();
        else if (IsReady)
            SetReady(false, false, Part);
        else
            Part();
    }

    public void RejectInvite(ulong lobbyId)
    {
        RemoveInvitation(lobbyId);
        RealtimeConnection.Send(new LobbyLeave { lobby_id = lobbyId });
    }

    private void RemoveInvitation(ulong lobbyId)
    {
        if (m_invitations.Remove(lobbyId))
            LobbyInvites.OnRemoved.Invoke(lobbyId);
    }

    public void RemovePlayer(uint userId)
    {
        if (Lobby is not { } lobby)
            return;
        lobby.players.RemoveAll(member => member.info.id == userId);
        RealtimeConnection.Send(new LobbyRemove { lobby_id = lobby.lobby_id, user_id = userId });
        Changed();
    }

    /// <param name="map">Null for a random one.</param>
    public void SelectMap(MapRow? map)
    {
        if (Lobby is not { } lobby)
            return;
        var message = new LobbySelectMap { lobby_id = lobby.lobby_id };
        if (map == null)
            lobby.map_idSpecified = false;
        else
            lobby.map_id = message.map_id = map.ID;
        RealtimeConnection.Send(message);
        Changed();
    }

    public void SetPlayerTeam(uint id, uint team)
    {
        if (Lobby is not { } lobby || lobby.players.Count(member => member.team == team) >= TeamSize || !Move(id, team, true))
            return;
        RealtimeConnection.Send(new LobbySetPlayerTeam { lobby_id = lobby.lobby_id, user_id = id, team = team });
        Changed();
    }

    public void SwapPlayerTeams(uint id1, uint team1, uint id2, uint team2)
    {
        if (Lobby is not { } lobby || !Swap(id1, team1, id2, team2, true))
            return;
        RealtimeConnection.Send(new LobbySetPlayerTeam { lobby_id = lobby.lobby_id, user_id = id1, team = team1, user_id_2 = id2, team_2 = team2 });
        Changed();
    }

    public void ObserveOngoing()
    {
        if (Lobby is { } lobby)
            RealtimeConnection.Send(new LobbyObserveOngoing { lobby_id = lobby.lobby_id });
    }

    public void ChangeRules(Data.ArenaRules rules)
    {
        if (Lobby is not { } lobby)
            return;
        lobby.rules = rules;
        RealtimeConnection.Send(new LobbyGameMode { lobby_id = lobby.lobby_id, rules = rules });
        OnRulesChanged.Invoke();
    }

    /// <summary>Moves a player to the end of a team. False if nothing changes.</summary>
    private bool Move(uint id, uint team, bool insideTeam)
    {
        if (Find(id) is not { } member || !insideTeam && member.team == team)
            return false;
        member.team = team;
        Lobby!.players.Remove(member);
        Lobby.players.Add(member);
        return true;
    }

    private bool Swap(uint id1, uint team1, uint id2, uint team2, bool insideTeam)
    {
        if (Find(id1) is not { } one || Find(id2) is not { } two || !insideTeam && one.team == team1 && two.team == team2)
            return false;
        var players = Lobby!.players;
        var (first, second) = (players.IndexOf(one), players.IndexOf(two));
        (one.team, two.team) = (team1, team2);
        (players[first], players[second]) = (two, one);
        return true;
    }

    /// <summary>Finds a player in the lobby. If there is none, writes a warning to the log.</summary>
    private LobbyMember? Find(uint id)
    {
        var member = Lobby?.players.Find(entry => entry.info.id == id);
        if (member == null)
            Log.Warning($"Captain {id} is not in the lobby");
        return member;
    }
}
