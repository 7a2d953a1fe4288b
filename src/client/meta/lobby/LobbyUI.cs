/*
 * Draws the lobby from the state that the lobby controller holds and passes the player's actions
 * back to it. Enabling the screen subscribes to the controller's events, draws once and asks for a
 * lobby if there is none; from then on OnChanged leads to Prepare, which redraws the screen.
 * Prepare picks Show for an existing lobby and ShowNothing otherwise. The drop-down's options and
 * m_maps share their indices, and m_teams is indexed by team number. Leaving and disbanding go
 * through ConfirmLeaving, which takes back the readiness first.
 */
using Zorth.Client.Items;
using Zorth.Client.Startup;
using Zorth.Client.Ui;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Tables;

namespace Zorth.Client.Meta.Lobbies;

/// <summary>The lobby's screen: both teams of a custom battle, the spectators and the map. Only the host can change anything.</summary>
public sealed class LobbyUI : SingletonBehaviour<LobbyUI>
{
    [Bound] private SceneObject m_readyButton = null!;
    [Bound] private SceneObject m_notReadyButton = null!;
    [Bound] private SceneObject m_spectateButton = null!;
    [Bound] private SceneObject m_leaveButton = null!;
    [Bound] private SceneObject m_disbandButton = null!;
    [Bound] private SceneObject m_inviteButton = null!;
    [Bound] private TextLocalizer m_fluff = null!;

    /// <summary>Tells why the battle doesn't begin.</summary>
    [Bound] private TextLocalizer m_notice = null!;
    [Bound] private Label m_team1Size = null!;
    [Bound] private Label m_team2Size = null!;
    [Bound] private List<Label> m_readyCounts = [];
    [Bound] private Label m_capacityHost = null!;
    [Bound] private Label m_capacityPlayer = null!;
    [Bound] private SceneObject m_capacityPlayerRoot = null!;
    [Bound] private DropDown m_mapsDropdown = null!;
    [Bound] private Image m_picture = null!;

    /// <summary>By the number of the team; the spectators are 0.</summary>
    [Bound] private List<LobbyTeamArea> m_teams = [];

    /// <summary>
    /// The leading null stands for the random map. The indices must match those of the drop-down,
    /// because both ShowMap and MapsDropdownValueChanged translate through them.
    /// </summary>
    private readonly List<MapRow?> m_maps = [null];

    private static LobbyController? Controller => LobbyController.Instance;

    protected override void OnCreate()
    {
        base.OnCreate();
        m_maps.AddRange(StaticData.Maps.Where(map => map is { Type: MapType.Type.ARENA, LobbyOrder: not null }).OrderBy(map => map.LobbyOrder));
        m_mapsDropdown.ClearOptions();
        // A name is looked up when the option asks for it, not when the list is built.
        m_mapsDropdown.Add(m_maps.Select(map => new DropDown.Option(() => Localization.Instance.Get(map?.Name ?? "MB_CUSTOM_RANDOM_MAP"))));
    }

    protected override void OnEnable()
    {
        this.Listen(LobbyController.OnChanged, Prepare);
        this.Listen(LobbyController.OnSelfLeave, Hide);
        this.Listen(LobbyController.OnSelfRemove, OnRemoved);
        this.Listen(LobbyController.OnDisband, OnDisbanded);
        // Takes spectators into the battle without a click once it is under way. Members of teams
        // 1 and 2 don't match the pattern.
        this.Listen(LobbyController.OnBattleStatusChanged, () =>
        {
            if (Controller is { Lobby.is_game_ongoing: true, Self.team: 0 })
                Spectate();
        });
        DebugMenu.AddAction(this, "Lobby options", OpenRules, true);
        LobbyStage.Show(true);
        Prepare();
        // Matches only a controller without a lobby, not a missing controller. The screen shows
        // its empty state until OnChanged arrives.
        if (Controller is { Lobby: null })
            LobbyController.CreateLobby();
    }

    protected override void OnDisable()
    {
        DebugMenu.Remove(this);
        LobbyStage.Show(false);
        // Closing the screen means that the player isn't ready, but not if it closes because the battle begins.
        if (!AppController.IsLoadingScene && Controller is { IsReady: true } controller)
            controller.SetReady(false, false);
    }

