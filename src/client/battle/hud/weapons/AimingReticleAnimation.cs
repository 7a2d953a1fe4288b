using Zorth.Engine;

namespace Zorth.Client.Battle.Hud;

/// <summary>The ring of the reticle. It is green if the shot would hit, and shows the cooldown of the weapon.</summary>
[UpdateOrder(UpdateOrders.SignParts)]
public sealed class AimingReticleAnimation : Behaviour
{
    [Bound] private AimingReticle m_reticle = null!;
    [Bound] private Image m_ring = null!;
    [Bound] private Image m_cooldown = null!;
    [Bound] private Colour m_white = Colour.White;
    [Bound] private Colour m_green = Colour.Parse("#7BE495");
    [Bound] private Colour m_notInRange = Colour.Parse("#FF8166");

    /// <summary>Whether the cooldown covers only the right half of the ring, since the clip is shown in the other half.</summary>
    [Bound] private bool m_isHalfCircle;

    protected override void OnLateUpdate()
    {
        var cooldown = m_reticle.CurrentSkill?.VisualCooldown() ?? 0;
        m_ring.Colour = cooldown > 0 ? m_white : m_reticle.CanHit ? m_green : m_reticle.DistanceToReach != 0 ? m_notInRange : m_white;
        m_cooldown.Fill = m_isHalfCircle ? cooldown * 0.5f : cooldown;
    }
}
