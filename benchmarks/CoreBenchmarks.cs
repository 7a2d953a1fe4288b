/*
 * Times small building blocks one by one: event, ring buffer, input window, noise and sweep. Setup
 * fills the event and the ring once, and the benchmarks go on from the state that earlier calls
 * left. The plain calls are the baseline for the event, as both run the same eight delegates.
 */
using BenchmarkDotNet.Attributes;

namespace Zorth.Benchmarks;

/// <summary>What everything above calls thousands of times a second; none of it may allocate.</summary>
public class CoreBenchmarks
{
    private readonly ZorthEvent<int> m_event = new();
    private readonly Action<int>[] m_plain = new Action<int>[8];
    private readonly CircularBuffer<double> m_ring = new(60);
    private readonly DeltaWindow<float> m_window = new(30, 0);
    private readonly SimplexNoise2D m_noise = new(24301);
    private int m_sum;
    private float m_at;

    [GlobalSetup]
    public void Setup()
    {
        for (var i = 0; i < m_plain.Length; i++)
        {
            // Each delegate needs its own copy; with i itself all would multiply by 8, its value
            // after the loop.
            var k = i;
            m_event.AddListener(m_plain[i] = n => m_sum += n * k);
        }
        for (var i = 0; i < 100; i++)
            m_ring.Add(i);
    }

    [Benchmark(Baseline = true, Description = "8 plain calls")]
    public void Calls()
    {
        foreach (var call in m_plain)
            call(1);
    }

    [Benchmark(Description = "event with 8 listeners")]
    public void Invoke() => m_event.Invoke(1);

    [Benchmark(Description = "ring: add, search")]
    public int Ring()
    {
        // Each value is one more than the last, so the ring stays in rising order, which the
        // search relies on.
        m_ring.Add(m_ring[-1] + 1);
        return m_ring.LowerBound(m_ring[0] + 20);
    }

    [Benchmark(Description = "input window: push")]
    public void Window() => m_window.Push(m_at++ % 5 < 3 ? 0 : 1);

    [Benchmark(Description = "noise")]
    public float Noise() => m_noise.Generate(m_at += 0.37f, 1.9f);

    /// <summary>
    /// A circle of radius 1 that falls from height 3 to -1 touches the segment at height 1, so
    /// there is a result to read.
    /// </summary>
    [Benchmark(Description = "sweep against a segment")]
    public float Sweep() => Sweeper.SweepCircleLineSegment(new Circle(new(5, 3), new(0, -4), 1), new(0, 0), new(10, 0))!.Value.Begin;
}
