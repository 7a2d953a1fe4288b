using System.Numerics;

namespace Zorth;

/// <summary>How high the waves go at each place of a map: a square grid of factors round the map's centre. Any thread may read it.</summary>
public sealed class AmplitudeMap
{
    private readonly float[] m_map;
    private readonly int m_resolution;
    private readonly float m_extent;
    private readonly float m_inverseStep;
    private readonly float m_constantHeight;
    private readonly bool m_isConstantHeight;

    /// <param name="map">Column + resolution × row, columns along x, rows along z; null or empty for 1 everywhere.</param>
    /// <param name="resolution">Samples a side.</param>
    /// <param name="size">The side's length in the world.</param>
    public AmplitudeMap(float[]? map = null, int resolution = 75, float size = 200)
    {
        m_map = map ?? [];
        m_resolution = resolution;
        m_extent = size * 0.5f;
        m_inverseStep = 1 / (size / (resolution - 1));
        m_constantHeight = 1;
        m_isConstantHeight = true;
        if (m_map.Length == 0)
            return;
        if (m_map.Length != resolution * resolution)
            throw new ArgumentException($"{m_map.Length} samples do not fill a grid of {resolution} × {resolution}", nameof(map));
        Max = m_map.Max();
        m_isConstantHeight = !m_map.AsSpan().ContainsAnyExcept(m_map[0]);
        if (m_isConstantHeight)
            m_constantHeight = m_map[0];
    }

    /// <summary>The largest sample; 0 without a map.</summary>
    public float Max { get; }

    /// <param name="position">Its Y is the world's z.</param>
    public float Sample(Vector2 position) => Sample(position.X, position.Y);

    public float Sample(float x, float z)
    {
        if (m_isConstantHeight || !(x > -m_extent && x < m_extent - 1 && z > -m_extent && z < m_extent - 1))
            return m_constantHeight;
        var fx = (m_extent + x) * m_inverseStep;
        var fz = (m_extent + z) * m_inverseStep;
        var (cx, cz) = ((int)fx, (int)fz);
        var (tx, tz) = (fx - cx, fz - cz);
        var at = cx + m_resolution * cz;
        return m_map[at] * (1 - tx) * (1 - tz) + m_map[at + 1] * tx * (1 - tz)
            + m_map[at + m_resolution] * (1 - tx) * tz + m_map[at + m_resolution + 1] * tx * tz;
    }
}