    private static void Hide() => Controller?.ShowUI(false, false);

    private static void OnRemoved()
    {
        Hide();
        ShowMessage("MT_CUSTOM_KICK", "MI_CUSTOM_KICK", "MB_OK", null);
    }

    private static void OnDisbanded()
    {
        // Read before Hide, so that the message doesn't depend on what closing the screen does to
        // the lobby. The host gets no message about disbanding its own lobby.
        var (host, isOwn) = (Controller?.Lobby?.creator.name, Controller?.IsHost == true);
        Hide();
        if (!isOwn)
            ShowMessage("MT_CUSTOM_LOBBY_DISBANDED", "MI_CUSTOM_LOBBY_DISBANDED", "MB_OK", null, host);
    }

    /// <summary>Shows a message with a button, which closes it and then calls <paramref name="then"/>.</summary>
    private static void ShowMessage(string title, string text, string button, Action? then, params object?[] about)
    {
        var dialog = ConfirmationDialog.Create();
        dialog.SetTitle(title);
        dialog.SetText(text, about);
        dialog.SetButtonText(button);
        // The dialog is popped before the action runs, so the action can close the screen or open
        // something else.
        dialog.SetOk(() =>
        {
            dialog.Pop();
            then?.Invoke();
        });
        dialog.Show();
    }

    private void Prepare()
    {
        // A missing app controller counts as up; only an explicit false leads to the error.
        var isUp = AppController.Instance?.ServiceStatus.lobby != false;
        if (isUp && Controller is { Lobby: { } lobby } controller)
        {
            Show(lobby, controller);
            return;
        }
        ShowNothing();
        if (!isUp)
            ShowMessage("MT_ERROR", "GROUP_SERVICE_UNAVAILABLE", "MB_OK", Hide);
    }

    private void ShowNothing()
    {
        m_team1Size.Text = m_team2Size.Text = "0";
        Count(0, 0);
        m_notice.Object.Parent!.Active = m_capacityPlayerRoot.Active = m_notReadyButton.Active = m_spectateButton.Active = m_leaveButton.Active = false;
        m_readyButton.Active = m_disbandButton.Active = m_inviteButton.Active = true;
        m_capacityHost.Text = "(0/0)";
        SetEnabled(m_readyButton, false);
        SetEnabled(m_disbandButton, false);
        SetEnabled(m_inviteButton, false);
        SetEnabled(m_mapsDropdown.Object, false);
        ShowMap(null);
        foreach (var area in m_teams)
            area.Show([], false);
    }

    private static void SetEnabled(SceneObject control, bool allowed) => control.GetOrAdd<ControlGroup>().Interactable = allowed;

    private void Count(int ready, int players)
    {
        foreach (var label in m_readyCounts)
            label.Text = $"{ready} / {players}";
    }

