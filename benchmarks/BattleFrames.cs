using System.Diagnostics;
using Zorth.Battle;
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

    public static void Run()
    {
        using var window = new GameWindow("Benchmark", 1280, 720) { FrameLimit = 0 };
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
        battle.Fight();
        FirstSights(Step);

        var all = FrameReport.Measure(Step, Drawn);
        battle.Fires = false;
        for (var i = 0; i < 6 / Frame; i++)
            Step();
        var quiet = FrameReport.Measure(Step, Drawn);
        battle.Tells = false;
        var still = FrameReport.Measure(Step, Drawn);
        CombatHUD.Instance!.Object.Active = false;
        var bare = FrameReport.Measure(Step, Drawn);
        foreach (var boat in InstanceController.Instance!.Boats.Values)
            boat.MeshRoot!.Active = false;
        var sea = FrameReport.Measure(Step, Drawn);
        FrameReport.Tell("ten ships in full fire", all);
        FrameReport.Tell("  … under way, without shots", quiet);
        FrameReport.Tell("  … without messages", still);
        FrameReport.Tell("  … without the screen's parts", bare);
        FrameReport.Tell("  … without ships: the sea", sea);
        Console.WriteLine($"The battle reaches {sea.Milliseconds / all.Milliseconds:0.00} of the frame rate of its sea (wanted: 0.50 or more).");
        battle.Close();
        GameLoop.Reset();
    }

    /// <summary>The first seconds, in which each shot and effect appears for the first time.</summary>
    private static void FirstSights(Action step)
    {
        var seen = new HashSet<string>();
        var frames = new List<(double Milliseconds, int Collections, string New)>();
        for (var i = 0; i < 12 / Frame; i++)
        {
            var collections = GC.CollectionCount(0);
            var start = Stopwatch.GetTimestamp();
            step();
            var took = Stopwatch.GetElapsedTime(start).TotalMilliseconds;
            frames.Add((took, GC.CollectionCount(0) - collections, string.Join(", ", Engine.Scenes.Roots.Select(r => r.Name).Where(seen.Add))));
        }
        var usual = frames.Select(f => f.Milliseconds).Order().ElementAt(frames.Count / 2);
        var hitches = frames.Where(f => f.Milliseconds > Hitch * usual).ToList();
        Console.WriteLine($"First {frames.Count} frames: usual {usual:0.0} ms, longest {frames.Max(f => f.Milliseconds):0.0} ms, {hitches.Count} over {Hitch} × usual (wanted: none)");
        foreach (var (milliseconds, collections, news) in hitches.OrderByDescending(h => h.Milliseconds).Take(12))
            Console.WriteLine($"  {milliseconds,6:0.0} ms  {(collections > 0 ? "garbage collected, " : "")}new: {news}");
    }
}
