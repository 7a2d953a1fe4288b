/*
 * Fills DebugMenu with the developers' entries and shows or hides the console. Open puts a copy of
 * the console into the scene, OnEnable adds the entries and OnDisable takes them out. The entries
 * send messages to the server, change switches and stored settings, or open panels. OnUpdate
 * watches keys and touches, gives the text field the focus and, once per map, cuts the menu down
 * for players in the control test. RunCommand and Filter handle typed text and leave notes for the
 * next OnUpdate in m_needsFocus and m_wasClosed.
 */
using System.Collections;
using Zorth.Client.Accounts;
using Zorth.Client.Audio;
using Zorth.Client.Battle.Combat;
using Zorth.Client.Battle.Sim;
using Zorth.Client.Items;
using Zorth.Client.Meta.Crews;
using Zorth.Client.Net;
using Zorth.Client.Platform;
using Zorth.Client.Social.Chats;
using Zorth.Client.Startup;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Proto;

namespace Zorth.Client.DevTools;

/// <summary>The developers' console of a game that was started with --developer. The key left of the 1 shows and hides it.</summary>
public sealed class DebugFeatures : SingletonPersistentBehaviour<DebugFeatures>
{
    private const int Fingers = 5;
    private const uint ControlTest = 12;
    /// <summary>
    /// Both the label and the key by which SetToggled finds the entry again, so the two uses must
    /// stay the same.
    /// </summary>
    private const string NoTimeout = "No timeout";

    [Bound] private SceneObject m_debugConsole = null!;
    [Bound] private SceneObject m_debugStats = null!;
    [Bound] private SceneObject m_items = null!;
    [Bound] private SceneObject m_maps = null!;
    [Bound] private SceneObject m_ships = null!;
    [Bound] private SceneObject m_accounts = null!;
    [Bound] private InputField m_command = null!;

    /// <summary>The map that was shown last. It is polled, since the console exists before the connection whose events would tell.</summary>
    private InstanceController? m_shownMap;
    /// <summary>
    /// These carry state from one update to the next: a touch that has already counted, a wish for
    /// the focus, and a closing by Filter.
    /// </summary>
    private bool m_debugConsolePressed, m_needsFocus, m_wasClosed;

    public static void Open()
    {
        var made = Content.Load<SceneObject>("devtools/DebugFeatures")!.CopyDetached("DebugFeatures");
        made.Active = true;
        Scenes.Add(made);
    }

    /// <summary>
    /// Does nothing while there is no console, so that commands and resets can call it regardless.
    /// </summary>
    public static void ShowDebugConsole(bool show) => Instance?.m_debugConsole.Active = show;

