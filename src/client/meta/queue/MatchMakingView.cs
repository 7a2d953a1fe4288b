using System.Collections;
using Zorth.Client.Accounts;
using Zorth.Client.Audio;
using Zorth.Client.Battle.Combat;
using Zorth.Client.Battle.Sim;
using Zorth.Client.Net;
using Zorth.Client.Startup;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Match;
using Zorth.Rules.Tables;
using Match = Zorth.Data.MatchType.Type;

namespace Zorth.Client.Meta.Queues;

/// <summary>Shown while the player waits in a queue. When a map comes, it flies to the map's mark before the load may go on.</summary>
public sealed class MatchMakingView : SingletonBehaviour<MatchMakingView>
{
    /// <summary>A mark that never tells its end may not hold the game up.</summary>
    private const double LongestFlight = 4;

    [Bound] private SceneObject m_levels = null!;
    [Bound] private SceneObject m_gameModeInfo = null!;
    [Bound] private TextLocalizer m_gameModeName = null!;
    [Bound] private TextLocalizer m_gameModeDescription = null!;
    [Bound] private SceneObject? m_hubButtons;
    [Bound] private SceneObject m_backButton = null!;
    [Bound] private SceneObject m_infamyGroup = null!;
    [Bound] private Label m_infamy = null!;
    [Bound] private SceneObject? m_loadingTipPrefab;
    [Bound] private List<SceneObject> m_uiToDisableWhenMatchFound = [];
    private SceneObject? m_loadingTip;
    private bool m_joinSent;
    private bool m_isAnimationDone;
    private IDisposable? m_awake;

    /// <summary>The event queued for; null for ranked battles and for the same event again.</summary>
    public TimedEvent? Event { get; private set; }

    /// <summary>The event whose queue it is, null for ranked battles: without one of its own, that of the battle which is to be fought again.</summary>
    public uint? QueueID => Event?.EventID
        ?? (InstanceController.Instance?.TutorialBotConfiguration == null && (IsBattleType(Match.CASUAL) || IsBattleType(Match.FFA)) ? PlayedMap.ArenaInfo!.event_id : null);

    /// <summary>The scene's screen, also while it is hidden and has never been shown.</summary>
    public static MatchMakingView? Find() => Instance.IsAlive() ? Instance : Scenes.FindOne<MatchMakingView>(true);

    /// <summary>Queues for an event's battles; without one for ranked ones.</summary>
    [Door("queue")]
    private static void Queue(TimedEvent? timedEvent) => Find()?.GoToMatchmaking(timedEvent);

    /// <summary>For ranked battles; from a battle's own scene for another one of its kind.</summary>
    public void GoToMatchmaking() => GoToMatchmaking(null);

    public void GoToMatchmaking(TimedEvent? timedEvent)
    {
        Event = timedEvent;
        if (!QueueChecks.Stop(this))
            Object.Active = true;
    }

    protected override void OnEnable()
    {
        Account.Current.IsQueueing = true;
        m_awake = ScreenSleep.Prevent();
        if (m_hubButtons != null)
            m_hubButtons.Active = false;
        this.Listen(AppController.OnLoadMapReceived, OnLoadMapReceived);
        this.Listen(Captain.OnInfamyChanged, ShowInfamy);
        DebugMenu.AddAction(this, "Start match", () => RealtimeConnection.Send(new DebugForceStartMatches { fill_with_bots = false }), true);
        DebugMenu.AddAction(this, "Start w/bots", () => RealtimeConnection.Send(new DebugForceStartMatches { fill_with_bots = true }), true);
        this.Listen(MatchmakingController.OnCanceled, OnCanceled);
        m_gameModeInfo.Active = Event?.ClientData.game_mode_data != null;
        m_infamyGroup.Active = Event == null && !IsBattleType(Match.CASUAL);
        if (Event?.ClientData.game_mode_data is { } mode)
        {
            m_gameModeName.TextID = IsMatchType(Match.FFA) ? "MT_GAME_MODE_FFA" : mode.arena_rules.GetGameModeName();
            m_gameModeDescription.TextID = mode.description;
        }
        if (Event == null && m_loadingTipPrefab != null)
            m_loadingTip = m_loadingTipPrefab.Copy(Object);
        m_backButton.Active = !IsTutorial;
        ShowInfamy();
        m_isAnimationDone = false;
        StartRoutine(Join(HasLockedMaps() ? 2 : 0));
    }

    private static bool IsTutorial => PlayedMap.MapData?.Type == Data.MapType.Type.TUTORIAL;

    /// <summary>The best rating ever reached opens maps.</summary>
    public static int MapUnlockInfamy() => (int)Math.Max(Captain.BestInfamy, Captain.EffectiveInfamy);

