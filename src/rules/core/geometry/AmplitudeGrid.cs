namespace Zorth;

/// <summary>A square grid of wave heights round the map's centre, read from any thread.</summary>
public sealed class AmplitudeGrid
{
    private readonly float[] m_map;
    private readonly int m_resolution;
    private readonly float m_extent;
    private readonly float m_inverseStep;
    private readonly float m_constantHeight;
    private readonly bool m_isConstantHeight;

    /// <param name="map">Column + resolution × row, columns along x, rows along z; null or empty for 1 everywhere.</param>
    public AmplitudeGrid(int resolution, float size, float[]? map)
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
