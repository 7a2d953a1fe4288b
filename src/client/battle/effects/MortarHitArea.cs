using Zorth.Client.Battle.Combat;
using Zorth.Client.Battle.Sim;
using Zorth.Engine;

namespace Zorth.Client.Battle.SeaEffects;

/// <summary>Warns of where a mortar's shell will come down, until it does.</summary>
public sealed class MortarHitArea : Behaviour
{
    [Bound] private Projectile m_projectile = null!;
    [Bound] private Colour m_own = Colour.Parse("#7BE495");
    [Bound] private Colour m_wasted = Colour.Parse("ink/0.7");

    protected override void OnStart()
    {
        // It stays where it is while the shell flies.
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
