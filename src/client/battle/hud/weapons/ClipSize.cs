using Zorth.Engine;

namespace Zorth.Client.Battle.Hud;

/// <summary>Shows the shots that are left in the clip as an arc beside the reticle.</summary>
public sealed class ClipSize : Behaviour
{
    /// <summary>The share of a full circle that a full clip covers.</summary>
    private const float Arc = 0.25f;

    [Bound] private Image m_sprite = null!;
    [Bound] private Image m_ground = null!;
    [Bound] private AimingReticle m_aimingReticle = null!;

    protected override void OnUpdate()
    {
        var shots = m_aimingReticle.CurrentSkill?.VisualShotsRemaining();
        var most = m_aimingReticle.CurrentSkill?.ClipSize();
        m_sprite.Enabled = m_ground.Enabled = shots != null && most > 0;
        if (m_sprite.Enabled)
            m_sprite.Fill = shots!.Value / (float)most!.Value * Arc;
    }
}
