/*
 * Plays short test music through the real Audio object and checks at which bar line each piece
 * starts, stops or pauses. The constructor writes a small music book to a temporary folder,
 * renders its nature pieces and selects a map. Tests then post phases with Play, which also runs
 * the headless loop on, while Note records what was posted and when. BarOf turns those times into
 * bars and OnLine compares them with a line. SoundEvents and BeatPlayer hold static state, so
 * Dispose must unsubscribe and stop the music.
 */
using Zorth.Client.Audio;
using Zorth.Engine;

namespace Zorth.Client.Tests;

/// <summary>Music follows the phases of a battle on the beat, with short pieces in place of the real ones.</summary>
public sealed class BeatTests : IDisposable
{
    /// <summary>
    /// Four beats at the 126 bpm of the nature set, 1.905 s. A bar of the city set, at 132 bpm,
    /// lasts only 1.818 s.
    /// </summary>
    private const double Bar = 4 * 60 / 126.0;

    /// <summary>
    /// Static, as each test gets its own instance: the count goes on, and each test selects a map
    /// name that no earlier one here used.
    /// </summary>
    private static int s_maps;

    private readonly HeadlessLoop m_loop = new();
    private readonly DirectoryInfo m_folder = Directory.CreateTempSubdirectory("gullwake-music");
    private readonly List<(string Name, SoundAction Action, double At)> m_posts = [];
    private readonly BeatPlayer m_player;

    public BeatTests()
    {
        Preferences.Open(null);
        File.WriteAllText(Path.Combine(m_folder.FullName, "players.txt"), "drum | sine 100 1,10,50");
        string[] pieces = ["matchmaking", "battle_idle", "battle_normal", "battle_intensive"];
        string[] stingers = ["transition_to_normal", "transition_to_intensive", "win", "loss"];
        File.WriteAllLines(Path.Combine(m_folder.FullName, "music.txt"),
        [
            "part chords D", "part beat X...........", "set nature bpm=126", "set city bpm=132",
            .. pieces.Select(p => $"{p} bars=2 room=100 | drum beat 0"), .. stingers.Select(s => $"{s} bars=1 once=1 room=100 | drum beat 0"),
        ]);
        var audio = Content.Load<SceneObject>("Audio")!.Copy();
        SoundEvents.Load(m_folder.FullName);
        // Waiting here keeps rendering out of the measured times. City pieces are left out, so a
        // test that needs one renders it first.
        foreach (var piece in SoundEvents.Book.PieceNames.Where(p => p.StartsWith("nature/")))
            SoundEvents.Book.Render(piece).Wait();
        m_player = audio.Require<BeatPlayer>();
        m_player.StopMusic();
        BeatPlayer.MapSelected($"Theme1_{++s_maps}");
        m_loop.Step(2);
        // Subscribed last, so that posts made while setting up don't get into the record.
        SoundEvents.Posted += Note;
    }

    public void Dispose()
    {
        // The event is static and would go on calling a finished test.
        SoundEvents.Posted -= Note;
        m_player.StopMusic();
        m_player.Object.DestroyNow();
        m_loop.Dispose();
        m_folder.Delete(true);
    }

    private void Note(string name, SoundAction action, SceneObject? owner, string? plays)
    {
        if (plays != null)
            m_posts.Add((name, action, SoundClock.Now));
    }

    /// <summary>In bars since the matchmaking piece began.</summary>
    private double BarOf(string name, SoundAction action = SoundAction.Play) =>
        (m_posts.Last(p => p.Name == "nature/" + name && p.Action == action).At - m_posts.First(p => p.Name == "nature/matchmaking").At) / Bar;

    /// <summary>
    /// The durations of successive calls add up: what one call runs for decides when the next phase
    /// is asked for.
    /// </summary>
    private void Play(string phase, double seconds)
    {
        SoundEvents.Post("music/" + phase);
        m_loop.Run(seconds);
    }

    /// <summary>Steps come up to two frames early, for the mixer to hold to the line.</summary>
    private static void OnLine(int bar, double at) => Assert.InRange(at, bar - 0.03, bar + 0.01);

    /// <summary>Whenever it is asked for, in the middle of a bar or a moment before its line: the old piece ends, the new one begins.</summary>
    [Theory]
    [InlineData(0.5, 2)]
    [InlineData(0.98, 2)]
    [InlineData(0.9945, 2)]
    [InlineData(1.02, 3)]
    public void AChangeComesWithTheBarLine(double asked, int expected)
    {
        // The new piece is due one bar after the next line: asked for at 0.98 it comes at 2, at
        // 1.02 it comes at 3. At 0.9945 the line is only about 10 ms away and still counts as the
        // next one.
        Play("matchmaking", asked * Bar);
        Play("idle", 3 * Bar);
        OnLine(expected, BarOf("battle_idle"));
        OnLine(expected, BarOf("matchmaking", SoundAction.Stop));
        Assert.Equal("nature/battle_idle", BeatPlayer.CurrentMusic);
        Assert.False(SoundEvents.IsPlaying("nature/matchmaking"));
    }

