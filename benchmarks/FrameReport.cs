/*
 * Measures frames and prints their time, processor use, allocations and drawing. Run starts with
 * the battle, then compares an empty scene with one of many objects, then paints a screen full of
 * buttons. All go through Measure, which takes any action as one frame, and Tell, which prints one
 * line for each result.
 */
using System.Diagnostics;
using System.Numerics;
using Zorth.Engine;

namespace Zorth.Benchmarks;

/// <summary>
/// What one frame costs, by cause. Other programs disturb every number alike, so only the shares within one run count. Needs a
/// screen, if only a virtual one.
/// </summary>
internal static class FrameReport
{
    private const int Frames = 200;

    /// <summary>
    /// Milliseconds is real time of a quick frame, Processor the mean over all threads of the
    /// process, Bytes the mean of the calling thread alone.
    /// </summary>
    internal record struct Cost(double Milliseconds, double Processor, long Bytes, (int Calls, int Triangles) Drawn);

    public static void Run()
    {
        BattleFrames.Run();
        Objects();
        Screen();
    }

    internal static Cost Measure(Action step, Func<(int, int)>? drawn = null, int frames = Frames)
    {
        // Frames to warm up, which are not counted.
        for (var i = 0; i < 20; i++)
            step();
        var process = Process.GetCurrentProcess();
        // The array is made before the bytes are read, so it is not in the count.
        var (times, before, bytes) = (new double[frames], process.TotalProcessorTime, GC.GetAllocatedBytesForCurrentThread());
        for (var i = 0; i < frames; i++)
        {
            var start = Stopwatch.GetTimestamp();
            step();
            times[i] = Stopwatch.GetElapsedTime(start).TotalMilliseconds;
        }
        // A whole division: fewer bytes than frames show as 0.
        bytes = (GC.GetAllocatedBytesForCurrentThread() - bytes) / frames;
        // Process keeps the values it has read; without this the processor time could be the old
        // one.
        process.Refresh();
        // The quicker frames are those that other programs disturbed least.
        Array.Sort(times);
        // One fifth of the way up the sorted times: the one at 40 of 200, at 6 of 30. What was
        // drawn is asked once, after the last frame.
        return new Cost(times[frames / 5], (process.TotalProcessorTime - before).TotalMilliseconds / frames, bytes, drawn?.Invoke() ?? default);
    }

    /// <summary>
    /// With a whole of 4 ms, a cost of 8 ms is told as 0.50 of its frame rate.
    /// </summary>
    internal static void Tell(string what, Cost cost, Cost? of = null) =>
        Console.WriteLine($"{what,-34}{cost.Milliseconds,8:0.00} ms {cost.Processor,8:0.0} ms of all cores {cost.Bytes,8} bytes {cost.Drawn.Calls,5} calls {cost.Drawn.Triangles,7} triangles"
            + (of is { } whole ? $"   {whole.Milliseconds / cost.Milliseconds:0.00} of its frame rate" : ""));

    private sealed class Busy : Behaviour
    {
        private float m_sum;

        protected internal override void OnUpdate() => m_sum += GameTime.Delta;
    }

    private static void Objects()
    {
        using var loop = new HeadlessLoop();
        // Measured before the objects exist, as both use the same loop.
        var empty = Measure(() => loop.Step());
        for (var i = 0; i < 100; i++)
        {
            var group = SceneObject.Create("Group");
            for (var k = 0; k < 100; k++)
            {
                var o = SceneObject.Create("Object", group);
                // 20 of the 100 in each group, which makes the 2,000 updates.
                if (k % 5 == 0)
                    o.AddComponent<Busy>();
            }
        }
        Tell("10,000 objects, 2,000 updates", Measure(() => loop.Step()));
        Tell("  … an empty scene", empty);
    }

    private static void Screen()
    {
        using var window = new GameWindow("Benchmark", (1600, 900)) { FrameLimit = 0 };
        var canvas = new SceneObject("Canvas", true);
        canvas.AddComponent<Canvas>();
        Engine.Scenes.Add(canvas);
        var button = Content.Load<SceneObject>("ui/button")!;
        for (var i = 0; i < 400; i++)
        {
            // Twenty to a row: number 25 stands in column 5 of row 1, at (685, 85). Anchors and
            // pivot at zero make that the place of its corner.
            var copy = button.Copy(canvas);
            copy.Rect.AnchorMin = copy.Rect.AnchorMax = copy.Rect.Pivot = Vector2.Zero;
            (copy.Rect.AnchoredPosition, copy.Rect.SizeDelta) = (new Vector2(i % 20 * 135 + 10, i / 20 * 75 + 10), new Vector2(125, 66));
            copy.GetInChildren<Label>()!.Text = $"No {i}";
        }
        Tell("400 buttons with their texts", Measure(() => window.Step(1 / 60f), () => window.Drawn));
        GameLoop.Reset();
    }
}
