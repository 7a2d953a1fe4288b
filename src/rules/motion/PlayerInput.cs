namespace Zorth.Rules.Motion;

/// <summary>How the player steers in one frame, both values from -1 to 1; positive turns to starboard and goes ahead.</summary>
public readonly record struct PlayerInput(float Turning, float Throttle);
