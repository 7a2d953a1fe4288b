using System.Numerics;

namespace Zorth.Engine;

/// <summary>The state of one particle. Times are in seconds, angles in radians.</summary>
public struct Particle
{
    public Vector3 Position;
    public Vector3 Velocity;

    /// <summary>How many seconds it still lives.</summary>
    public float Life;
    public float StartLife;
    public float Size;
    public float Angle;
    public float Spin;
    public Colour Colour;
    internal int Cell;

    /// <summary>Its age as a share of its life: 0 at the start, 1 at the end.</summary>
    public readonly float Age => StartLife > 0 ? Math.Clamp(1 - Life / StartLife, 0, 1) : 1;
}
