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

/// <summary>Covers the game from the splash screen until the first map is shown, and again while each later map is loaded. It survives the change of the scene.</summary>
public sealed class LoadingScreen : SingletonBehaviour<LoadingScreen>
{
    /// <summary>Seconds for which the screen stays until the land is built: few for a battle, which begins without the player, more for the harbour.</summary>
    private const double LongestWaitForBattle = 4, LongestWaitForHarbour = 25;

    /// <summary>Seconds after which the player is told that the server sends no map, or doesn't let it be shown.</summary>
    private const double LongestWaitForServer = 40;

    private const float MaxRows = 5;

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

    /// <summary>Waits until the map is shown and this screen is gone.</summary>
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

    /// <summary>Loads a full-screen picture by its path, such as "loading/Splash"; null if there is none.</summary>
    public static Texture? LoadTextureFromStreamingAssets(string path)
    {
        if (Content.Load<Texture>(path) is { } texture)
            return texture;
        Log.Error($"Failed to load loading screen '{path}'");
        return null;
    }

    protected override void OnEnable()
    {
        // So that no screen below this one gets them.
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

    /// <summary>Lists a team's players, the best first. Fleets get numbers in the order in which they appear.</summary>
    private static void ShowTeam(IEnumerable<ArenaInfo.Player> players, SceneObject parent, string template)
    {
        if (Content.Load<SceneObject>(template) is not { } label)
            return;
        var fleets = new List<uint>();
        var sorted = players.OrderByDescending(p => p.infamy).ThenByDescending(p => p.captain_level).ToList();
        // In a free-for-all there are more opponents than rows.
        parent.Transform.LocalScale = new System.Numerics.Vector3(Math.Min(1, MaxRows / Math.Max(sorted.Count, 1)));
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

    /// <summary>Gives memory back to the system: that of the last scene and of building the land is several times what is in use. Here nobody notices the pause.</summary>
    private static void FreeMemory()
    {
        if (GameWindow.Current == null)
            return;
        GC.Collect(GC.MaxGeneration, GCCollectionMode.Aggressive, true, true);
        SpareMemory.Release();
    }

    /// <summary>Unloads the map's loading picture, which is as large as the screen.</summary>
    private static void UnloadPicture()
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
        // The land is built in the background and should be complete when the map is shown.
        var latest = GameTime.RealTime + (PlayedMap.IsHub ? LongestWaitForHarbour : LongestWaitForBattle);
        while (Scenes.FindOne<MapWorld>() is { IsReady: false } && GameTime.RealTime < latest)
            yield return null;
        FreeMemory();
        for (var frame = 0; frame < 3; frame++)
            yield return null;
        var groups = new[] { Object, LoadingTips.Instance?.Object }.OfType<SceneObject>().Distinct().Select(o => o.GetOrAdd<ControlGroup>()).ToList();
        // Until it is gone this screen catches clicks, which were meant for what it showed.
        for (var opacity = 1f; opacity > 0; opacity -= 3 * GameTime.Delta)
        {
            foreach (var group in groups)
                group.Opacity = opacity;
            yield return null;
        }
        Remove();
        UnloadPicture();
        var (took, since) = ((GameTime.UtcNow - m_startTime).TotalSeconds, (GameTime.UtcNow - Process.GetCurrentProcess().StartTime.ToUniversalTime()).TotalSeconds);
        Log.Info(FormattableString.Invariant($"{PlayedMap.MapData?.FileName} took {took:0.0} s and can be played {since:0.0} s after the program's start"));
    }
}
