using System.Collections;
using System.Net;
using Zorth.Client.Accounts;
using Zorth.Client.Audio;
using Zorth.Client.Battle.Sim;
using Zorth.Client.Net;
using Zorth.Client.Platform;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Net;
using Zorth.Rules.Tables;

namespace Zorth.Client.Startup;

/// <summary>Handles what concerns the whole session and not one scene: map loads, changes of the server, the session's end, restarts of the game, pauses.</summary>
[UpdateOrder(UpdateOrders.Session)]
public sealed class AppController : SingletonPersistentBehaviour<AppController>
{
    /// <summary>If the connection times out within so many frames after the player returned to the window, the game restarts without a dialog.</summary>
    private const int FramesOfReturn = 5;

    public static readonly ZorthEvent<LoadMap> OnLoadMapReceived = new();

    /// <summary>Raised with a message that has only those services set whose state changed.</summary>
    public static event Action<ServiceStatus>? OnServiceStatusChanged;

    private int m_updatesSinceLastFocusEvent;

    /// <summary>Whether the game is restarting. Then no other scene may be loaded: of several in one frame only the last is.</summary>
    public bool IsRebooting { get; private set; }

    /// <summary>Whether the first map load has begun, so that start-up may end.</summary>
    public bool AllowBootstrapComplete { get; private set; }

    /// <summary>Whether a map that the server sends may be loaded already. Start-up sets it once the tables are read.</summary>
    public bool AllowLoading { get; set; }

    /// <summary>The server's reason for ending the session; null after a time-out.</summary>
    public SessionEnded? SessionEnded { get; private set; }

    /// <summary>Whether the session ended because the server sent the player to a map that this client doesn't have.</summary>
    public bool LacksMap { get; private set; }

    public ServiceStatus ServiceStatus { get; private set; } = new();

    public ABTestGroups ABTestGroups { get; private set; } = new();

    /// <summary>Whether a reward video covers the game. Then the server isn't told of pauses.</summary>
    public bool IsAdShowing { get; set; }

    /// <summary>How many times in a row the connection timed out without a single datagram received.</summary>
    public static int UdpFailure { get; private set; }

    /// <summary>Whether a scene has been asked for and isn't loaded yet.</summary>
    public static bool IsLoadingScene { get; set; }

    public static void LoadScene(string sceneName)
    {
        IsLoadingScene = true;
        Scenes.Load(sceneName);
    }

    public static SceneLoad LoadSceneAsync(string sceneName)
    {
        IsLoadingScene = true;
        return Scenes.LoadInBackground(sceneName);
    }

    protected override void OnStart()
    {
        LocalNotifications.CreateChannel();
        Scenes.Loaded += OnSceneLoaded;
        this.Listen<LoadMap>(OnLoadMap);
        this.Listen<ChangeServer>(OnChangeServer);
        this.Listen<SessionEnded>(OnSessionEnded);
        this.Listen<ServiceStatus>(OnServiceStatus);
        this.Listen<ABTestGroups>(OnABTestGroups);
        this.Listen<Proto.ServerMaintenance>(ServerMaintenance.Show);
        // Opens web addresses only, whatever the server says.
        this.Listen<ForumLink>(msg => Device.OpenLink(msg.url));
        RealtimeConnection.Instance!.ConnectionTimeout += Timeout;
        RealtimeConnection.RebootWanted += Reboot;
        BootTime.Jumped += OnClockJumped;
    }

    protected override void OnDestroy()
    {
        base.OnDestroy();
        Scenes.Loaded -= OnSceneLoaded;
        RealtimeConnection.RebootWanted -= Reboot;
        BootTime.Jumped -= OnClockJumped;
    }

    /// <summary>Called on whichever thread has read the clock.</summary>
    private static void OnClockJumped(long previous, long now) => Analytics.Log("clock_jump", ["previous", previous, "now", now, "offset", now - previous]);

    private static void OnSceneLoaded(string name) => IsLoadingScene = false;

    protected override void OnUpdate()
    {
        m_updatesSinceLastFocusEvent++;
        NotificationCentre.Step();
        // Not in the middle of a battle: nobody would read it.
        if (Account.Current is { IsInHarbour: true, IsMapShown: true } && !LoadingScreen.Instance.IsAlive() && WriteErrorReporter.TakeNewFailure())
            Content.Load<SceneObject>("DiskRefusesAlert")!.Copy().Require<AlertBox>().ShowAlert(() => { });
    }

    private void OnLoadMap(LoadMap msg)
    {
        // All later messages are for the new map, which ends this when it is loaded.
        RealtimeConnection.Instance!.DeferMessages = true;
        Analytics.PlayerID = msg.self_client_id;
        // The next map may lack the controllers that know the reminders.
        if (Account.Current.IsInHarbour)
            LocalNotifications.Renew();
        StartRoutine(CoOnLoadMap(msg));
    }

