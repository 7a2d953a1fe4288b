/*
 * Measures the step of a windowless loop after different amounts of change to one screen. Setup
 * fills the screen with 250 tiles and steps three times, so that the first work on them isn't
 * measured with the rest. Moved and Changed share m_count to make each call differ from the one
 * before.
 */
using System.Numerics;
using BenchmarkDotNet.Attributes;
using Zorth.Engine;

namespace Zorth.Benchmarks;

/// <summary>A screen with 1,500 visible elements: what a frame costs in which nothing, something or everything on it changed.</summary>
public class UiBenchmarks
{
    private HeadlessLoop m_loop = null!;
    private SceneObject m_screen = null!;
    private readonly List<Label> m_labels = [];
    private int m_count;

    [GlobalSetup]
    public void Setup()
    {
        m_loop = new HeadlessLoop();
        var canvas = new SceneObject("Canvas", true);
        canvas.AddComponent<Canvas>();
        Engine.Scenes.Add(canvas);
        m_screen = SceneObject.Create("Screen", canvas);
        m_screen.Rect.Fill();
        var tile = Content.Load<SceneObject>("ui/tile")!;
        for (var i = 0; i < 250; i++)
        {
            // A tile has six things to see.
            var made = tile.Copy(m_screen);
            // Whole-number division makes 25 columns and 10 rows, from (-1260, -640) to (1260,
            // 620).
            made.Rect.AnchoredPosition = new Vector2(i % 25 * 105 - 1260, i / 25 * 140 - 640);
            var label = made.GetInChildren<Label>(true)!;
            label.Text = $"{i}";
            m_labels.Add(label);
        }
        m_loop.Step(3);
    }

    [GlobalCleanup]
    public void Cleanup() => m_loop.Dispose();

    [Benchmark(Baseline = true, Description = "nothing changed")]
    public void Still() => m_loop.Step();

    [Benchmark(Description = "everything moved")]
    public void Moved()
    {
        // Swings between 0 and 5, because setting the same position again would move nothing.
        m_screen.Rect.AnchoredPosition = new Vector2(m_count++ % 2 * 5, 0);
        m_loop.Step();
    }

    [Benchmark(Description = "25 numbers changed")]
    public void Changed()
    {
        // The count goes on by 25 a call, so the first label shows 10, 35, 60, 85, then 20: two
        // digits each time, and a new number.
        for (var i = 0; i < 25; i++)
            m_labels[i].Text = (m_count++ % 90 + 10).ToString(System.Globalization.CultureInfo.InvariantCulture);
        m_loop.Step();
    }

    [Benchmark(Description = "a dialog opened")]
    public void Opened()
    {
        var dialog = Content.Load<SceneObject>("tests/itemdialog")!.Copy(m_screen);
        m_loop.Step();
        // Keeps dialogs from piling up over the calls; loading and destroying are part of the
        // measured time.
        dialog.DestroyNow();
    }
}
