using System.Numerics;
using Zorth.Engine;
using Zorth.Rules.Walls;
using Zorth.Rules.Waves;

namespace Zorth.Rules.Motion;

/// <summary>Creates the simulated waves and walls of a map, the same for client and server.</summary>
public static class MapSimulation
{
    /// <summary>How far the sea reaches beyond the field's edge.</summary>
    private const float Margin = 45;

    /// <summary>For how many seconds the heights of the waves are computed ahead.</summary>
    public const float WaveSeconds = 600;

    public static ShipSimulation Create(MapFile map, Vector2 waveScale, Vector2 waveVelocity, float amplitudeMultiplier, float amplitudeShift) =>
        new(MakeWaves(map, waveScale, waveVelocity, amplitudeMultiplier, amplitudeShift), MakeCollider(map), new PlaneVector(waveVelocity.X, waveVelocity.Y));

    /// <summary>Uses the waves that the map file describes.</summary>
    public static ShipSimulation Create(MapFile map) => Create(map, new Vector2(map.Waves.Scale), map.Waves.Drift, map.Waves.Height, 0);

    public static WaveField MakeWaves(MapFile? map, Vector2 scale, Vector2 velocity, float amplitudeMultiplier, float amplitudeShift)
    {
        var reach = map == null ? new Vector2(75) : new Vector2(map.HalfWidth + Margin, map.HalfHeight + Margin);
        var amplitudes = map == null ? null : new AmplitudeMap(map.Amplitudes.Values, map.Amplitudes.Resolution, map.Amplitudes.Size);
        return new WaveField(scale, velocity, amplitudeMultiplier, amplitudeShift, amplitudes, -reach, reach);
    }

    public static ShipCollider MakeCollider(MapFile map) =>
        new([.. map.Water.Points.Select(p => new Vector3(p.X, 0, p.Y))], map.Water.Indices);
}