    private IEnumerator CoOnLoadMap(LoadMap msg)
    {
        OnLoadMapReceived.Invoke(msg);
        yield return Wait.Until(() => AllowLoading);
        // Uses the time while the logo is shown.
        if (Splashes.Animating && StaticData.Maps.FirstOrDefault(row => row.ID == msg.map_id) is { } row)
            PreloadMap(row);
        yield return Wait.Until(() => !Splashes.Animating);
        if (IsRebooting)
            yield break;
        if (PlayedMap.CurrentMap == null)
        {
            var rows = StaticData.Maps.Where(r => r.ID == msg.map_id).ToList();
            if (rows.Count != 1)
            {
                Log.Error($"The server named map {msg.map_id}, of which there are {rows.Count}");
                GiveUpMap();
                yield break;
            }
            if (rows[0].FileName == Scenes.ActiveName)
            {
                PlayedMap.SetCurrentMap(msg);
                AllowBootstrapComplete = true;
                yield break;
            }
        }
        Bootstrap.Instance?.ClearDisabledObjects();
        LoadingScreen.Show(!AllowBootstrapComplete, msg, false);
        AllowBootstrapComplete = true;
    }

    private static void PreloadMap(MapRow map)
    {
        Scenes.ReadAhead(map.FileName);
        MapWorld.BuildAhead(map.FileName);
        Task.Run(() => Content.Load<Texture>(map.LoadingScreen ?? "")?.UploadAhead());
    }

    private void OnChangeServer(ChangeServer msg) =>
        RealtimeConnection.Instance!.Connect(msg.session_id, msg.client_secret!, msg.server_secret!,
            new IPEndPoint(new IPAddress(msg.server_ip), (int)msg.server_port), Bootstrap.ProtocolVersion, true);

    private void OnSessionEnded(SessionEnded msg)
    {
        if (IsRebooting)
            return;
        switch (msg.reason)
        {
            case SessionEnded.Reason.SHUTDOWN or SessionEnded.Reason.KICK:
                Disconnect(msg);
                break;
            case SessionEnded.Reason.RECONNECT:
                Reboot();
                break;
        }
    }

    private void Timeout(bool hasReceivedUdpPackets)
    {
        if (IsRebooting || DisconnectedDialog.Instance.IsAlive())
            return;
        if (m_updatesSinceLastFocusEvent < FramesOfReturn)
        {
            Reboot();
            return;
        }
        UdpFailure = hasReceivedUdpPackets ? 0 : UdpFailure + 1;
        Disconnect(null);
    }

    private void Disconnect(SessionEnded? reason, bool lacksMap = false)
    {
        (SessionEnded, LacksMap) = (reason, lacksMap);
        LoadScene("Disconnected");
    }

    /// <summary>Shows the player that the client lacks the map, instead of waiting for it for ever.</summary>
    public void GiveUpMap()
    {
        RealtimeConnection.Instance!.DeferMessages = false;
        Disconnect(null, lacksMap: true);
    }

    /// <summary>Shows the same dialog as after a time-out, when the server answers but sends no map.</summary>
    public void GiveUpServer()
    {
        if (IsRebooting || DisconnectedDialog.Instance.IsAlive())
            return;
        Log.Warning("The server has sent no map for too long");
        Disconnect(null);
    }

    /// <summary>Asks the server for the address of the forum for this player, and opens it once it has come.</summary>
    public static void AskForForum() => RealtimeConnection.Send<GetForumLink>(null);

    /// <summary>Restarts the game from the splash screen.</summary>
    public void Reboot()
    {
        IsRebooting = true;
        AudioManager.Instance?.Get<BeatPlayer>()?.StopMusic();
        LoadScene("RebootTrampoline");
    }

    protected override void OnPause(bool paused)
    {
        Log.Info($"Application Paused : {paused}");
        m_updatesSinceLastFocusEvent = 0;
        if (!IsAdShowing)
            RealtimeConnection.Send(new AppFocus { state = paused ? AppFocus.State.BACKGROUND : AppFocus.State.FOREGROUND });
        if (!paused)
        {
            LocalNotifications.CancelAll();
            return;
        }
        RealtimeConnection.Send<CancelMatchmaking>(null);
        ScheduleNotifications();
    }

    /// <summary>While another window has the focus, reminders are scheduled, as if the game had ended.</summary>
    protected override void OnFocus(bool focused)
    {
        m_updatesSinceLastFocusEvent = 0;
        if (focused)
            LocalNotifications.CancelAll();
        else
            ScheduleNotifications();
    }

    protected override void OnQuit()
    {
        ScheduleNotifications();
        RealtimeConnection.Send<Quit>(null);
    }

    private static void ScheduleNotifications()
    {
        if (Account.Current.IsMapShown)
            LocalNotifications.ScheduleAll();
    }

    private void OnServiceStatus(ServiceStatus msg)
    {
        var (old, changed) = (ServiceStatus, new ServiceStatus());
        if (msg.matchmaking != old.matchmaking)
            changed.matchmaking = msg.matchmaking;
        if (msg.friends != old.friends)
            changed.friends = msg.friends;
        if (msg.guilds != old.guilds)
            changed.guilds = msg.guilds;
        if (msg.globalchat != old.globalchat)
            changed.globalchat = msg.globalchat;
        if (msg.vipchat != old.vipchat)
            changed.vipchat = msg.vipchat;
        if (msg.leaderboards != old.leaderboards)
            changed.leaderboards = msg.leaderboards;
        if (msg.lobby != old.lobby)
            changed.lobby = msg.lobby;
        ServiceStatus = msg;
        OnServiceStatusChanged?.Invoke(changed);
    }

    private void OnABTestGroups(ABTestGroups msg) => Analytics.ABTestGroups = ABTestGroups = msg;
}
