using System.Numerics;

namespace Zorth.Engine;

/// <summary>One of many. Times in seconds, angles in radians.</summary>
public struct Particle
{
    public Vector3 Position;
    public Vector3 Velocity;

    /// <summary>What is left of its life.</summary>
    public float Life;
    public float StartLife;
    public float Size;
    public float Angle;
    public float Spin;
    public Colour Colour;
    internal int Cell;

    /// <summary>0 when new, 1 at its end.</summary>
    public readonly float Age => StartLife > 0 ? Math.Clamp(1 - Life / StartLife, 0, 1) : 1;
}
