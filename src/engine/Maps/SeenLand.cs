using System.Numerics;

namespace Zorth.Engine;

/// <summary>The visible land of a map, for its shadows on the water and for explosions on rocks. The prisms that stop shells and sight are a little wider.</summary>
public sealed class SeenLand
{
    private readonly TriangleTree m_land;

    /// <summary>The shadows on the water, from 0 to 1.</summary>
    public MapGrid Shadows { get; }

    internal SeenLand(TriangleTree land, MapGrid shadows) => (m_land, Shadows) = (land, shadows);

    /// <summary>The distance to the land in a direction; null if there is none within the length.</summary>
    public float? FindHit(Vector3 from, Vector3 direction, float length) => m_land.Hit(from, direction, length)?.Way;

    /// <summary>
    /// The place to show the explosion of a shot that was stopped by land: on the visible rock ahead of it or, if there is none, on the ground below its way.
    /// </summary>
    public Vector3 FindExplosionPlace(Vector3 at, Vector3 way)
    {
        const float AHEAD = 4;
        if (way.LengthSquared() < 1e-8f)
            return at;
        way = Vector3.Normalize(way);
        for (var fall = 0; fall < 4; fall++)
        {
            var direction = Vector3.Normalize(way - Vector3.UnitY * (0.5f * fall));
            if (FindHit(at - direction * 0.3f, direction, AHEAD) is { } met)
                return at + direction * (met - 0.35f);
        }
        return at;
    }
}