    protected override void OnEnable()
    {
        // Starts from an empty menu, so that enabling the console again doesn't double its
        // entries.
        DebugMenu.RemoveAll();
        this.Listen(DebugMenu.OnRoomWanted, () => ShowDebugConsole(false));
        DebugMenu.AddToggle(this, "Connection stats", m_debugStats.ActiveInScene, on => m_debugStats.Active = on);
        DebugMenu.AddToggle(this, NoTimeout, false, _ => RealtimeConnection.ToggleNoTimeout());
        // Each connection begins without it.
        static void Forget() => DebugMenu.SetToggled(NoTimeout, false);
        RealtimeConnection.OnSetup += Forget;
        // The event is static and would go on calling the handler if it weren't taken off.
        this.AtEnd(() => RealtimeConnection.OnSetup -= Forget);
        DebugMenu.AddAction(this, "Soft crash", () =>
        {
            Log.Error("Debug crash!");
            StartRoutine(SoftCrash());
        });
        DebugMenu.AddAction(this, "Max level crew", MaxLevelCrew);
        DebugMenu.AddAction(this, "Reset crew", () => RealtimeConnection.Send<DebugResetCrew>(null));
        DebugMenu.AddAction(this, "Reset account", ResetAccount);
        DebugMenu.AddAction(this, "Reconnect", () => StartRoutine(CleanReconnect()));
        DebugMenu.AddAction(this, "New account", () =>
        {
            // Set before the routine starts, because the reboot at its end has to find it.
            Bootstrap.ForceNewAccount = true;
            StartRoutine(CleanReconnect());
        });
        DebugMenu.AddToggle(this, "Autotarget", ZorthOptions.GetBool("controls.auto_target"), on =>
        {
            // The first assignment acts on the running game, the second keeps the choice in the
            // settings.
            Aiming.AutoTarget = on;
            ZorthPrefs.SetBool("controls.auto_target", on);
        });
        DebugMenu.AddToggle(this, "<color=#F957BC>Pink", false, on => ChatController.ChatColorCode = on ? "<color=#F957BC>" : null);
        DebugMenu.AddAction(this, "Select account", () =>
        {
            ZorthPrefs.DeleteKey("SELECTED_ACCOUNT");
            // The choice is held in the settings and also in the running Bootstrap; both are
            // emptied before the reboot.
            Bootstrap.Instance?.SelectedAccount = "";
            AppController.Instance?.Reboot();
        });
        DebugMenu.AddToggle(this, "Randomize skins", Boat.DebugRandomizeSkins, on => Boat.DebugRandomizeSkins = on);
        DebugMenu.AddToggle(this, "Shots: show", InstanceController.DbgProjectileSim, on => InstanceController.DbgProjectileSim = on);
        DebugMenu.AddAction(this, "Test notification", TestNotification);
        DebugMenu.AddAction(this, "Forget linked accounts", () =>
        {
            ClearGCToken();
            ClearGPToken();
            ClearFBToken();
        });
        DebugMenu.AddAction(this, "Skip bot battles", () => RealtimeConnection.Send<DebugSkipBotBattles>(null));
        DebugMenu.AddAction(this, "Reroll daily quests", () => RealtimeConnection.Send<DebugRerollAllDailyQuests>(null));
        DebugMenu.AddAction(this, "Complete quest", () =>
        {
            // Takes the first quest that can't be claimed yet, daily ones before the others. If
            // there is none, nothing happens.
            if (QuestsController.Dailies.Concat(QuestsController.Quests).FirstOrDefault(quest => !QuestsController.IsClaimable(quest)) is { } quest)
                QuestsController.DebugComplete(quest);
        });
        DebugMenu.AddAction(this, "Request new daily quest", () => RealtimeConnection.Send(new DebugGiveDailyQuest()));
        DebugMenu.AddAction(this, "Request new weekly quest", () => RealtimeConnection.Send(new DebugGiveWeeklyQuest()));
        DebugMenu.AddAction(this, "New GQuests", () => RealtimeConnection.Send<DebugForceQuestBoardRefresh>(null));
        DebugMenu.AddAction(this, "New gquest free boost", () => RealtimeConnection.Send<DebugResetFreeGuildQuestBoost>(null));
        AddMusic();
        AddPanel("Cheat items", () => m_items.Active = true);
        AddPanel("Map selector", () => m_maps.Active = true);
        AddPanel("Ship tree", () => m_ships.Active = true);
        AddPanel("Account list", () => m_accounts.Active = true);
        AddPanel("Replay", () => WatchReplayDialog.Create().Show());
        AddPanel("Battle TV", () => DebugBattleTVDialog.Create().Show());
        AddPanel("Cheat player data", () => CheatPlayerDataDialog.Create().ShowAlone());
        AddPanel("Set captain base xp", () => CheatPlayerBaseXPDialog.Create().ShowAlone());
    }

    /// <summary>Removes most entries for players in the test of the controls, since they could distort its result.</summary>
    private void RestrictDuringControlTest()
    {
        // Goes on only in the hub and only for a member of the test. A missing AppController gives
        // null, which counts as not being in the test.
        if (!PlayedMap.IsHub || AppController.Instance?.ABTestGroups.abtest_groups.Exists(group => group.test_id == ControlTest) != true)
            return;
        // The removed entries stay away until OnEnable fills the menu again.
        DebugMenu.RemoveAll();
        DebugMenu.AddAction(this, "Control-test switch", ChangeABTestShipAndControls);
        DebugMenu.AddAction(this, "Reset account", ResetAccount);
    }

