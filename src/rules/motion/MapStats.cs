namespace Zorth.Rules.Motion;

/// <summary>What a map does to the ships on it: the drift of its water.</summary>
public readonly record struct MapStats(PlaneVector WaveVelocity);
