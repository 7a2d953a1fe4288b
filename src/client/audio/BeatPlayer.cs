using Zorth.Engine;
using Zorth.Rules.Maps;

namespace Zorth.Client.Audio;

/// <summary>
/// Turns the phases of a battle into pieces of one music set and changes them on bar lines, with a short stinger over the change.
/// All timing follows the sound clock.
/// </summary>
public sealed class BeatPlayer : Behaviour
{
    /// <summary>Steps are posted this much early; the mixer holds them to the bar line.</summary>
    private const double Early = 0.02;

    private static readonly string[] s_harbour = ["music/menu", "music/menu_after_victory"];
    private static readonly string[] s_pieces = ["/matchmaking", "/battle_idle", "/battle_normal", "/battle_intensive"];
    private static readonly string[] s_stingers = ["", "", "/transition_to_normal", "/transition_to_intensive"];
    private static readonly string[] s_heard =
    [
        .. s_harbour, "music/matchmaking", "music/mapselected", "music/idle", "music/battle_small_damage", "music/battle_big_damage",
        "music/battle_death", "music/result_victory", "music/result_no_victory",
    ];

    // The music outlives scenes, so its state belongs to the process.
    private static int m_syncPhaseO_music = -1;
    private static double m_syncPhaseO_playtime;
    private static double m_total_playtime = -1;
    private static double m_transition1, m_transition2, m_transition3;
    private static string m_transition_stinger = "";
    private static string m_transition_target = "";
    private static string m_currentMusic = "";
    private static string m_selected_map = "Theme1_";
    private static string m_active_map = "";

    [Bound] private BeatConfiguration? m_configuration_winter;
    [Bound] private BeatConfiguration? m_configuration_fireash;
    [Bound] private BeatConfiguration? m_configuration_nature;
    [Bound] private BeatConfiguration? m_configuration_city;
    private BeatConfiguration? m_used_configuration;
    private bool m_automaticAdvance;
    private double m_automaticAdvanceTimer;
    private double m_audioTime;

    /// <summary>The piece that plays; clearing it lets the next phase begin without a transition.</summary>
    public static string CurrentMusic
    {
        get => m_currentMusic;
        set
        {
            m_currentMusic = value;
            if (value.Length == 0)
                DropTransition();
        }
    }

    internal static int Phase => m_syncPhaseO_music;

    internal static (double First, double Second, double Third) Countdowns => (m_transition1, m_transition2, m_transition3);

    /// <summary>The music goes no ways of its own, as in the tutorial.</summary>
    public static bool IsOff { get; set; }

    public static void MapSelected(string mapName) => m_selected_map = mapName;

    protected override void OnStart()
    {
        foreach (var name in s_heard)
            SoundEvents.Listen(name, Process);
        SelectAndActivateMusicControls(Random.Shared.Next(1, 4) switch
        {
            1 => m_configuration_winter,
            2 => m_configuration_nature,
            _ => m_configuration_fireash,
        });
    }

    protected override void OnDestroy() => SoundEvents.StopListening(Process);

    public void SelectAndActivateMusicControls(BeatConfiguration? configuration)
    {
        if (configuration.IsAlive())
            m_used_configuration = configuration;
    }

    /// <summary>Answers whether the event was handled here.</summary>
    internal bool Process(string eventName, SoundAction action)
    {
        if (s_harbour.Contains(eventName))
        {
            if (action == SoundAction.Play)
                ForgetBattle();
            return false;
        }
        if (IsOff)
            return true;
        if (m_used_configuration is { } used && eventName is ("music/result_victory" or "music/result_no_victory"))
        {
            MakeTransition(used.EventBase + (eventName == "music/result_victory" ? "/win" : "/loss"), "", 0, 0, 12);
            return true;
        }
        if (action != SoundAction.Play)
            return false;
        switch (eventName)
        {
            case "music/mapselected" or "music/matchmaking":
                if (m_active_map != m_selected_map)
                {
                    m_active_map = m_selected_map;
                    if (m_active_map.Length > 0)
                        SelectAndActivateMusicControls(SetOf(m_active_map));
                }
                Prepare(eventName == "music/mapselected");
                return eventName == "music/mapselected" || Advance(0);
            case "music/idle":
                return Advance(1);
            case "music/battle_small_damage" or "music/battle_big_damage" when m_syncPhaseO_music < 3:
                return Advance(2);
            case "music/battle_death" when m_syncPhaseO_music > 3:
                return m_syncPhaseO_playtime > 30 && m_used_configuration is { ExtraStinger.Length: > 0 };
            case "music/battle_death":
                return Advance(3);
            default:
                return false;
        }
    }

