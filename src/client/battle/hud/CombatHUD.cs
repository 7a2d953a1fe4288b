/*
 * Reacts to the player's ship coming or going, to the player's death and to the phase messages of
 * the match. All of these lead to EnableControls, which decides what is visible from whether there
 * is a ship, whether another one can follow, and the rules. m_playerBoat carries the last known
 * ship from the ship events over to the phase messages. After the battle a routine waits for the
 * result, deactivates this object and adds the results to the scene as an object of their own.
 */
using System.Collections;
using System.Globalization;
using Zorth.Client.Accounts;
using Zorth.Client.Battle.Combat;
using Zorth.Client.Battle.Sim;
using Zorth.Client.Net;
using Zorth.Client.Platform;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Rules.Match;
using Zorth.Rules.Tables;
using Match = Zorth.Data.MatchType.Type;
using Phase = Zorth.Proto.ArenaState.State;

namespace Zorth.Client.Battle.Hud;

/// <summary>The root of the battle's screen. It shows and hides the parts by the phase of the match, and opens the results at the end.</summary>
public sealed class CombatHUD : SingletonBehaviour<CombatHUD>
{
    private const float LeaveDialogSeconds = 3;

    /// <summary>The controls for steering and firing, which are shown while the player's ship is afloat.</summary>
    [Bound] private SceneObject[] m_controls = [];
    [Bound] private SceneObject m_fleetCommands = null!;
    [Bound] private SceneObject m_observer = null!;
    [Bound] private SceneObject m_exitButton = null!;
    [Bound] private SceneObject m_leaveInstanceDialog = null!;
    [Bound] private SceneObject m_captureProgress = null!;
    [Bound] private string m_resultsPrefab = "ArenaResultsUI";
    private PlayerBoat? m_playerBoat;
    /// <summary>
    /// Kept so that the results are not created a second time.
    /// </summary>
    private SceneObject? m_results;

    private static Data.ArenaRules? Rules => PlayedMap.ArenaRules;

    /// <summary>Whether teams keep the points that they collect at the ring. The bar at the top then shows these instead of kills.</summary>
    public static bool CountsCapture => Rules is { retain_capture: true, break_captureSpecified: true, break_capture: false } && Rules.Capture();

    /// <summary>Whether the player gets another ship in this battle after losing one.</summary>
    private static bool CanReturn => Rules.Respawns() && (!Rules.ShipSelect() || SelectShipCombat.Instance is { } picker && picker.ShipsAvailable());

    protected override void OnStart()
    {
        // The entries are registered under this object, which is how OnDestroy removes them
        // together.
        DebugMenu.AddToggle(this, "Player Indicators", true, on => PlayerIndicators.Instance?.Object.Active = on);
        DebugMenu.AddAction(this, "Leave instance", PlayedMap.Exit);
        DebugMenu.AddAction(this, "Win!", () => Sink(player => player.Team != PlayedMap.PlayerTeam));
        DebugMenu.AddAction(this, "Lose!", () => Sink(player => player.Team == PlayedMap.PlayerTeam));
        DebugMenu.AddAction(this, "Suicide", () => Sink(player => player.ID == PlayedMap.PlayerID));
        // The progress display and the points in the top bar exclude each other: this one is shown
        // only if teams do not keep their points.
        m_captureProgress.Active = !CountsCapture;
        this.Listen(InstanceController.OnBoatAdded, OnBoatAdded);
        this.Listen(InstanceController.OnBoatRemoved, OnBoatRemoved);
        this.Listen(InstanceController.OnPlayerDeath, OnPlayerDeath);
        this.Listen<Proto.ArenaState>(OnArenaState);
    }

    protected override void OnDestroy()
    {
        base.OnDestroy();
        DebugMenu.Remove(this);
    }

    /// <summary>For developers: sinks the ships of some players.</summary>
    private static void Sink(Func<InstanceController.Player, bool> whose)
    {
        // The ships are collected into a list first, and each is then only requested to sink by a
        // message. Players without an active ship drop out in OfType.
        foreach (var ship in InstanceController.Instance?.Players.Values.Where(whose).Select(player => player.ActiveBoat).OfType<Boat>().ToList() ?? [])
            RealtimeConnection.Send(new Proto.DebugKill { ship_id = ship.ObjectId });
    }

    private void OnBoatAdded(Boat boat)
    {
        // The events come for the ships of other players too. A ship of the player that is not a
        // PlayerBoat becomes null here, which hides the controls.
        if (boat.Player.ID == PlayedMap.PlayerID)
            SetPlayerBoat(boat as PlayerBoat);
    }

    private void OnBoatRemoved(Boat boat)
    {
        if (boat.Player.ID == PlayedMap.PlayerID)
            SetPlayerBoat(null);
    }

    private void OnPlayerDeath(InstanceController.DeathReason reason, InstanceController.Player player, InstanceController.Player? killer, uint? weapon)
    {
        if (player.ID == PlayedMap.PlayerID)
            SetPlayerBoat(null);
    }

