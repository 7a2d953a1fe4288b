using BenchmarkDotNet.Attributes;
using Zorth.Client.Ui;
using Zorth.Engine;

namespace Zorth.Benchmarks;

/// <summary>One frame of a list that is being scrolled: how long it is must not matter.</summary>
public class ListBenchmarks
{
    private HeadlessLoop m_loop = null!;
    private RecyclingScroll m_list = null!;
    private int m_frame;

    [Params(100, 10000)]
    public int Rows;

    [GlobalSetup]
    public void Open()
    {
        m_loop = new HeadlessLoop();
        var canvas = new SceneObject("Canvas", true);
        canvas.AddComponent<Canvas>();
        Engine.Scenes.Add(canvas);
        Content.Load<SceneObject>("tests/lists")!.Copy(canvas);
        m_list = canvas.GetInChildren<RecyclingScroll>()!;
        m_list.OnPopulate += (entry, index) => entry.Find("Row/Name")!.Require<Label>().Text = index.ToString();
        m_list.Prepare(Rows);
        m_loop.Step(10);
    }

    [GlobalCleanup]
    public void Close() => m_loop.Dispose();

    [Benchmark]
    public void Frame()
    {
        // To and fro over the first fifty rows, half a row a frame.
        m_list.Content!.AnchoredPosition = new(0, Math.Abs(m_frame++ % 200 - 100) * 60);
        m_loop.Step();
    }
}
