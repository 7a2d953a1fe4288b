using System.Numerics;

namespace Zorth.Engine;

/// <summary>The land as it is seen: where it keeps the sun off the water, and where a line meets it. Its walls for shells and sight are wider.</summary>
public sealed class SeenLand
{
    private readonly TriangleTree m_land;

    /// <summary>0 to 1 for the sea round the field.</summary>
    public MapGrid Shadows { get; }

    internal SeenLand(TriangleTree land, MapGrid shadows) => (m_land, Shadows) = (land, shadows);

    /// <summary>How far along a direction land is met; null if it isn't within the length.</summary>
    public float? Meet(Vector3 from, Vector3 direction, float length) => m_land.Hit(from, direction, length)?.Way;

    /// <summary>
    /// Where something bursts that a wall stopped on its way: on the rock ahead of it or, where there is none, on the ground that it would have come down on.
    /// </summary>
    public Vector3 Burst(Vector3 at, Vector3 way)
    {
        const float AHEAD = 4;
        if (way.LengthSquared() < 1e-8f)
            return at;
        way = Vector3.Normalize(way);
        for (var fall = 0; fall < 4; fall++)
        {
            var direction = Vector3.Normalize(way - Vector3.UnitY * (0.5f * fall));
            if (Meet(at - direction * 0.3f, direction, AHEAD) is { } met)
                return at + direction * (met - 0.35f);
        }
        return at;
    }
}