    [Fact]
    public void ASecondChangeBeforeTheFirstIsThroughKeepsTheBeat()
    {
        Play("matchmaking", 0.3 * Bar);
        Play("battle_small_damage", 0.4 * Bar);
        Play("battle_death", 3 * Bar);
        OnLine(1, BarOf("transition_to_intensive"));
        OnLine(2, BarOf("battle_intensive"));
        Assert.DoesNotContain(m_posts, p => p.Name == "nature/battle_normal");
    }

    /// <summary>
    /// The change asked for at half a bar is still waiting for its line when the music stops. Four
    /// more bars would bring it out if it had survived.
    /// </summary>
    [Fact]
    public void NothingPlannedOutlivesTheMusic()
    {
        Play("matchmaking", Bar / 2);
        Play("battle_small_damage", 0.1);
        m_player.StopMusic();
        m_posts.Clear();
        m_loop.Run(4 * Bar);
        Assert.Empty(m_posts);

        // The harbour takes over while the last battle's victory still has bars to go; then the next battle begins.
        Play("matchmaking", Bar);
        Play("result_victory", 2 * Bar);
        BeatPlayer.CurrentMusic = "";
        m_loop.Run(Bar);
        Play("matchmaking", 14 * Bar);
        Assert.Equal("nature/matchmaking", BeatPlayer.CurrentMusic);
        Assert.True(SoundEvents.IsPlaying("nature/matchmaking"));
    }

    /// <summary>
    /// Only about 1.15 s have passed when the city piece must be current, well before the first
    /// line at 1.905 s: a change of set doesn't wait for the beat.
    /// </summary>
    [Fact]
    public void AnotherSetBeginsAtOnce()
    {
        Play("matchmaking", Bar / 2);
        BeatPlayer.MapSelected("Theme3_2");
        Play("mapselected", 0.1);
        SoundEvents.Book.Render("city/battle_idle").Wait();
        Play("idle", 0.1);
        Assert.Equal("city/battle_idle", BeatPlayer.CurrentMusic);
        m_loop.Run(1);
        Assert.False(SoundEvents.IsPlaying("nature/matchmaking"));
    }

    [Fact]
    public void DevelopersHearAnotherSetAndAStingerInTheMiddleOfIt()
    {
        Play("matchmaking", Bar / 2);
        SoundEvents.Book.Render("city/battle_idle").Wait();
        SoundEvents.Book.Render("city/transition_to_normal").Wait();
        m_player.Object.Find("City")!.Require<BeatConfiguration>().SelectThisConfigurationAndActivateMusicControls();
        Play("idle", Bar);
        Assert.Equal("city/battle_idle", BeatPlayer.CurrentMusic);
        m_posts.Clear();
        m_player.InsertStingerTest();
        m_loop.Run(3 * Bar);
        // The stinger pauses the piece and resumes it, where a change of phase would stop it.
        Assert.Equal([("city/transition_to_normal", SoundAction.Play), ("city/battle_idle", SoundAction.Pause), ("city/battle_idle", SoundAction.Resume)],
            m_posts.Select(post => (post.Name, post.Action)));
        Assert.True(SoundEvents.IsPlaying("city/battle_idle"));

        // Within two minutes the next piece comes by itself, until that is switched off.
        m_player.AutomaticAdvance();
        m_loop.Run(125);
        Assert.NotEqual("city/battle_idle", BeatPlayer.CurrentMusic);
        m_player.AutomaticAdvance();
        Assert.False(m_player.IsAdvancing);
    }

    [Fact]
    public void StepsAreCountedFromThePiecesOwnTempo()
    {
        // Without a set the tempo is 170.
        var player = SceneObject.Create("Player").AddComponent<BeatPlayer>();
        m_loop.Step();
        m_player.Enabled = false;
        player.PlayMusic("");
        m_loop.Run(3);
        player.MakeTransition("", "", 0, 0, 12);
        var (first, second, third) = BeatPlayer.Countdowns;
        // A bar at 170 bpm lasts 1.412 s, so after 3 s the next line is the third, at 4.235 s. The
        // last countdown is 12 bars, or 16.941 s, longer than the first.
        Assert.Equal((1.215, 1.215, 18.156), (Math.Round(first, 3), Math.Round(second, 3), Math.Round(third, 3)));
        player.Object.DestroyNow();
    }
}