    /// <summary>Adds entries that play the sets of battle music, their pieces and stingers, anywhere in the game.</summary>
    private void AddMusic()
    {
        // Looked up at each use instead of once, as the player may not exist when the menu is
        // filled. Without one the entries have no effect on it.
        static BeatPlayer? Player() => AudioManager.Instance?.Get<BeatPlayer>();
        foreach (var name in (string[])["Nature", "Winter", "City", "FireAsh"])
        {
            DebugMenu.AddAction(this, "Music: " + name, () =>
            {
                Player()?.Object.Find(name)?.Require<BeatConfiguration>().SelectThisConfigurationAndActivateMusicControls();
                SoundEvents.Post("music/idle");
            });
        }
        DebugMenu.AddAction(this, "Music: next piece", () => Player()?.AdvanceSync());
        DebugMenu.AddAction(this, "Music: stinger", () => Player()?.InsertStingerTest());
        DebugMenu.AddToggle(this, "Music: pieces in turn", Player()?.IsAdvancing ?? false, on =>
        {
            // AutomaticAdvance isn't told which state is wanted, so it is called only if the
            // player's state differs from the switch.
            if (Player() is { } player && player.IsAdvancing != on)
                player.AutomaticAdvance();
        });
    }

    private void AddPanel(string name, Action open) => DebugMenu.AddAction(this, name, open, true);

    /// <summary>
    /// Removes by owner, which is why the entries are added with this object as their first
    /// argument.
    /// </summary>
    protected override void OnDisable() => DebugMenu.Remove(this);

    protected override void OnUpdate()
    {
        // Waits for ShowMapReceived, then acts once for each new controller. Without the
        // comparison the menu would be rebuilt in every frame.
        if (InstanceController.Instance is { ShowMapReceived: true } map && map != m_shownMap)
        {
            m_shownMap = map;
            RestrictDuringControlTest();
        }
        // Gives the field the focus, so that the next line can be typed at once.
        if (m_needsFocus && m_debugConsole.Active)
            m_command.Activate();
        // A wish lasts for one update only. If a command such as "map" has closed the console, it
        // lapses here.
        m_needsFocus = false;
        var touches = Input.Touches.Count;
        var touched = touches == Fingers && !m_debugConsolePressed;
        // Stays set until all fingers are lifted, so one gesture counts once. With 3, 5, 4, 5 and
        // 0 touches in successive frames, only the first 5 toggles the console.
        m_debugConsolePressed = touches > 0 && (m_debugConsolePressed || touched);
        var isClosing = m_wasClosed;
        m_wasClosed = false;
        // After Filter has closed the console, input is ignored for one update. Otherwise the same
        // key press could open it again at once.
        if (isClosing || !touched && !Input.WasPressed(Key.Grave) && !Input.WasPressed(Key.Backslash))
            return;
        m_debugConsole.Active = !m_debugConsole.Active;
        // The console opens without the panels that were left open earlier.
        if (m_debugConsole.Active)
            m_items.Active = m_maps.Active = m_ships.Active = m_accounts.Active = false;
        // Only in the next frame, otherwise the field would receive the key that opened the console.
        m_needsFocus = m_debugConsole.Active;
    }

    /// <summary>Runs the typed line as a command.</summary>
    public void RunCommand(string line)
    {
        var answer = DebugCommands.Run(line);
        // The field is emptied, and the answer goes into its placeholder, where it doesn't get in
        // the way of the next line.
        m_command.Text = "";
        m_command.Placeholder?.Text = answer;
        m_needsFocus = true;
    }

