namespace Zorth.Rules.Motion;

/// <summary>The helm in one frame, both from -1 to 1.</summary>
public readonly record struct PlayerInput(float Turning, float Throttle);
