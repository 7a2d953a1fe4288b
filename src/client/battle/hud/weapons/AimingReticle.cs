/*
 * Moves the reticle to the aimed point in each late update and switches on the shape that fits the
 * current skill. Position and hit flag come from Aiming, and PlayerIndicators converts the
 * position to HUD coordinates; until both exist, nothing changes. CurrentSkill is set from
 * outside, and the ring and clip displays read it from here.
 */
using Zorth.Client.Battle.Combat;
using Zorth.Data;
using Zorth.Engine;

namespace Zorth.Client.Battle.Hud;

/// <summary>Marks on the screen where the next shot goes. Each kind of weapon has a reticle of its own shape.</summary>
[UpdateOrder(UpdateOrders.Signs)]
public sealed class AimingReticle : Behaviour, IAimingReticle
{
    [Bound] private SceneObject m_lowArc = null!;
    [Bound] private SceneObject m_highArc = null!;
    [Bound] private SceneObject m_waterSurface = null!;
    [Bound] private SceneObject m_line = null!;

    public Skill? CurrentSkill { get; set; }

    public bool CanHit { get; set; }

    public float DistanceToReach { get; set; }

    public int DamagePercentage { get; set; } = 100;

    protected override void OnStart() => Show(null);

    /// <summary>
    /// At most one shape is active afterwards; null matches none of the four and so hides them all.
    /// </summary>
    private void Show(SceneObject? variant)
    {
        m_lowArc.Active = variant == m_lowArc;
        m_highArc.Active = variant == m_highArc;
        m_waterSurface.Active = variant == m_waterSurface;
        m_line.Active = variant == m_line;
    }

    protected override void OnLateUpdate()
    {
        if (Aiming.Instance is not { } aiming || PlayerIndicators.Instance is not { } signs)
            return;
        Transform.LocalPosition = signs.TransformWorldToHUD(aiming.ReticlePosition) with { Z = 0 };
        CanHit = aiming.TrajectoryCanHit;
        if (CurrentSkill is not { Static: var skill })
            return;
        // A LINE skill gets the line shape only if its visualization is exactly "Line"; with
        // another value it gets the water surface shape.
        var variant = skill.Aiming switch
        {
            SkillAiming.Type.LOW_ARC or SkillAiming.Type.CONE => m_lowArc,
            SkillAiming.Type.HIGH_ARC => m_highArc,
            SkillAiming.Type.LINE => skill.AimingVisualization == "Line" ? m_line : m_waterSurface,
            _ => null,
        };
        if (variant != null)
            Show(PlayerIndicators.IsAhead(aiming.AimingPosCurrent) ? variant : null);
    }
}
