using Zorth.Client.Battle.Combat;
using Zorth.Engine;

namespace Zorth.Client.Battle.Hud;

/// <summary>Shows the path of a cannonball, and a small mark if it would fall into the water.</summary>
public sealed class CannonArcVisualisation : TargetAreaVisualisation
{
    [Bound] private Colour m_water = new(0, 1, 0);

    protected override float Reach => 0.4f;

    protected override Colour ColourFor(Projectile.CollisionType type) => type == Projectile.CollisionType.WATER ? m_water : Colour.Clear;
}