    /// <summary>Sets the player's ship, or null when it has gone, and shows or hides the controls.</summary>
    public void SetPlayerBoat(PlayerBoat? boat)
    {
        m_playerBoat = boat;
        // Without an ArenaController the battle counts as running.
        EnableControls(boat != null, ArenaController.Instance?.ArenaState ?? Phase.BATTLE);
        EnableFleetCommands(boat != null);
    }

    /// <summary>
    /// Takes the presence of a ship as enable and derives the rest. Example: in a ranked arena
    /// match without respawns or ship selection, losing the ship during BATTLE hides the controls,
    /// shows the observer part and the exit button, and can open the leave dialog later. If the
    /// player can return, the observer part and the exit button stay hidden, unless the player is
    /// an observer.
    /// </summary>
    public void EnableControls(bool enable, Phase state)
    {
        foreach (var part in m_controls)
            part.Active = enable;
        var canReturn = CanReturn;
        var observer = PlayedMap.PlayerIsObserver;
        // With ship selection a player who has run out of ships does not get the observer part,
        // only the exit button.
        ShowObserverMode(!enable && PlayedMap.MapData?.Type == Data.MapType.Type.ARENA && (observer || !canReturn && !Rules.ShipSelect()));
        ShowExitButton(!enable && (observer || !canReturn));
        // The phase is checked so that the dialog is not started before or after the fighting,
        // when the controls are hidden as well.
        if (!enable && !canReturn && !observer && state is (Phase.BATTLE or Phase.OVERTIME)
            && ArenaController.Instance is { IsTutorial: false } && Rules.MatchType() == Match.RANKED
            && StaticData.GetConfigBoolOrDefault("NEXT_BATTLE_AUTOMATIC_POPUP_ENABLED", false))
            StartRoutine(ShowExitDialog());
    }

    private IEnumerator ShowExitDialog()
    {
        // The wait can be cut short: StopAllRoutines at the end of the battle cancels a dialog
        // that has not opened yet.
        yield return Wait.Seconds(LeaveDialogSeconds);
        m_leaveInstanceDialog.Active = true;
    }

    /// <summary>Shows or hides the button for commands. It stays hidden in a free-for-all battle, where there is no team.</summary>
    public void EnableFleetCommands(bool enable) => m_fleetCommands.Active = enable && !PlayedMap.PlayerIsObserver && Rules.MatchType() != Match.FFA;

    public void ShowExitButton(bool show) => m_exitButton.Active = show;

    public void ShowObserverMode(bool show) => m_observer.Active = show;

    private void OnArenaState(Proto.ArenaState message)
    {
        switch (message.state)
        {
            case Phase.PRE_BATTLE:
                LogControlsAnalytics();
                // With no ship this may show the exit button and the observer part, so the two
                // calls that hide them must come after it.
                EnableControls(false, Phase.PRE_BATTLE);
                // Commands are available before the battle although there is no ship yet, except
                // while ships are still being selected.
                EnableFleetCommands(!Rules.ShipSelect());
                ShowExitButton(false);
                ShowObserverMode(false);
                break;
            case Phase.BATTLE or Phase.OVERTIME:
                ShowFor(message.state);
                break;
            case Phase.BATTLE_END:
                ShowFor(message.state);
                SelectShipCombat.Instance?.ActivateShipSelectionDialog(false);
                StopAllRoutines();
                break;
            case Phase.POST_BATTLE:
                ShowFor(message.state);
                // Must come before StartRoutine, or it would stop the new routine too. If the
                // message comes again during the wait, the old routine is replaced and not
                // doubled.
                StopAllRoutines();
                // GotToPostBattle deactivates this object, so a further message after that starts
                // nothing.
                if (Object.ActiveInScene)
                    StartRoutine(GotToPostBattle(0));
                break;
        }
    }

    private void ShowFor(Phase state)
    {
        EnableControls(m_playerBoat != null, state);
        EnableFleetCommands(m_playerBoat != null);
    }

    private IEnumerator GotToPostBattle(float delay)
    {
        yield return Wait.Seconds(delay);
        // The phase message can arrive before the result does, so the routine keeps checking. It
        // also holds back while the account is queueing.
        while (ArenaController.Instance?.ArenaResult == null || Account.Current.IsQueueing)
            yield return null;
        ShowObserverMode(false);
        Object.Active = false;
        // The battle's screen is already hidden here, so it stays hidden even if the results exist
        // or their prefab can't be loaded.
        if (m_results != null || ResourcesCache.Load<SceneObject>(m_resultsPrefab) is not { } template)
            yield break;
        m_results = template.CopyDetached();
        m_results.Active = true;
        Scenes.Add(m_results);
    }

    private static void LogControlsAnalytics()
    {
        // Starts from the player's boolean options. The indexer below adds the captain's values,
        // and would overwrite an option of the same name.
        var facts = ZorthOptions.GetBoolKeys().ToDictionary(key => key, key => ZorthOptions.GetBool(key).ToString());
        facts["captain_level"] = Captain.Level.ToString(CultureInfo.InvariantCulture);
        facts["infamy"] = Captain.Infamy?.ToString(CultureInfo.InvariantCulture) ?? "";
        Analytics.Log("battle_start_controls", facts, true);
    }
}
