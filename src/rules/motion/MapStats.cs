namespace Zorth.Rules.Motion;

/// <summary>What a map contributes to the movement of its ships: the velocity of its waves.</summary>
public readonly record struct MapStats(PlaneVector WaveVelocity);