    /// <summary>A set is large: it is rendered while the players are brought together, and the last one goes.</summary>
    private void Prepare(bool wholeSet)
    {
        if (m_used_configuration is not { } used)
            return;
        foreach (var other in (BeatConfiguration?[])[m_configuration_winter, m_configuration_fireash, m_configuration_nature, m_configuration_city])
        {
            if (other != null && other != used)
                SoundEvents.Forget(other.EventBase + "/");
        }
        string[] pieces = wholeSet ? [.. s_pieces, .. s_stingers.Where(s => s.Length > 0), "/win", "/loss"] : [s_pieces[0]];
        foreach (var piece in pieces)
            SoundEvents.Prepare(used.EventBase + piece);
    }

    /// <summary>In the harbour nobody needs the forty megabytes of a battle's music; the next one is likely to have another set.</summary>
    private void ForgetBattle()
    {
        foreach (var piece in (string[])["/battle", "/transition", "/win", "/loss"])
            SoundEvents.Forget(m_used_configuration?.EventBase + piece);
    }

    private bool Advance(int phase)
    {
        m_syncPhaseO_music = phase;
        AdvanceSync();
        return true;
    }

    private BeatConfiguration? SetOf(string map)
    {
        if (map.StartsWith("BotMap", StringComparison.Ordinal))
            return map.StartsWith("BotMap_1", StringComparison.Ordinal) ? m_configuration_city
                : map.StartsWith("BotMap_3", StringComparison.Ordinal) ? m_configuration_winter
                : m_configuration_nature;
        return map.Length < 6 ? ByLight(map) : map[..6] switch
        {
            "Theme1" => m_configuration_nature,
            "Theme2" => m_configuration_winter,
            "Theme3" => m_configuration_city,
            "Theme4" => m_configuration_fireash,
            _ => ByLight(map),
        };
    }

    /// <summary>A map whose name tells no theme sounds like the light that lies on it.</summary>
    private BeatConfiguration? ByLight(string map) => MapFiles.Load(map)?.Light switch
    {
        "grey" => m_configuration_winter,
        "morning" => m_configuration_city,
        "evening" => m_configuration_fireash,
        _ => m_configuration_nature,
    };

    public void AdvanceSync()
    {
        if (m_syncPhaseO_music < 0)
            m_syncPhaseO_music = 0;
        SetRandomAutomaticTime();
        if (m_used_configuration is not { } set)
            return;
        var phase = m_syncPhaseO_music;
        var piece = phase < s_pieces.Length ? set.EventBase + s_pieces[phase] : "";
        var stinger = phase < s_stingers.Length && s_stingers[phase].Length > 0 ? set.EventBase + s_stingers[phase] : "";
        // Pieces of another set have bars of another length: there is no common line to wait for.
        if (!m_currentMusic.StartsWith(set.EventBase + "/", StringComparison.Ordinal))
            PlayMusic(piece);
        else if (phase < set.BarFirsts.Length && phase < set.BarSeconds.Length && phase < set.BarThirds.Length)
            MakeTransition(stinger, piece, set.BarFirsts[phase], set.BarSeconds[phase], set.BarThirds[phase]);
        m_syncPhaseO_music++;
    }