    /// <summary>Shows only the entries that match the typed text. Closes the console if the text contains its key, which the text field has taken as a letter.</summary>
    public void Filter(string text)
    {
        // These are the characters of the two keys that OnUpdate listens to, so a change of keys
        // there has to be made here too.
        if (text.AsSpan().IndexOfAny('`', '\\') < 0)
        {
            DebugMenu.Filter(text.Trim());
            return;
        }
        m_command.Text = "";
        ShowDebugConsole(false);
        m_wasClosed = true;
    }

    public void CloseMaps() => m_maps.Active = false;

    private static void MaxLevelCrew()
    {
        // Set before the request, so that it already holds when the new levels arrive.
        CrewController.DebugDisableCaptainLevelPopUp = true;
        RealtimeConnection.Send(new DebugMaxCrew());
    }

    /// <summary>Schedules a notification ten seconds from now.</summary>
    public static void TestNotification() =>
        LocalNotifications.ScheduleLocalNotification(10, Localization.Instance.Get("CREDITS_NAME")!, GameTime.LocalNow.DateTime.AddSeconds(10));

    public static void ClearGCToken() => Forget("GAME_CENTER");

    public static void ClearGPToken() => Forget("GOOGLE_PLAY_GAMES");

    public static void ClearFBToken() => Forget("FACE_BOOK");

    /// <summary>
    /// Deletes both stored values of a platform: "GAME_CENTER" removes GAME_CENTER_ID and
    /// GAME_CENTER_TOKEN.
    /// </summary>
    private static void Forget(string platform)
    {
        ZorthPrefs.DeleteKey(platform + "_ID");
        ZorthPrefs.DeleteKey(platform + "_TOKEN");
    }

    /// <summary>Switches between the two combinations of ship and controls that are compared in a test.</summary>
    public static void ChangeABTestShipAndControls()
    {
        if (InventoryController.Instance is not { } inventory)
            return;
        // From ship 0 it goes to ship 5, with camera-relative steering off and the four options
        // below on. From any other ship it goes to ship 0, with all of these reversed.
        var isFirst = inventory.ActiveShip == 0;
        ZorthPrefs.SetBool("controls.camera_relative_steering", !isFirst);
        foreach (var option in (string[])["reversing_enabled", "follow_camera", "movement_indicator", "auto_select_targets"])
            ZorthPrefs.SetBool("controls." + option, isFirst);
        inventory.ChooseShip(isFirst ? 5 : 0);
    }

    /// <summary>Asks the server to delete the account, and deletes the local settings and restarts once it has done so.</summary>
    public static void ResetAccount()
    {
        ShowDebugConsole(false);
        // Removed first, so that repeated requests don't add the handler twice.
        RealtimeConnection.RemoveListener<DebugWipeAccount>(Wiped);
        RealtimeConnection.AddListener<DebugWipeAccount>(Wiped);
        // Nothing local is deleted yet. That happens in Wiped, when the server answers with a
        // message of the same type.
        RealtimeConnection.Send(new DebugWipeAccount());
    }

    private static void Wiped(DebugWipeAccount message)
    {
        // The deletion is saved before the reboot, so that the restarted game doesn't read the old
        // settings.
        ZorthPrefs.DeleteAll();
        ZorthPrefs.Save();
        RealtimeConnection.Send<Quit>(null);
        AppController.Instance?.Reboot();
    }

    /// <summary>Restarts the game once the server has confirmed all messages.</summary>
    public static IEnumerator CleanReconnect()
    {
        RealtimeConnection.Send<Quit>(null);
        // Quit is among the messages waited for, so it has to be sent before the loop. The wait
        // also ends if the connection is gone, since the pattern doesn't match null.
        while (RealtimeConnection.Instance is { RTC.Unconfirmed: > 0 })
            yield return null;
        AppController.Instance?.Reboot();
    }

    private static IEnumerator SoftCrash()
    {
        // Lets a frame pass first, so that the exception comes from the running routine and not
        // from the menu action that started it.
        yield return null;
        throw new DebugCrashException();
    }
}
