using System.Collections;
using System.Diagnostics;
using System.Globalization;
using Zorth.Client.Accounts;
using Zorth.Client.Audio;
using Zorth.Client.Battle.SeaEffects;
using Zorth.Client.Battle.Sim;
using Zorth.Client.Net;
using Zorth.Client.Platform;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Match;
using Zorth.Rules.Tables;

namespace Zorth.Client.Startup;

/// <summary>Covers the client from the splash to the first map, and every map load later. It lives across scenes until the map may be shown.</summary>
public sealed class LoadingScreen : SingletonBehaviour<LoadingScreen>
{
    /// <summary>A battle doesn't wait, the harbour does.</summary>
    private const double LongestWaitForLand = 4, LongestWaitForTown = 25;

    /// <summary>A server that lives but sends no map, or never lets it be shown, isn't waited for any longer.</summary>
    private const double LongestWaitForServer = 40;

    private const float RowsThatFit = 5;

    private static LoadMap? s_mapToLoad;
    private static bool s_showLoadingBar;
    private static bool s_playAudioLogo;

    [Bound] private Picture m_image = null!;
    [Bound] private TextLocalizer m_name = null!;
    [Bound] private TextLocalizer m_gameMode = null!;
    [Bound] private SceneObject m_teamInfo = null!;
    [Bound] private SceneObject m_playerTeam = null!;
    [Bound] private SceneObject m_enemyTeam = null!;
    [Bound] private SceneObject m_loadingSpinner = null!;
    [Bound] private SceneObject m_loadingBar = null!;
    [Bound] private string m_audioLogo = "";
    [Bound] private string m_friendlyLabel = "ArenaInfoFriendlyPlayerLabel";
    [Bound] private string m_enemyLabel = "ArenaInfoEnemyPlayerLabel";
    [Bound] private string m_errorTemplate = "LoadingErrorDialog";
    private LoadingErrorDialog? m_errorDialog;
    private SceneLoad? m_sceneLoadOperation;
    private DateTimeOffset m_startTime;
    private DateTimeOffset? m_endTime;
    private bool m_removeStarted;
    private double m_waitsSince;

    /// <summary>For routines that wait until the map is in sight.</summary>
    public static Wait UntilGone => Wait.Until(() => Account.Current.IsMapShown && !Instance.IsAlive());

    /// <summary>Covers the screen until the next map comes.</summary>
    [Door("loading")]
    private static void Cover() => Show(false, null, false);

    public static void Show(bool showLoadingBar, LoadMap? loadMap, bool playAudioLogo)
    {
        (s_showLoadingBar, s_mapToLoad, s_playAudioLogo) = (showLoadingBar, loadMap, playAudioLogo);
        if (Instance.IsAlive() && !Instance.m_removeStarted)
        {
            AppController.IsLoadingScene = true;
            Instance.Begin();
            return;
        }
        Remove();
        AppController.LoadScene("LoadingScene");
    }

    public static void Remove()
    {
        LoadingTips.Remove();
        if (Instance.IsAlive())
            Instance.Object.Destroy();
    }

    public float SceneLoadProgress() => m_sceneLoadOperation?.Progress ?? 0;

    /// <summary>A full-screen picture by its path, such as "loading/Splash"; null with a message if it isn't there.</summary>
    public static Texture? LoadTextureFromStreamingAssets(string path)
    {
        if (Content.Load<Texture>(path) is { } texture)
            return texture;
        Log.Error($"Failed to load loading screen '{path}'");
        return null;
    }

    protected override void OnEnable()
    {
        // Nothing below the curtain hears them.
        this.TakeKeys();
        Scenes.Loaded += OnSceneLoaded;
        Bootstrap.StatusChanged += OnStatusChanged;
        this.Listen<ShowMap>(OnShowMap);
    }

    protected override void OnDisable()
    {
        Scenes.Loaded -= OnSceneLoaded;
        Bootstrap.StatusChanged -= OnStatusChanged;
    }