    private void Show(Lobby lobby, LobbyController controller)
    {
        var (isHost, isReady, ongoing) = (controller.IsHost, controller.IsReady, lobby.is_game_ongoing);
        // A lookup gives an empty sequence for a team without members, so no team needs a check
        // below.
        var sides = lobby.players.ToLookup(member => member.team);
        m_team1Size.Text = $"{sides[1].Count()} / {LobbyController.TeamSize}";
        m_team2Size.Text = $"{sides[2].Count()} / {LobbyController.TeamSize}";
        var fighters = sides[1].Concat(sides[2]).ToList();
        // Players who are offline or haven't accepted the invitation don't count.
        var present = fighters.FindAll(member => member.state is LobbyMember.State.Ready or LobbyMember.State.NotReady);
        Count(present.Count(member => member.state == LobbyMember.State.Ready), present.Count);
        m_notice.TextID = ongoing ? "MI_CUSTOM_GOES_ON" : "MI_CUSTOM_ONLY_WATCHING";
        // Appears while a battle goes on, or if nobody on either team is present. With two invited
        // fighters who haven't answered, for example, present is empty and the notice shows.
        m_notice.Object.Parent!.Active = ongoing || present.Count == 0;
        var capacity = $"{lobby.players.Count}/{lobby.capacity}";
        m_capacityPlayerRoot.Active = !isHost;
        m_capacityPlayer.Text = capacity;
        m_capacityHost.Text = $"({capacity})";

        // A player without a team counts as a spectator, except for the host before the battle,
        // who then still gets the ready buttons. Once the battle goes on, a host in team 0 is a
        // spectator, too.
        var isSpectator = controller.Self is null or { team: 0 } && (ongoing || !isHost);
        m_readyButton.Active = !isReady && !isSpectator;
        m_notReadyButton.Active = isReady && !isSpectator;
        m_spectateButton.Active = isSpectator;
        SetEnabled(m_readyButton, true);
        // Before the battle the button is visible to spectators but disabled.
        SetEnabled(m_spectateButton, ongoing);
        m_inviteButton.Active = m_disbandButton.Active = isHost;
        m_leaveButton.Active = !isHost;
        SetEnabled(m_inviteButton, !controller.IsFull);
        SetEnabled(m_disbandButton, true);
        m_fluff.TextID = isHost ? "MI_CUSTOM_FLUFF_HOST" : "MI_CUSTOM_FLUFF_PLAYER";
        SetEnabled(m_mapsDropdown.Object, isHost);
        ShowMap(lobby.map_idSpecified ? lobby.map_id : null);
        // The index is the team number, so the list must start with the spectators' area. Free
        // places offer an invitation only to the host of a lobby that isn't full.
        for (var team = 0u; team < m_teams.Count; team++)
            m_teams[(int)team].Show([.. sides[team]], isHost && !controller.IsFull);
    }

    /// <summary>Shows the selected map. One that isn't on the list is shown as a random one.</summary>
    private void ShowMap(uint? id)
    {
        // A null or unknown id leaves map null, whose index in m_maps is 0, the random entry; the
        // picture then falls back to the harbour.
        var map = m_maps.Find(row => id != null && row?.ID == id);
        m_mapsDropdown.Value = m_maps.IndexOf(map);
        m_picture.Sprite = Content.Load<Sprite>(map?.LoadingScreen ?? "loading/harbour");
    }

    /// <summary>Called when the player selects a map in the list, not when the code does.</summary>
    public void MapsDropdownValueChanged(int value) => Controller?.SelectMap(m_maps[value]);

    public void SetReady(bool ready)
    {
        // The checks run in order, and the first that fails shows its message instead of calling
        // the controller. Without an inventory controller the weapon check passes, since null
        // isn't equal to false.
        if (InventoryController.Instance?.HasWeapons() == false)
            ShowMessage("MT_NO_WEAPONS", "MI_NO_ATTACK_ITEMS", "MI_SHIPYARD", () => Doors.Open("shipyard"));
        else if (Startup.ServerMaintenance.IsLockdown())
            ShowMessage("MT_LOCKDOWN_MATCHMAKING", "MI_LOCKDOWN_MATCHMAKING", "MB_BACK", null);
        else
            Controller?.SetReady(ready, true);
    }

    public void LeaveLobby() => ConfirmLeaving("MT_CUSTOM_LEAVE", "MI_CUSTOM_LEAVE", "MB_CUSTOM_LEAVE", controller => controller.LeaveLobby());

    public void DisbandLobby() => ConfirmLeaving("MT_CUSTOM_DISBAND", "MI_CUSTOM_DISBAND", "MB_CUSTOM_DISBAND", controller => controller.DisbandLobby());

    /// <summary>
    /// Asks first and acts only on the button. The controller is looked up at that moment, so
    /// nothing happens if it has gone while the question was open.
    /// </summary>
    private static void ConfirmLeaving(string title, string text, string button, Action<LobbyController> part) => ShowMessage(title, text, button, () =>
    {
        if (Controller is not { } controller)
            return;
        // First withdraws the readiness, then leaves.
        if (controller.IsReady)
            controller.SetReady(false, false, () => part(controller));
        else
            part(controller);
        Hide();
    });

    public void Spectate() => Controller?.ObserveOngoing();

    public void OpenInvite()
    {
        if (Controller is { IsHost: true, IsFull: false })
            LobbyInviteDialog.Create().Show();
    }

    public void OpenRules() => LobbyOptionsDialog.Create().Show();

    public void CloseClicked() => Hide();
}
