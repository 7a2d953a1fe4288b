using System.Numerics;
using BenchmarkDotNet.Attributes;
using Zorth.Battle;

namespace Zorth.Benchmarks;

/// <summary>The sums of a battle's frame: waves, ships, walls.</summary>
public class SimulationBenchmarks
{
    private readonly WaveField m_waves = new(new(0.11f), new(1, 0.6f), 0.25f, 0, null, new(-75), new(75));
    private readonly PhysicsState[] m_ships = new PhysicsState[10];
    private ShipSimulation m_sim = null!;
    private uint m_frame;

    [GlobalSetup]
    public void Setup()
    {
        m_waves.Cover(0, 400);
        var vertices = new List<Vector3>();
        var indices = new List<int>();
        // Water of cells 1.1 wide with islands of one cell each.
        for (var j = 0; j < 80; j++)
        {
            for (var i = 0; i < 80; i++)
            {
                if (i % 9 == 4 && j % 7 == 3)
                    continue;
                var k = vertices.Count;
                vertices.AddRange([At(i, j), At(i + 1, j), At(i + 1, j + 1), At(i, j + 1)]);
                indices.AddRange([k, k + 1, k + 2, k, k + 2, k + 3]);
            }
        }
        m_sim = new ShipSimulation(m_waves, new ShipCollider([.. vertices], indices.ToArray()), new(1, 0.6f));

        static Vector3 At(int i, int j) => new(i * 1.1f - 43.9f, 0, j * 1.1f - 43.9f);
    }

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
            ref var ship = ref m_ships[i];
            m_sim.Step(ref ship, m_frame, ship.Time.PlusFrames(1), new PlayerInput(i % 3 - 1, 1), stats, 0.9f);
        }
        m_frame = (m_frame + 1) % 9000;
    }
}
