using System.Numerics;

namespace Zorth.Rules.Motion;

/// <summary>A box in a ship's own space: its middle, and half its size.</summary>
public readonly record struct HitBox(Vector3 Centre, Vector3 Extents)
{
    /// <summary>The radius of the circle that stands for the ship in collisions with walls, on client and server.</summary>
    public float Radius => MathF.Max(Extents.X, Extents.Z);
}
