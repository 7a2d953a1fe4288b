/*
 * Measures the wave field and the ship simulation on a single map, chosen from the content's maps
 * folder. Setup has to run first, since the benchmarks read m_sim or m_waves. They share m_frame,
 * which moves on with each call, so that successive calls ask about different moments.
 */
using System.Numerics;
using BenchmarkDotNet.Attributes;
using Zorth.Engine;
using Zorth.Rules.Motion;
using Zorth.Rules.Waves;

namespace Zorth.Benchmarks;

/// <summary>The sums of a battle's frame: waves, ships, walls.</summary>
public class SimulationBenchmarks
{
    private readonly PhysicsState[] m_ships = new PhysicsState[10];
    private ShipSimulation m_sim = null!;
    private WaveField m_waves = null!;
    private uint m_frame;

    [GlobalSetup]
    public void Setup()
    {
        // The one with the most walls.
        m_sim = Directory.GetFiles(Path.Combine(Content.Root, "maps"), "*.txt")
            .Select(file => MapSimulation.Create(MapFile.Read(file)))
            .MaxBy(map => map.Collider!.Data.Edges.Count)!;
        m_waves = m_sim.Waves!;
        m_waves.Cover(0, 400);
    }

    /// <summary>
    /// The remainder is taken before the division, so time runs from 0 to just under 300 and starts
    /// again: call 9000 asks for 0 once more.
    /// </summary>
    [Benchmark(Baseline = true, Description = "wave height, exact")]
    public float Exact() => m_waves.HeightAccurate(3, 4, m_frame++ % 9000 / 30f);

    [Benchmark(Description = "wave height")]
    public float Height() => m_waves.Height(3, 4, m_frame++ % 9000 / 30f);

    [Benchmark(Description = "wave normal")]
    public Vector3 Normal() => m_waves.Normal(3, 4, m_frame++ % 9000 / 30f);

    [Benchmark(Description = "one frame of ten ships")]
    public void TenShips()
    {
        var stats = new ShipStats { AccelerationForce = 1.4f, DecelerationForce = 0.9f, Speed = 1.85f, Agility = 1, SlideFactor = 0.3f, UphillEffect = 0.5f, DownhillEffect = 0.35f };
        for (var i = 0; i < m_ships.Length; i++)
        {
            // A reference into the array, so what Step writes stays there and the ships sail on
            // from call to call.
            ref var ship = ref m_ships[i];
            m_sim.Step(ref ship, m_frame, ship.Time.PlusFrames(1), new PlayerInput(i % 3 - 1, 1), stats, 0.9f);
        }
        m_frame = (m_frame + 1) % 9000;
    }

    [Benchmark(Description = "look-ahead of 3 s for a wall")]
    public bool Sweep()
    {
        // The heading turns by 0.1 radians a call, while the speed stays 2.6.
        var (sin, cos) = MathF.SinCos(m_frame++ * 0.1f);
        var ship = new PhysicsState { Velocity = new Vector3(sin, 0, cos) * 2.6f };
        return m_sim.Collider!.Sweep(0.9f, ship, 90, out _) != null;
    }
}
