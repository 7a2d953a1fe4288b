using Zorth.Engine;
using Zorth.Rules.Maps;

namespace Zorth.Client.Audio;

/// <summary>
/// Plays the music of a battle: each phase has a piece from one set. Pieces change on bar lines, with a short stinger over the transition.
/// All timing follows the sound clock.
/// </summary>
public sealed class BeatPlayer : Behaviour
{
    /// <summary>Seconds by which the steps of a transition are posted early; the mixer delays them until the bar line.</summary>
    private const double LeadSeconds = 0.02;

    private static readonly string[] s_harbour = ["music/menu", "music/menu_after_victory"];
    private static readonly string[] s_pieces = ["/matchmaking", "/battle_idle", "/battle_normal", "/battle_intensive"];
    private static readonly string[] s_stingers = ["", "", "/transition_to_normal", "/transition_to_intensive"];
    private static readonly string[] s_handledEvents =
    [
        .. s_harbour, "music/matchmaking", "music/mapselected", "music/idle", "music/battle_small_damage", "music/battle_big_damage",
        "music/battle_death", "music/result_victory", "music/result_no_victory",
    ];

    // The music outlives scenes, so its state belongs to the process.
    private static int s_syncPhaseOfMusic = -1;
    private static double s_syncPhaseOfPlaytime;
    private static double s_totalPlaytime = -1;
    private static double s_transition1, s_transition2, s_transition3;
    private static string s_transitionStinger = "";
    private static string s_transitionTarget = "";
    private static string s_currentMusic = "";
    private static string s_selectedMap = "Theme1_";
    private static string s_activeMap = "";

    [Bound] private BeatConfiguration? m_configurationWinter;
    [Bound] private BeatConfiguration? m_configurationFireash;
    [Bound] private BeatConfiguration? m_configurationNature;
    [Bound] private BeatConfiguration? m_configurationCity;
    private BeatConfiguration? m_usedConfiguration;
    private bool m_automaticAdvance;
    private double m_automaticAdvanceTimer;
    private double m_audioTime;

    /// <summary>The event name of the current piece. Set it to "" to let the next phase begin without a transition.</summary>
    public static string CurrentMusic
    {
        get => s_currentMusic;
        set
        {
            s_currentMusic = value;
            if (value.Length == 0)
                CancelTransition();
        }
    }

    /// <summary>The number of the battle's next phase of music; -1 if none plays.</summary>
    internal static int Phase => s_syncPhaseOfMusic;

    /// <summary>Seconds until the steps of a transition: the stinger begins, the old piece stops, the new one begins. 0 for steps that are done.</summary>
    internal static (double First, double Second, double Third) Countdowns => (s_transition1, s_transition2, s_transition3);

    /// <summary>Whether the events of a battle leave the music alone, as in the tutorial, whose script chooses the pieces.</summary>
    public static bool IgnoresBattleEvents { get; set; }

    public static void MapSelected(string mapName) => s_selectedMap = mapName;

    protected override void OnStart()
    {
        foreach (var name in s_handledEvents)
            SoundEvents.Listen(name, Process);
        SelectAndActivateMusicControls(Random.Shared.Next(1, 4) switch
        {
            1 => m_configurationWinter,
            2 => m_configurationNature,
            _ => m_configurationFireash,
        });
    }

    protected override void OnDestroy() => SoundEvents.StopListening(Process);

    public void SelectAndActivateMusicControls(BeatConfiguration? configuration)
    {
        if (configuration.IsAlive())
            m_usedConfiguration = configuration;
    }

    /// <summary>Handles a sound event that concerns the music. Returns true if that replaces the event's own sound.</summary>
    internal bool Process(string eventName, SoundAction action)
    {
        if (s_harbour.Contains(eventName))
        {
            if (action == SoundAction.Play)
                UnloadBattleMusic();
            return false;
        }
        if (IgnoresBattleEvents)
            return true;
        if (m_usedConfiguration is { } used && eventName is ("music/result_victory" or "music/result_no_victory"))
        {
            MakeTransition(used.EventBase + (eventName == "music/result_victory" ? "/win" : "/loss"), "", 0, 0, 12);
            return true;
        }
        if (action != SoundAction.Play)
            return false;
        switch (eventName)
        {
            case "music/mapselected" or "music/matchmaking":
                if (s_activeMap != s_selectedMap)
                {
                    s_activeMap = s_selectedMap;
                    if (s_activeMap.Length > 0)
                        SelectAndActivateMusicControls(SetForMap(s_activeMap));
                }
                Preload(eventName == "music/mapselected");
                return eventName == "music/mapselected" || Advance(0);
            case "music/idle":
                return Advance(1);
            case "music/battle_small_damage" or "music/battle_big_damage" when s_syncPhaseOfMusic < 3:
                return Advance(2);
            case "music/battle_death" when s_syncPhaseOfMusic > 3:
                return s_syncPhaseOfPlaytime > 30 && m_usedConfiguration is { ExtraStinger.Length: > 0 };
            case "music/battle_death":
                return Advance(3);
            default:
                return false;
        }
    }

