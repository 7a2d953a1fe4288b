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

/// <summary>The screen for the queue, with a chart of all arenas. When a battle is found, the chart zooms in on its arena before that is loaded.</summary>
public sealed class MatchMakingView : SingletonBehaviour<MatchMakingView>
{
    /// <summary>Seconds after which the arena is loaded even if the animation hasn't ended.</summary>
    private const double LongestAnimation = 4;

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

    /// <summary>The event of the queue; null for ranked battles, and for another battle like the one just over.</summary>
    public TimedEvent? Event { get; private set; }

    /// <summary>The event's id; null for ranked battles. After a battle of an event, and without another choice, it is that event's again.</summary>
    public uint? QueueID => Event?.EventID
        ?? (InstanceController.Instance?.TutorialBotConfiguration == null && (IsBattleType(Match.CASUAL) || IsBattleType(Match.FFA)) ? PlayedMap.ArenaInfo!.event_id : null);

    /// <summary>Finds the screen in the scene, even if it has never been shown.</summary>
    public static MatchMakingView? Find() => Instance.IsAlive() ? Instance : Scenes.FindOne<MatchMakingView>(true);

    /// <summary>Joins the queue for an event, or for ranked battles if it is null.</summary>
    [Door("queue")]
    private static void Queue(TimedEvent? timedEvent) => Find()?.GoToMatchmaking(timedEvent);

    /// <summary>Joins the queue for ranked battles, or at the end of a battle for another one of its kind.</summary>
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

    /// <summary>The rating that decides which maps are unlocked: the best one ever reached.</summary>
    public static int MapUnlockInfamy() => (int)Math.Max(Captain.BestInfamy, Captain.EffectiveInfamy);

    private static bool HasLockedMaps() => StaticData.Maps.Any(row => row.InArenaRotation == true && row.MinimumRating > MapUnlockInfamy());

    private void ShowInfamy() => m_infamy.Text = StringUtils.FormatInfamy(Captain.Infamy);

    /// <summary>Whether the player queues for another battle like the one just over, and that was of this type.</summary>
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
        // At the end of a battle its results appear again instead.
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
        // The battle is found: closing the screen must no longer cancel the queue.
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
        app.StartRoutine(ZoomIn(msg, app));
        foreach (var o in m_uiToDisableWhenMatchFound)
            o.Active = false;
        m_loadingTip?.Destroy();
        m_loadingTip = null;
        AudioPlayerWrapper.PostEvent(AudioSettings.Instance?.matchmakingCompleteEvent);
    }

    private IEnumerator ZoomIn(LoadMap msg, AppController app)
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
            var until = GameTime.RealTime + LongestAnimation;
            while (!m_isAnimationDone && GameTime.RealTime < until && this.IsAlive() && IsOn)
                yield return null;
        }
        m_isAnimationDone = true;
        app.AllowLoading = true;
    }

    public void SetAnimationDone() => m_isAnimationDone = true;
}