    private void OnSceneLoaded(string name)
    {
        UiAtlas.Tidy();
        m_endTime = GameTime.UtcNow;
        m_waitsSince = GameTime.RealTime;
    }

    protected override void OnUpdate()
    {
        if (m_sceneLoadOperation is { HasFailed: true })
        {
            m_sceneLoadOperation = null;
            AppController.Instance!.GiveUpMap();
            return;
        }
        var waitsForServer = AppController.Instance is { AllowLoading: true, IsRebooting: false } && RealtimeConnection.Instance is { IsConnectionEstablished: true }
            && !m_removeStarted && m_sceneLoadOperation is null or { IsDone: true };
        if (!waitsForServer)
            m_waitsSince = GameTime.RealTime;
        else if (GameTime.RealTime - m_waitsSince > LongestWaitForServer)
            AppController.Instance!.GiveUpServer();
    }

    protected override void OnStart() => Begin();

    private void Begin()
    {
        Object.KeepAcrossScenes();
        m_startTime = GameTime.UtcNow;
        m_endTime = null;
        m_loadingBar.Active = s_showLoadingBar;
        m_loadingSpinner.Active = !s_showLoadingBar;
        if (s_mapToLoad is { } map)
            BeginMap(map);
        else
            m_image.Texture = LoadTextureFromStreamingAssets("loading/Splash");
        if (Bootstrap.Instance is { } bootstrap)
            OnStatusChanged(bootstrap.Status);
        if (s_playAudioLogo)
            AudioPlayerWrapper.PostEvent(m_audioLogo, Object);
    }

    private void BeginMap(LoadMap map)
    {
        if (AppController.Instance is { IsRebooting: true })
            return;
        MapRow row;
        try
        {
            PlayedMap.SetCurrentMap(map);
            row = PlayedMap.MapData!;
        }
        catch (FindSingleException)
        {
            AppController.Instance!.GiveUpMap();
            return;
        }
        if (!string.IsNullOrEmpty(row.LoadingScreen))
            m_image.Texture = LoadTextureFromStreamingAssets(row.LoadingScreen) ?? LoadTextureFromStreamingAssets("loading/Splash");
        m_name.TextID = row.Name;
        var isArena = row.Type == Data.MapType.Type.ARENA;
        var rules = map.arena_info?.arena_rules;
        m_gameMode.Object.Active = isArena && rules?.match_type == Data.MatchType.Type.EVENT;
        if (m_gameMode.Object.Active)
            m_gameMode.TextID = ArenaRulesExtensions.GetGameModeName(rules!);
        m_teamInfo.Active = isArena && !StaticData.GetConfigBoolOrDefault("HIDE_PLAYERS_FROM_LOADING_SCREEN", false);
        if (m_teamInfo.Active && map.arena_info is { } info)
            ShowTeams(info);
        Bootstrap.Instance?.ClearDisabledObjects();
        MapWorld.BuildAhead(row.FileName, SunBehindOwnSide.IsTurned);
        m_sceneLoadOperation = AppController.LoadSceneAsync(row.FileName);
    }

    private void ShowTeams(ArenaInfo info)
    {
        m_playerTeam.DestroyChildren();
        m_enemyTeam.DestroyChildren();
        var own = (int)PlayedMap.PlayerTeam;
        var enemies = info.arena_rules?.match_type == Data.MatchType.Type.FFA
            ? info.teams.Where((_, i) => i != own).SelectMany(t => t.players)
            : info.teams.ElementAtOrDefault((int)PlayedMap.EnemyTeam)?.players ?? [];
        ShowTeam(info.teams.ElementAtOrDefault(own)?.players ?? [], m_playerTeam, m_friendlyLabel);
        ShowTeam(enemies, m_enemyTeam, m_enemyLabel);
    }

