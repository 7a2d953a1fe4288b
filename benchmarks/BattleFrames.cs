using System.Runtime;
using Zorth.Client.Battle.Hud;
using Zorth.Client.Battle.Sim;
using Zorth.Engine;
using Zorth.Scenes;

namespace Zorth.Benchmarks;

/// <summary>
/// Ten ships in full fire: their frames against those of the same sea without ships and screen, how long a frame takes in which
/// something first appears, and what is left for the garbage collector.
/// </summary>
internal static class BattleFrames
{
    private const float Frame = 1 / 60f;

    /// <summary>A player sees a frame that takes so many times as long as the others.</summary>
    private const double Hitch = 3;

    private const int Rounds = 9, RoundFrames = 30;

    private static double Share((FrameReport.Cost All, FrameReport.Cost Sea) pair) => pair.Sea.Milliseconds / pair.All.Milliseconds;

    public static void Run()
    {
        using var window = new GameWindow("Benchmark", (1280, 720)) { FrameLimit = 0 };
        void Step() => window.Step(Frame);
        (int, int) Drawn() => window.Drawn;
        var battle = new FullFire();
        battle.Open();
        while (!battle.IsReady || Sprite.ArePending || Engine.Scenes.FindAll<MapWorld>().Any(w => !w.IsReady))
        {
            Thread.Sleep(10);
            Step();
        }
        for (var i = 0; i < 30; i++)
            Step();
        // As the game does while it starts.
        Task.WaitAll(Game.Game.CompileAhead());
        battle.Fight();
        FirstSights(Step);

        // Other programs come and go: only frames that follow each other closely are compared.
        var pairs = new List<(FrameReport.Cost All, FrameReport.Cost Sea)>();
        for (var round = 0; round < Rounds; round++)
        {
            for (var i = 0; i < 1 / Frame; i++)
                Step();
            pairs.Add((FrameReport.Measure(Step, Drawn, RoundFrames), Bare(battle, () => FrameReport.Measure(Step, Drawn, RoundFrames))));
        }
        pairs.Sort((a, b) => Share(a).CompareTo(Share(b)));
        var (all, sea) = pairs[Rounds / 2];
        var storm = Stormy(() => Bare(battle, () => FrameReport.Measure(Step, Drawn)), Step);
        var calm = Bare(battle, () => FrameReport.Measure(Step, Drawn));
        battle.Fires = false;
        for (var i = 0; i < 6 / Frame; i++)
            Step();
        var quiet = FrameReport.Measure(Step, Drawn);
        battle.Tells = false;
        var still = FrameReport.Measure(Step, Drawn);
        FrameReport.Tell("ten ships in full fire", all);
        FrameReport.Tell("  … under way, without shots", quiet);
        FrameReport.Tell("  … without messages", still);
        FrameReport.Tell("the sea, without ships and screen", sea);
        FrameReport.Tell("  … in a storm", storm);
        Console.WriteLine($"In a storm the sea reaches {Share((storm, calm)):0.00} of its frame rate.");
        Console.WriteLine($"The battle reaches {Share((all, sea)):0.00} of the frame rate of its sea (wanted: 0.50 or more).");
        battle.Close();
        GameLoop.Reset();
    }

    /// <summary>All of the sea lies in the storm, as outside the circle of a free for all.</summary>
    private static T Stormy<T>(Func<T> measure, Action step)
    {
        Storm.Set(default, 0, 1);
        var measured = measure();
        Storm.Reset();
        step();
        return measured;
    }

    /// <summary>With nothing but sea, land and sky.</summary>
    private static T Bare<T>(FullFire battle, Func<T> measure)
    {
        void Show(bool on)
        {
            (battle.Fires, battle.Tells, CombatHUD.Instance!.Object.Active) = (on, on, on);
            foreach (var boat in InstanceController.Instance!.Boats.Values)
                boat.MeshRoot!.Active = on;
            foreach (var effect in on ? [] : Engine.Scenes.FindAll<Particles>())
                effect.Stop(true);
        }
        Show(false);
        var measured = measure();
        Show(true);
        return measured;
    }

    /// <summary>The first seconds, in which each shot and effect appears for the first time.</summary>
    private static void FirstSights(Action step)
    {
        var seen = new HashSet<string>();
        var frames = new List<(double Milliseconds, double Compiled, double Collected, string New)>();
        for (var i = 0; i < 12 / Frame; i++)
        {
            var (compiled, collected) = (JitInfo.GetCompilationTime(true), GC.GetTotalPauseDuration());
            var start = ThreadClock.Milliseconds;
            step();
            var took = ThreadClock.Milliseconds - start;
            frames.Add((took, (JitInfo.GetCompilationTime(true) - compiled).TotalMilliseconds, (GC.GetTotalPauseDuration() - collected).TotalMilliseconds,
                string.Join(", ", Engine.Scenes.Roots.Select(r => r.Name).Where(seen.Add))));
        }
        var usual = frames.Select(f => f.Milliseconds).Order().ElementAt(frames.Count / 2);
        var hitches = frames.Where(f => f.Milliseconds > Hitch * usual).ToList();
        Console.WriteLine($"First {frames.Count} frames, main thread: usual {usual:0.0} ms, longest {frames.Max(f => f.Milliseconds):0.0} ms, {hitches.Count} over {Hitch} × usual (wanted: none)");
        foreach (var (milliseconds, compiled, collected, news) in hitches.OrderByDescending(h => h.Milliseconds).Take(12))
            Console.WriteLine($"  {milliseconds,6:0.0} ms, compiling {compiled:0.0}, collecting {collected:0.0}; new: {news}");
        Console.WriteLine($"  compiled in all {frames.Sum(f => f.Compiled):0} ms, most in a frame {frames.Max(f => f.Compiled):0.0} ms; collected {frames.Sum(f => f.Collected):0} ms, at most {frames.Max(f => f.Collected):0.0} ms");
    }
}