    /// <summary>Loads the music of the next battle during matchmaking and unloads that of other sets, since a set is large.</summary>
    private void Preload(bool wholeSet)
    {
        if (m_usedConfiguration is not { } used)
            return;
        foreach (var other in (BeatConfiguration?[])[m_configurationWinter, m_configurationFireash, m_configurationNature, m_configurationCity])
        {
            if (other != null && other != used)
                SoundEvents.Forget(other.EventBase + "/");
        }
        string[] pieces = wholeSet ? [.. s_pieces, .. s_stingers.Where(s => s.Length > 0), "/win", "/loss"] : [s_pieces[0]];
        foreach (var piece in pieces)
            SoundEvents.Prepare(used.EventBase + piece);
    }

    /// <summary>Unloads the forty megabytes of the battle's music in the harbour; the next battle is likely to need another set.</summary>
    private void UnloadBattleMusic()
    {
        foreach (var piece in (string[])["/battle", "/transition", "/win", "/loss"])
            SoundEvents.Forget(m_usedConfiguration?.EventBase + piece);
    }

    private bool Advance(int phase)
    {
        s_syncPhaseOfMusic = phase;
        AdvanceSync();
        return true;
    }

    private BeatConfiguration? SetForMap(string map)
    {
        if (map.StartsWith("BotMap", StringComparison.Ordinal))
            return map.StartsWith("BotMap_1", StringComparison.Ordinal) ? m_configurationCity
                : map.StartsWith("BotMap_3", StringComparison.Ordinal) ? m_configurationWinter
                : m_configurationNature;
        return map.Length < 6 ? SetForLight(map) : map[..6] switch
        {
            "Theme1" => m_configurationNature,
            "Theme2" => m_configurationWinter,
            "Theme3" => m_configurationCity,
            "Theme4" => m_configurationFireash,
            _ => SetForLight(map),
        };
    }

    /// <summary>Chooses the set by the map's light if the map's name contains no theme.</summary>
    private BeatConfiguration? SetForLight(string map) => MapFiles.Load(map)?.Light switch
    {
        "grey" => m_configurationWinter,
        "morning" => m_configurationCity,
        "evening" => m_configurationFireash,
        _ => m_configurationNature,
    };

    public void AdvanceSync()
    {
        if (s_syncPhaseOfMusic < 0)
            s_syncPhaseOfMusic = 0;
        SetRandomAutomaticTime();
        if (m_usedConfiguration is not { } set)
            return;
        var phase = s_syncPhaseOfMusic;
        var piece = phase < s_pieces.Length ? set.EventBase + s_pieces[phase] : "";
        var stinger = phase < s_stingers.Length && s_stingers[phase].Length > 0 ? set.EventBase + s_stingers[phase] : "";
        // Pieces of different sets have bars of different length, so there is no common bar line to wait for.
        if (!s_currentMusic.StartsWith(set.EventBase + "/", StringComparison.Ordinal))
            PlayMusic(piece);
        else if (phase < set.BarFirsts.Length && phase < set.BarSeconds.Length && phase < set.BarThirds.Length)
            MakeTransition(stinger, piece, set.BarFirsts[phase], set.BarSeconds[phase], set.BarThirds[phase]);
        s_syncPhaseOfMusic++;
    }

