using Zorth.Client.Battle.Combat;
using Zorth.Client.Battle.Sim;
using Zorth.Engine;

namespace Zorth.Client.Battle.SeaEffects;

/// <summary>Marks the area that a mortar's shell will hit, until it lands.</summary>
public sealed class MortarHitArea : Behaviour
{
    [Bound] private Projectile m_projectile = null!;
    [Bound] private Colour m_own = Colour.Parse("#7BE495");
    [Bound] private Colour m_wasted = Colour.Parse("ink/0.7");

    protected override void OnStart()
    {
        // The mark stays at the point of impact while the shell flies.
        Transform.Rotation = System.Numerics.Quaternion.Identity;
        Transform.Position = m_projectile.GetEnvironmentCollisionPoint(out var type);
        var decal = Require<Decal>();
        decal.SetRadius(m_projectile.Skill.Static.AimingData ?? 0);
        if (m_projectile.Player.Team == PlayedMap.PlayerTeam)
            decal.SetColour(type is Projectile.CollisionType.WATER or Projectile.CollisionType.PLAYER_ENEMY ? m_own : m_wasted);
        decal.Enabled = true;
    }

    protected override void OnLateUpdate()
    {
        if (m_projectile.HasBeenRemoved)
            Object.Destroy();
    }
}