    private static bool HasLockedMaps() => StaticData.Maps.Any(row => row.InArenaRotation == true && row.MinimumRating > MapUnlockInfamy());

    private void ShowInfamy() => m_infamy.Text = StringUtils.FormatInfamy(Captain.Infamy);

    /// <summary>The battle that the player stands in was of this kind and is queued for again.</summary>
    internal bool IsBattleType(Match type) => Event == null && PlayedMap.ArenaInfo is { event_idSpecified: true } && PlayedMap.ArenaRules.MatchType() == type;

    private bool IsMatchType(Match type) => Event?.ClientData.game_mode_data is { } mode && mode.arena_rules.MatchType() == type;

    private IEnumerator Join(float pause)
    {
        m_joinSent = false;
        yield return Wait.Seconds(pause);
        MatchmakingController.Join(QueueID, InstanceController.Instance?.TutorialBotConfiguration);
        m_joinSent = true;
    }

    public void OnBackButton()
    {
        if (m_joinSent)
            MatchmakingController.Cancel();
        else
            Close(null, null);
    }

    private void OnCanceled(uint? minimum, uint? fitted)
    {
        m_joinSent = false;
        Close(minimum, fitted);
    }

    private void Close(uint? minimum, uint? fitted)
    {
        if (!IsOn)
            return;
        Object.Active = false;
        // Who queued from a battle's own scene is back where they were, at its results.
        if (!IsTutorial && !ArenaController.Instance.IsAlive() && DialogAssets.Instance?.BattleMenu != null)
        {
            Doors.Open("battle-menu");
            if (Event is { ClientData: { direct_to_queueSpecified: true, direct_to_queue: false } })
                Doors.Open("event", Event);
        }
        if (!(fitted < minimum))
            return;
        var dialog = ConfirmationDialog.Create();
        dialog.SetTitle("MT_MORE_SHIPS_NEEDED");
        dialog.SetText("MI_MORE_SHIPS_NEEDED", minimum, fitted);
        dialog.SetButtonText("MI_SHIPYARD");
        dialog.SetOk(() =>
        {
            dialog.PopAll();
            Doors.Open("shipyard");
        });
        dialog.Show();
    }

    protected override void OnDisable()
    {
        DebugMenu.Remove(this);
        m_awake?.Dispose();
        Account.Current.IsQueueing = false;
        if (m_joinSent)
            MatchmakingController.Cancel();
        m_joinSent = false;
        if (!m_isAnimationDone && !ArenaController.Instance.IsAlive())
        {
            BeatPlayer.CurrentMusic = "";
            AudioPlayerWrapper.PostEvent("music/menu");
        }
        if (!AppController.IsLoadingScene)
        {
            if (m_hubButtons != null)
                m_hubButtons.Active = true;
            m_loadingTip?.Destroy();
            m_loadingTip = null;
        }
    }

    private void OnLoadMapReceived(LoadMap msg)
    {
        // The queue has done its work: leaving the screen cancels nothing any more.
        m_joinSent = false;
        if (Captain.IsRankedGameModeUnlocked)
        {
            if (IsMatchType(Match.CASUAL) || IsBattleType(Match.CASUAL))
                Account.Current.CasualMatchesCount++;
            if (IsMatchType(Match.FFA) || IsBattleType(Match.FFA))
                Account.Current.FFAMatchesCount++;
            if (msg.arena_info is { } info && info.arena_rules.MatchType() == Match.RANKED)
                Account.Current.RankedMatchesCount++;
        }
        var app = AppController.Instance!;
        app.AllowLoading = false;
        app.StartRoutine(FlyIn(msg, app));
        foreach (var o in m_uiToDisableWhenMatchFound)
            o.Active = false;
        m_loadingTip?.Destroy();
        m_loadingTip = null;
        AudioPlayerWrapper.PostEvent(AudioSettings.Instance?.matchmakingCompleteEvent);
    }

    private IEnumerator FlyIn(LoadMap msg, AppController app)
    {
        m_isAnimationDone = false;
        if (StaticData.Maps.SingleOrDefault(row => row.ID == msg.map_id) is { } map)
        {
            BeatPlayer.MapSelected(map.FileName);
            AudioPlayerWrapper.PostEvent("music/mapselected");
            var marks = m_levels.GetAllInChildren<MatchMakingPOI>(true);
            var mark = marks.Find(m => m.Object.Name == map.FileName);
            if (mark == null)
                Log.Error($"map location mark missing for {map.FileName}");
            (mark ?? marks.FirstOrDefault())?.GoToBattle();
            var until = GameTime.RealTime + LongestFlight;
            while (!m_isAnimationDone && GameTime.RealTime < until && this.IsAlive() && IsOn)
                yield return null;
        }
        m_isAnimationDone = true;
        app.AllowLoading = true;
    }

    public void SetAnimationDone() => m_isAnimationDone = true;
}