    public void MakeTransition(string stinger, string target, double transitionBarFirst, double transitionBarSecond, double transitionBarThird)
    {
        s_transitionStinger = stinger;
        s_transitionTarget = target;
        var beat = m_usedConfiguration?.Beat ?? 0.35294117647058826;
        var perBar = m_usedConfiguration?.BeatsPerBar ?? 4;
        var t = s_syncPhaseOfPlaytime;
        var next = ((int)Math.Floor(Math.Max(0, t) / beat) / perBar + 1) * perBar;
        s_transition1 = Countdown(transitionBarFirst);
        s_transition2 = Countdown(transitionBarSecond);
        s_transition3 = Countdown(transitionBarThird);

        // The piece's own time isn't reset here: otherwise a second transition during the first would miss the bar line.
        // For a request just before a bar line the step may be due already: then it runs in the next frame instead of never.
        double Countdown(double bar) => Math.Max(beat * (bar * perBar + next) - t - LeadSeconds, double.Epsilon);
    }

    protected override void OnUpdate()
    {
        var now = SoundClock.Now;
        var dt = now - m_audioTime;
        m_audioTime = now;
        if (m_automaticAdvance && m_automaticAdvanceTimer > 0 && (m_automaticAdvanceTimer -= dt) <= 0)
            AdvanceSync();
        s_syncPhaseOfPlaytime += dt;
        if (s_totalPlaytime >= 0)
            s_totalPlaytime += dt;
        if (HasElapsed(ref s_transition1, dt))
            SoundEvents.Post(s_transitionStinger);
        if (HasElapsed(ref s_transition2, dt))
            SoundEvents.Post(s_currentMusic, s_currentMusic == s_transitionTarget ? SoundAction.Pause : SoundAction.Stop);
        if (HasElapsed(ref s_transition3, dt))
        {
            if (s_currentMusic != s_transitionTarget)
                PlayMusic(s_transitionTarget);
            else
                SoundEvents.Post(s_currentMusic, SoundAction.Resume, null, Notify);
        }
    }

    private static bool HasElapsed(ref double countdown, double dt)
    {
        if (countdown <= 0)
            return false;
        countdown -= dt;
        if (countdown > 0)
            return false;
        countdown = 0;
        return true;
    }

    /// <summary>Plays a piece at once and cancels a transition that was planned.</summary>
    public void PlayMusic(string music)
    {
        CancelTransition();
        s_currentMusic = music;
        SoundEvents.Post(music, SoundAction.Play, null, Notify);
        s_syncPhaseOfPlaytime = 0;
    }

    /// <summary>Called when the piece is really heard: beats are counted from there.</summary>
    private static void Notify(double inside)
    {
        s_syncPhaseOfPlaytime = inside;
        if (s_totalPlaytime < 0)
            s_totalPlaytime = 0;
    }

    private void SetRandomAutomaticTime() =>
        m_automaticAdvanceTimer = Math.Min(20 + 100 * Random.Shared.NextDouble(), 20 + 100 * Random.Shared.NextDouble());

    /// <summary>Whether <see cref="AutomaticAdvance"/> is on.</summary>
    public bool IsAdvancing => m_automaticAdvance;

    /// <summary>For developers: switches on or off that the pieces of a battle follow each other by themselves, without a battle.</summary>
    public void AutomaticAdvance()
    {
        m_automaticAdvance = !m_automaticAdvance;
        if (!m_automaticAdvance)
            return;
        if (s_syncPhaseOfMusic < 0)
            AdvanceSync();
        else
            SetRandomAutomaticTime();
    }

    /// <summary>Pauses the current piece for a stinger. The numbers are bars from the next bar line on: when the stinger begins, when the piece pauses and when it resumes.</summary>
    public void InsertStinger(string stinger, double first, double second, double third) => MakeTransition(stinger, s_currentMusic, first, second, third);

    /// <summary>For developers: plays the set's extra stinger at the next bar line.</summary>
    public void InsertStingerTest()
    {
        if (m_usedConfiguration is { } set)
            InsertStinger(set.EventBase + "/" + set.ExtraStinger.TrimStart('/'), set.ExtraStingerBars.First, set.ExtraStingerBars.Second, set.ExtraStingerBars.Third);
    }

    public void StopMusic()
    {
        CancelTransition();
        if (s_syncPhaseOfMusic < 0)
            return;
        m_automaticAdvance = false;
        s_syncPhaseOfMusic = -1;
        StopMusicAudioEvents();
        s_currentMusic = "";
    }

    /// <summary>Cancels the steps of a transition that are still to come, which would otherwise start or stop music in the harbour.</summary>
    private static void CancelTransition() => s_transition1 = s_transition2 = s_transition3 = 0;

    private static void StopMusicAudioEvents() => SoundEvents.Post("music/sets", SoundAction.StopAll);
}