    /// <summary>The best first; fleets get numbers in the order in which they appear.</summary>
    private static void ShowTeam(IEnumerable<ArenaInfo.Player> players, SceneObject parent, string template)
    {
        if (Content.Load<SceneObject>(template) is not { } label)
            return;
        var fleets = new List<uint>();
        var sorted = players.OrderByDescending(p => p.infamy).ThenByDescending(p => p.captain_level).ToList();
        // Where all fight all, the others are many.
        parent.Transform.LocalScale = new System.Numerics.Vector3(Math.Min(1, RowsThatFit / Math.Max(sorted.Count, 1)));
        foreach (var player in sorted)
        {
            if (player.fleet_idSpecified)
            {
                if (!fleets.Contains(player.fleet_id))
                    fleets.Add(player.fleet_id);
                player.fleet_id = (uint)fleets.IndexOf(player.fleet_id) + 1;
            }
            label.Copy(parent).Get<IArenaInfoPlayerLabel>()?.Init(player);
        }
    }

    private void OnStatusChanged(Bootstrap.State state)
    {
        if (state <= Bootstrap.State.DONE)
        {
            m_errorDialog?.Object.Destroy();
            m_errorDialog = null;
            return;
        }
        if (m_errorDialog == null && Content.Load<SceneObject>(m_errorTemplate) is { } template)
            m_errorDialog = template.Copy(Object).Require<LoadingErrorDialog>();
        m_errorDialog?.Prepare(state);
    }

    private void OnShowMap(ShowMap msg)
    {
        if (m_removeStarted)
            return;
        m_removeStarted = true;
        StartRoutine(FadeAway());
    }

    /// <summary>The last scene, and what building land and sky took, would stay several times as large as all that is in use; nobody sees the pause here.</summary>
    private static void TidyUp()
    {
        if (GameWindow.Current == null)
            return;
        GC.Collect(GC.MaxGeneration, GCCollectionMode.Aggressive, true, true);
        SpareMemory.GiveBack();
    }

    /// <summary>It fills the screen, and each map has one of its own.</summary>
    private static void ForgetPicture()
    {
        if (PlayedMap.MapData?.LoadingScreen is not { Length: > 0 } path)
            return;
        var picture = Content.Load<Texture>(path);
        Content.Unload<Texture>(path);
        picture?.Dispose();
    }

    private IEnumerator FadeAway()
    {
        m_endTime ??= GameTime.UtcNow;
        var invariant = CultureInfo.InvariantCulture;
        Analytics.Log("map_loaded", new Dictionary<string, string>
        {
            ["map"] = PlayedMap.MapData?.FileName ?? "",
            ["load_duration"] = (m_endTime.Value - m_startTime).TotalSeconds.ToString(invariant),
            ["duration"] = (GameTime.UtcNow - m_startTime).TotalSeconds.ToString(invariant),
        }, true);
        // The land is built beside all else; it should stand when the curtain rises.
        var latest = GameTime.RealTime + (PlayedMap.IsHub ? LongestWaitForTown : LongestWaitForLand);
        while (Scenes.FindOne<MapWorld>() is { IsReady: false } && GameTime.RealTime < latest)
            yield return null;
        TidyUp();
        for (var frame = 0; frame < 3; frame++)
            yield return null;
        var groups = new[] { Object, LoadingTips.Instance?.Object }.OfType<SceneObject>().Distinct().Select(o => o.GetOrAdd<ControlGroup>()).ToList();
        // The curtain catches clicks until it is gone: they were meant for what stood there before.
        for (var opacity = 1f; opacity > 0; opacity -= 3 * GameTime.Delta)
        {
            foreach (var group in groups)
                group.Opacity = opacity;
            yield return null;
        }
        Remove();
        ForgetPicture();
        var (took, since) = ((GameTime.UtcNow - m_startTime).TotalSeconds, (GameTime.UtcNow - Process.GetCurrentProcess().StartTime.ToUniversalTime()).TotalSeconds);
        Log.Info(FormattableString.Invariant($"{PlayedMap.MapData?.FileName} took {took:0.0} s and can be played {since:0.0} s after the program's start"));
    }
}
