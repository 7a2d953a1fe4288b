using Zorth.Client.Battle.Combat;
using Zorth.Engine;

namespace Zorth.Client.Battle.Hud;

/// <summary>Shows the path of a mortar's shell and the circle in which it does damage, which is dark if the shell would hit land.</summary>
public sealed class MortarArcVisualisation : TargetAreaVisualisation
{
    [Bound] private Colour m_good = new(0, 1, 0);
    [Bound] private Colour m_wasted = Colour.Black;

    protected override float Reach => Skill.Static.AimingData ?? 0;

    protected override Colour ColourFor(Projectile.CollisionType type) =>
        type is Projectile.CollisionType.WATER or Projectile.CollisionType.PLAYER_ENEMY ? m_good : m_wasted;
}
