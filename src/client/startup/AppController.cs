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

/// <summary>Owns what belongs to the session rather than to a scene: map loads, server changes, the session's end, reboots, pauses.</summary>
[UpdateOrder(UpdateOrders.Session)]
public sealed class AppController : SingletonPersistentBehaviour<AppController>
{
    /// <summary>A time-out this few frames after the player came back is no news for him: the game starts over in silence.</summary>
    private const int FramesOfReturn = 5;

    public static readonly ZorthEvent<LoadMap> OnLoadMapReceived = new();

    /// <summary>Tells the services whose state changed.</summary>
    public static event Action<ServiceStatus>? OnServiceStatusChanged;

    private int m_updatesSinceLastFocusEvent;

    /// <summary>The last scene that is asked for in a frame wins, so nothing else may be asked for after a reboot. The next start has a new controller.</summary>
    public bool IsRebooting { get; private set; }

    /// <summary>The first map load has begun: start-up may end.</summary>
    public bool AllowBootstrapComplete { get; private set; }

    /// <summary>A received map may be loaded now.</summary>
    public bool AllowLoading { get; set; }

    /// <summary>What ended the session; null after a time-out.</summary>
    public SessionEnded? SessionEnded { get; private set; }

    /// <summary>The server has sent the player to a map that this client can't show.</summary>
    public bool LacksMap { get; private set; }

    public ServiceStatus ServiceStatus { get; private set; } = new();

    public ABTestGroups ABTestGroups { get; private set; } = new();

    /// <summary>A reward video covers the game: the server is told of no pause.</summary>
    public bool IsAdShowing { get; set; }

    /// <summary>Time-outs in a row without a single datagram.</summary>
    public static int UdpFailure { get; private set; }

    /// <summary>True from asking for a scene until it has come.</summary>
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

    /// <summary>On whichever thread has read the clock.</summary>
    private static void OnClockJumped(long previous, long now) => Analytics.Log("clock_jump", ["previous", previous, "now", now, "offset", now - previous]);

    private static void OnSceneLoaded(string name) => IsLoadingScene = false;

    protected override void OnUpdate()
    {
        m_updatesSinceLastFocusEvent++;
        NotificationCentre.Step();
        // Nobody reads in the middle of a battle.
        if (Account.Current is { IsInHarbour: true, IsMapShown: true } && !LoadingScreen.Instance.IsAlive() && WriteErrorReporter.TakeNews())
            Content.Load<SceneObject>("DiskRefusesAlert")!.Copy().Require<AlertBox>().ShowAlert(() => { });
    }

    private void OnLoadMap(LoadMap msg)
    {
        // Whatever comes now is for the new map, which lifts this when it stands.
        RealtimeConnection.Instance!.DeferMessages = true;
        Analytics.PlayerID = msg.self_client_id;
        // The next map may know nothing of the harbour.
        if (Account.Current.IsInHarbour)
            LocalNotifications.Renew();
        StartRoutine(CoOnLoadMap(msg));
    }

    private IEnumerator CoOnLoadMap(LoadMap msg)
    {
        OnLoadMapReceived.Invoke(msg);
        yield return Wait.Until(() => AllowLoading);
        // The logo's seconds are not lost.
        if (Splashes.Animating && StaticData.Maps.FirstOrDefault(row => row.ID == msg.map_id) is { } row)
            BeginAhead(row);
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

    private static void BeginAhead(MapRow map)
    {
        Scenes.ReadAhead(map.FileName);
        MapWorld.BuildAhead(map.FileName);
        Task.Run(() => Content.Load<Texture>(map.LoadingScreen ?? "")?.BringAhead());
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

    /// <summary>A map that can't be shown is named, instead of waiting for it for ever.</summary>
    public void GiveUpMap()
    {
        RealtimeConnection.Instance!.DeferMessages = false;
        Disconnect(null, lacksMap: true);
    }

    /// <summary>The connection lives, but nothing comes of it: the player gets the same way back as after a time-out.</summary>
    public void GiveUpServer()
    {
        if (IsRebooting || DisconnectedDialog.Instance.IsAlive())
            return;
        Log.Warning("The server has sent no map for too long");
        Disconnect(null);
    }

    /// <summary>The server answers with the forum's address for this player, which then opens.</summary>
    public static void AskForForum() => RealtimeConnection.Send<GetForumLink>(null);

    /// <summary>Starts the client over from the splash.</summary>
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

    /// <summary>Who looks at another window is away: the game goes on and reminds until they are back.</summary>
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