    public void MakeTransition(string stinger, string target, double transitionBarFirst, double transitionBarSecond, double transitionBarThird)
    {
        m_transition_stinger = stinger;
        m_transition_target = target;
        var beat = m_used_configuration?.Beat ?? 0.35294117647058826;
        var perBar = m_used_configuration?.BeatsPerBar ?? 4;
        var t = m_syncPhaseO_playtime;
        var next = ((int)Math.Floor(Math.Max(0, t) / beat) / perBar + 1) * perBar;
        m_transition1 = Countdown(transitionBarFirst);
        m_transition2 = Countdown(transitionBarSecond);
        m_transition3 = Countdown(transitionBarThird);

        // The piece's time runs on, or a second change before the first is through would miss the bar line.
        // A request just before a bar line gives a step that is already due: it runs in the next frame instead of never.
        double Countdown(double bar) => Math.Max(beat * (bar * perBar + next) - t - Early, double.Epsilon);
    }

    protected override void OnUpdate()
    {
        var now = SoundClock.Now;
        var dt = now - m_audioTime;
        m_audioTime = now;
        if (m_automaticAdvance && m_automaticAdvanceTimer > 0 && (m_automaticAdvanceTimer -= dt) <= 0)
            AdvanceSync();
        m_syncPhaseO_playtime += dt;
        if (m_total_playtime >= 0)
            m_total_playtime += dt;
        if (Runs(ref m_transition1, dt))
            SoundEvents.Post(m_transition_stinger);
        if (Runs(ref m_transition2, dt))
            SoundEvents.Post(m_currentMusic, m_currentMusic == m_transition_target ? SoundAction.Pause : SoundAction.Stop);
        if (Runs(ref m_transition3, dt))
        {
            if (m_currentMusic != m_transition_target)
                PlayMusic(m_transition_target);
            else
                SoundEvents.Post(m_currentMusic, SoundAction.Resume, null, Notify);
        }
    }

    private static bool Runs(ref double countdown, double dt)
    {
        if (countdown <= 0)
            return false;
        countdown -= dt;
        if (countdown > 0)
            return false;
        countdown = 0;
        return true;
    }

    /// <summary>A new piece ends whatever was planned for the one before.</summary>
    public void PlayMusic(string music)
    {
        DropTransition();
        m_currentMusic = music;
        SoundEvents.Post(music, SoundAction.Play, null, Notify);
        m_syncPhaseO_playtime = 0;
    }

    /// <summary>The piece is really heard now: beats count from here.</summary>
    private static void Notify(double inside)
    {
        m_syncPhaseO_playtime = inside;
        if (m_total_playtime < 0)
            m_total_playtime = 0;
    }

    private void SetRandomAutomaticTime() =>
        m_automaticAdvanceTimer = Math.Min(20 + 100 * Random.Shared.NextDouble(), 20 + 100 * Random.Shared.NextDouble());

    public void AutomaticAdvance()
    {
        m_automaticAdvance = !m_automaticAdvance;
        if (!m_automaticAdvance)
            return;
        if (m_syncPhaseO_music < 0)
            AdvanceSync();
        else
            SetRandomAutomaticTime();
    }

    public void InsertStinger(string stinger, double first, double second, double third) => MakeTransition(stinger, m_currentMusic, first, second, third);

    public void InsertStingerTest()
    {
        if (m_used_configuration is { } set)
            InsertStinger(set.EventBase + "/" + set.ExtraStinger.TrimStart('/'), set.ExtraStingerBars.First, set.ExtraStingerBars.Second, set.ExtraStingerBars.Third);
    }

    public void StopMusic()
    {
        DropTransition();
        if (m_syncPhaseO_music < 0)
            return;
        m_automaticAdvance = false;
        m_syncPhaseO_music = -1;
        StopMusicAudioEvents();
        m_currentMusic = "";
    }

    /// <summary>A step left over would start or stop music behind a reboot, or in the harbour.</summary>
    private static void DropTransition() => m_transition1 = m_transition2 = m_transition3 = 0;

    private static void StopMusicAudioEvents() => SoundEvents.Post("music/sets", SoundAction.StopAll);
}
