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

/// <summary>The custom battle that the player is in, and the invitations to others. What the player changes is shown at once; the server's word comes later and counts.</summary>
public sealed partial class LobbyController : SingletonBehaviour<LobbyController>
{
    /// <summary>Most captains of a side.</summary>
    public const int TeamSize = 5;

    /// <summary>Captains, their states and sides, the map, or whether a battle runs.</summary>
    public static readonly ZorthEvent OnChanged = new();

    /// <summary>The player goes: raised while the lobby is still there. None of the three comes before an invitation that the player has accepted.</summary>
    public static readonly ZorthEvent OnSelfLeave = new(), OnSelfRemove = new(), OnDisband = new();

    /// <summary>The same, when the lobby is gone.</summary>
    public static readonly ZorthEvent OnSelfLeft = new(), OnSelfRemoved = new(), OnDisbanded = new();

    public static readonly ZorthEvent OnBattleStatusChanged = new();
    public static readonly ZorthEvent OnRulesChanged = new();

    [Bound] private SceneObject m_view = null!;
    [Bound] private ControlGroup m_backButton = null!;
    [Bound] private SceneObject m_topBarIndicator = null!;
    private readonly List<ulong> m_invitations = [];
    private Action? m_runAfterReady, m_runAfterLeave, m_runAfterDisband;
    private ConfirmationDialog? m_spectateDialog;

    /// <summary>Null while the player is in none.</summary>
    public Lobby? Lobby { get; private set; }

    /// <summary>Closing the view leads back to the menu then.</summary>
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
        Lock(false);
        if (wasFromMenu)
            Doors.Open("battle-menu");
    }

    /// <summary>Who is ready doesn't walk away.</summary>
    private void Lock(bool locked) => m_backButton.Interactable = !locked;

    /// <summary>The lobby's view opens as soon as the harbour can be seen.</summary>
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
        TellGuests();
    }

    private void Changed()
    {
        TellGuests();
        OnChanged.Invoke();
    }

    /// <summary>Others offer to invite a captain, or to take one out, by this.</summary>
    private void TellGuests() => LobbyInvites.SetGuests(IsHost ? Lobby!.players.Select(member => member.info.id).ToHashSet() : null, IsFull);

    public static void CreateLobby() => RealtimeConnection.Send<LobbyCreate>(null);

    /// <param name="notify">Whether <see cref="OnChanged"/> is raised at once.</param>
    /// <param name="runAfter">What waits for the server's word.</param>
    public void SetReady(bool ready, bool notify, Action? runAfter = null)
    {
        if (Lobby is not { } lobby)
            return;
        Lock(ready);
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

    /// <param name="team">Null: the smaller side, and who fits in neither watches.</param>
    public void InvitePlayer(uint userId, uint? team = null)
    {
        if (Lobby is not { } lobby)
            return;
        int Size(uint side) => lobby.players.Count(member => member.team == side);
        var side = team ?? (Size(1) >= TeamSize && Size(2) >= TeamSize ? 0u : Size(1) > Size(2) ? 2u : 1u);
        lobby.players.Add(new LobbyMember { info = KnownPlayers.KnownMemberInfos.GetValueOrDefault(userId) ?? new MemberInfo { id = userId }, team = side });
        RealtimeConnection.Send(new LobbySendInvite { lobby_id = lobby.lobby_id, user_id = userId, team = side });
        TellGuests();
    }

    /// <summary>Leaves the own lobby first, step by step as the server confirms each.</summary>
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
        Withdraw(lobbyId);
        RealtimeConnection.Send(new LobbyLeave { lobby_id = lobbyId });
    }

    private void Withdraw(ulong lobbyId)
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

    /// <param name="map">Null for any.</param>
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

    /// <summary>Who is moved comes last in the list. False if nothing changes.</summary>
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

    /// <summary>A captain of the lobby; one who isn't there is logged.</summary>
    private LobbyMember? Find(uint id)
    {
        var member = Lobby?.players.Find(entry => entry.info.id == id);
        if (member == null)
            Log.Warning($"Captain {id} is not in the lobby");
        return member;
    }
}
