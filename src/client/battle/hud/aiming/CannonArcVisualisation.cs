using Zorth.Client.Battle.Combat;
using Zorth.Engine;

namespace Zorth.Client.Battle.Hud;

/// <summary>A small mark where the ball falls into the water; none where it meets anything else.</summary>
public sealed class CannonArcVisualisation : TargetAreaVisualisation
{
    [Bound] private Colour m_water = new(0, 1, 0);

    protected override float Reach => 0.4f;

    protected override Colour ColourFor(Projectile.CollisionType type) => type == Projectile.CollisionType.WATER ? m_water : Colour.Clear;
}
