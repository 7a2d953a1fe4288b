using System.Numerics;

namespace Zorth.Rules.Waves;

/// <summary>
/// The moving waves of a map, the same for client and server: the height and the slope of the water at a place and time.
/// Most values are read from a <see cref="WaveGrid"/> that <see cref="Cover"/> computes ahead. Any thread may read.
/// </summary>
public sealed class WaveField
{
    /// <summary>The distance between the samples of the grid; slopes are measured over it too.</summary>
    public const float StepSize = 0.6875f;

    public const uint Seed = 24301;

    private const float InverseStep = 1 / StepSize;

    private readonly SimplexNoise2D m_noise = new(Seed);
    private readonly Vector2 m_min, m_max;
    private readonly AmplitudeMap? m_amplitudes;
    private volatile WaveGrid? m_grid;
    private Task<WaveGrid>? m_next;

    /// <param name="scale">Noise units a world unit.</param>
    /// <param name="velocity">World units a second.</param>
    /// <param name="min">The lower corner of the area for which values are needed; <paramref name="max"/> is the upper one.</param>
    public WaveField(Vector2 scale, Vector2 velocity, float amplitudeMultiplier, float amplitudeShift, AmplitudeMap? amplitudes, Vector2 min, Vector2 max)
    {
        (Scale, Velocity, AmplitudeMultiplier, AmplitudeShift) = (scale, velocity, amplitudeMultiplier, amplitudeShift);
        (m_amplitudes, m_min, m_max) = (amplitudes, min, max);
    }

    public Vector2 Scale { get; }

    public Vector2 Velocity { get; }

    public float AmplitudeMultiplier { get; }

    public float AmplitudeShift { get; }

    public WaveGrid? Grid => m_grid;

    /// <summary>
    /// Makes sure that the precomputed grid covers a moment; call it regularly. Only the first grid, or one after a leap in time, is computed at once;
    /// the next one is made on another thread before the old one ends.
    /// </summary>
    /// <param name="seconds">The time span that a new grid covers.</param>
    public void Cover(float time, float seconds)
    {
        var grid = m_grid;
        if (grid != null && time >= grid.From && time <= grid.To)
        {
            if (m_next == null && time > grid.To - 20)
                m_next = Begin(grid.To - 20, seconds);
            return;
        }
        var next = m_next?.Result;
        m_next = null;
        m_grid = next != null && time >= next.From && time <= next.To ? next : Make(time, seconds);
    }

    private Task<WaveGrid> Begin(float from, float seconds) => Task.Run(() => Make(from, seconds));

    private WaveGrid Make(float from, float seconds) => new(m_noise, Scale, Velocity, StepSize, m_min, m_max, from, from + MathF.Max(seconds, 30));

    public float SampleAmplitude(float x, float z) =>
        m_amplitudes == null ? AmplitudeMultiplier + AmplitudeShift : m_amplitudes.Sample(x, z) * AmplitudeMultiplier + AmplitudeShift;

    /// <summary>The height of the water; 0 outside the grid.</summary>
    public float Height(float x, float z, float time)
    {
        if (!Find(x, z, time, out var cell))
            return 0;
        return cell.Blend(cell.Q00.Height, cell.Q10.Height, cell.Q01.Height, cell.Q11.Height) * SampleAmplitude(x, z);
    }

    /// <summary>The direction that points up from the water's surface; not of length 1.</summary>
    public Vector3 Normal(float x, float z, float time)
    {
        if (!Find(x, z, time, out var cell))
            return Vector3.UnitY;
        var normal = cell.Blend(cell.Q00.Normal, cell.Q10.Normal, cell.Q01.Normal, cell.Q11.Normal);
        var amplitude = SampleAmplitude(x, z);
        return new Vector3(amplitude * normal.X, normal.Y, amplitude * normal.Z);
    }

    /// <summary>The normal as <see cref="Normal"/> has it, and the height in W.</summary>
    public Vector4 NormalAndHeight(float x, float z, float time)
    {
        var all = UnitNormalAndHeight(x, z, time);
        var amplitude = SampleAmplitude(x, z);
        return new Vector4(amplitude * all.X, all.Y, amplitude * all.Z, amplitude * all.W);
    }

    /// <summary>Normal and height (in W) for waves of amplitude 1.</summary>
    public Vector4 UnitNormalAndHeight(float x, float z, float time) =>
        Find(x, z, time, out var cell) ? cell.Blend(cell.Q00.Values, cell.Q10.Values, cell.Q01.Values, cell.Q11.Values) : Vector4.UnitY;

    /// <summary>The exact height, computed without the grid: for shots, which must hit the water in the same frame on client and server.</summary>
    public float HeightAccurate(float x, float z, float time) => Noise(x, z, time) * SampleAmplitude(x, z);

    /// <summary>The exact normal of length 1, and the exact height in W.</summary>
    public Vector4 NormalAndHeightAccurate(float x, float z, float time)
    {
        var amplitude = SampleAmplitude(x, z);
        var height = Noise(x, z, time) * amplitude;
        var dx = Noise(x + StepSize, z, time) * amplitude - height;
        var dz = Noise(x, z + StepSize, time) * amplitude - height;
        return new Vector4(Vector3.Normalize(new Vector3(-dx, StepSize, -dz)), height);
    }

    public bool IsOverWater(Vector3 point, float time) => point.Y > Height(point.X, point.Z, time);

    private float Noise(float x, float z, float time) => m_noise.Generate(Scale.X * (x + Velocity.X * time), Scale.Y * (z + Velocity.Y * time));

    /// <summary>Finds the four samples round a place; false outside the grid.</summary>
    private bool Find(float x, float z, float time, out Cell cell)
    {
        cell = default;
        if (m_grid is not { } grid)
            return false;
        var u = (x + Velocity.X * time) * InverseStep;
        var v = (z + Velocity.Y * time) * InverseStep;
        var (left, low) = (MathF.Floor(u), MathF.Floor(v));
        var i = (int)left - grid.FirstX;
        var j = (int)low - grid.FirstZ;
        if ((uint)i >= (uint)(grid.SizeX - 1) || (uint)j >= (uint)(grid.SizeZ - 1))
            return false;
        var at = i + grid.SizeX * j;
        var samples = grid.Samples;
        cell = new Cell(samples[at], samples[at + 1], samples[at + grid.SizeX], samples[at + grid.SizeX + 1], u - left, v - low);
        return true;
    }

    private readonly record struct Cell(SByte4 Q00, SByte4 Q10, SByte4 Q01, SByte4 Q11, float X, float Z)
    {
        private float W00 => (1 - X) * (1 - Z);
        private float W10 => X * (1 - Z);
        private float W01 => (1 - X) * Z;
        private float W11 => X * Z;

        public float Blend(float a, float b, float c, float d) => W00 * a + W10 * b + W01 * c + W11 * d;
        public Vector3 Blend(Vector3 a, Vector3 b, Vector3 c, Vector3 d) => W00 * a + W10 * b + W01 * c + W11 * d;
        public Vector4 Blend(Vector4 a, Vector4 b, Vector4 c, Vector4 d) => W00 * a + W10 * b + W01 * c + W11 * d;
    }
}
