using Zorth.Client.Battle.Sim;
using Zorth.Client.Net;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Match;

namespace Zorth.Client.Battle.Combat;

/// <summary>The state of the current match as the server reports it: its phase, scores and result. It exists only in arenas.</summary>
public sealed partial class ArenaController : SingletonBehaviour<ArenaController>
{
    public enum CaptureProgressState
    {
        IDLE,
        CAPTURING,
    }

    /// <summary>How far a team has come at the capture points. The same object is updated throughout the match.</summary>
    public sealed class CaptureProgress
    {
        public CaptureProgressState State;
        public uint Score;
    }

    public static event Action<string>? OnTag;
    public static event Action<long?>? OnTimestamp;

    /// <summary>Raised with the team and its score.</summary>
    public static ZorthEvent<uint, uint> OnTeamScoreChange = new();
    public static ZorthEvent<uint, uint> OnCaptureScoreChange = new();
    public static ZorthEvent<uint> OnCaptureBegin = new();
    public static ZorthEvent<uint> OnCaptureEnd = new();

    private readonly Dictionary<uint, List<Item>> m_arenaItemInfo = [];
    private readonly Dictionary<uint, CaptureProgress> m_teamCaptureProgress = [];
    private uint m_endFrameId;
    private IDisposable? m_awake;

    /// <summary>The match's phase; 0 until the server reports the first one.</summary>
    public ArenaState.State ArenaState { get; private set; }

    public ArenaResult? ArenaResult { get; private set; }

    public string? BattleTag { get; private set; }

    public long? Timestamp { get; private set; }

    public bool IsTutorial { get; private set; }

    public bool IsPreBattleState => ArenaState == Proto.ArenaState.State.PRE_BATTLE;

    /// <summary>Whether the battle is running, so that hits and deaths count.</summary>
    public bool IsBattleState => ArenaState is Proto.ArenaState.State.BATTLE or Proto.ArenaState.State.OVERTIME;

    public bool IsPostBattleState => ArenaState is Proto.ArenaState.State.BATTLE_END or Proto.ArenaState.State.POST_BATTLE;

    /// <summary>Seconds to the end of the phase; negative once it has passed.</summary>
    public float TimeRemaining => RealtimeConnection.Instance?.SecondsTo(m_endFrameId) ?? 0;

    /// <summary>The items that each player brought along, by player id.</summary>
    public IReadOnlyDictionary<uint, List<Item>> ArenaItemInfo => m_arenaItemInfo;

    public CaptureProgress GetCaptureProgress(uint team) => m_teamCaptureProgress.GetValueOrDefault(team) ?? new CaptureProgress();

    protected override void OnCreate()
    {
        if (PlayedMap.MapData?.Type != MapType.Type.ARENA)
        {
            Destroy();
            return;
        }
        base.OnCreate();
        (PlayedMap.IsFighting, PlayedMap.IsCountdown) = (false, true);
        this.Listen<ArenaState>(OnArenaState);
        this.Listen<ArenaResult>(OnArenaResult);
        this.Listen<ArenaItemInfo>(OnArenaItemInfo);
        this.Listen<BattleTag>(OnBattleTag);
        this.Listen<QuestState>(OnQuestState);
        this.Listen<BattleTimestamp>(OnBattleTimestamp);
        this.Listen<ScoreChange>(OnScoreChange);
        this.Listen<CaptureState>(OnCaptureState);
        ListenToFlags();
        m_awake = ScreenSleep.Prevent();
    }

    protected override void OnDestroy()
    {
        m_awake?.Dispose();
        if (Instance == this)
            (PlayedMap.IsFighting, PlayedMap.IsCountdown) = (true, false);
        base.OnDestroy();
    }

    private void OnArenaState(ArenaState message)
    {
        m_endFrameId = message.end_frame_id;
        ArenaState = message.state;
        PlayedMap.IsFighting = IsBattleState;
        PlayedMap.IsCountdown = IsPreBattleState;
    }

    private void OnArenaResult(ArenaResult message)
    {
        // Two sides behind an empty first entry: without scores, the sunk ships of the other side count.
        if (message.teams.Count == 3 && !message.teams.Any(team => team.scoreSpecified))
        {
            var (one, two) = (message.teams[1], message.teams[2]);
            one.score = (uint)two.players.Count(p => p.health < 1);
            two.score = (uint)one.players.Count(p => p.health < 1);
        }
        ArenaResult = message;
        if (PlayedMap.PlayerIsObserver)
            PlayedMap.ReturnToFirstShown();
    }

    /// <summary>
    /// Returns how a battle ended for the player whose battle is shown. A result for spectators doesn't say it: then the side that has won tells it, and
    /// in a free for all the place.
    /// </summary>
    public static ArenaResult.Result OutcomeOf(ArenaResult result)
    {
        if (result.resultSpecified)
            return result.result;
        var hasWon = PlayedMap.ArenaRules.MatchType() == Data.MatchType.Type.FFA
            ? FreeForAll.PlaceOf(PlayedMap.PreferredPlayerToObserve, result, PlayedMap.ArenaRules) is > 0 and <= FreeForAll.LastWinningPlace
            : result.winning_team == PlayedMap.PlayerTeam;
        return hasWon ? Proto.ArenaResult.Result.VICTORY : result.winning_team == 0 ? Proto.ArenaResult.Result.TIE : Proto.ArenaResult.Result.LOSS;
    }

    private void OnArenaItemInfo(ArenaItemInfo message)
    {
        foreach (var player in message.players)
            m_arenaItemInfo[player.id] = player.items;
    }

    private void OnBattleTag(BattleTag message)
    {
        BattleTag = message.battle_tag;
        OnTag?.Invoke(message.battle_tag!);
    }

    private void OnBattleTimestamp(BattleTimestamp message)
    {
        Timestamp = message.timestamp;
        OnTimestamp?.Invoke(Timestamp);
    }

    private void OnQuestState(QuestState message) => IsTutorial |= message.quests.Any(q => q.category == QuestCategory.Category.TUTORIAL);

    private void OnScoreChange(ScoreChange message)
    {
        if (PlayedMap.ArenaInfo?.teams.ElementAtOrDefault((int)message.team) is not { } team)
            return;
        team.score = message.score;
        OnTeamScoreChange.Invoke(message.team, message.score);
    }

    private void OnCaptureState(CaptureState message)
    {
        foreach (var score in message.scores)
        {
            if (!m_teamCaptureProgress.TryGetValue(score.team_index, out var progress))
                m_teamCaptureProgress[score.team_index] = progress = new CaptureProgress();
            else if (progress.State == CaptureProgressState.IDLE && score.score <= progress.Score)
                continue;
            if (progress.State == CaptureProgressState.CAPTURING && score.score == progress.Score)
            {
                progress.State = CaptureProgressState.IDLE;
                OnCaptureEnd.Invoke(score.team_index);
                continue;
            }
            var begins = progress.State == CaptureProgressState.IDLE;
            progress.State = CaptureProgressState.CAPTURING;
            progress.Score = score.score;
            if (begins)
                OnCaptureBegin.Invoke(score.team_index);
            OnCaptureScoreChange.Invoke(score.team_index, score.score);
        }
        foreach (var team in m_teamCaptureProgress.Keys.Where(team => !message.scores.Any(score => score.team_index == team)).ToList())
        {
            OnCaptureScoreChange.Invoke(team, 0);
            OnCaptureEnd.Invoke(team);
        }
    }
}
