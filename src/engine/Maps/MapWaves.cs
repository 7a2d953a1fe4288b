using System.Numerics;

namespace Zorth.Engine;

/// <summary>The waves on open water: their height, and the scale and velocity of their noise.</summary>
public readonly record struct MapWaves(float Height, float Scale, Vector2 Drift);
