using System.Numerics;

namespace Zorth.Engine;

/// <summary>Waves on open water: their height, and the scale and speed of their noise.</summary>
public readonly record struct MapWaves(float Height, float Scale, Vector2 Drift);
